#include "simulation/abilities/cooldown_modifiers.h"

#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/player_faction.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed SingularityPylonComponent::CooldownMultiplier() const {
  return GetValueForLevel(Owner(), Stored().scooldownreduction());
}

void SingularityPylonComponent::Check(DataCheck* check) const {
  for (const core::SFixed& reduction : Stored().scooldownreduction()) {
    check->Require(ToFixed(reduction) < 1, "sCooldownReduction",
                   "takes all of the cooldown or more, and couldn't give it back");
  }
}

Fixed SingularityPylonComponent::ActivationTime() const {
  return GetValueForLevel(Owner(), Stored().sactivationtime());
}

void SingularityPylonComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::CooldownReduction, "Components/stat_cooldownreduction",
                    Stored().scooldownreduction(), "0.#%");
  writer->AddNumber(ComponentStats::ActivationTime, "Components/stat_activationtime", Stored().sactivationtime(), "0.#",
                    "Components/statunit_time");
}

void SingularityPylonComponent::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Recorder()->Record(Recorder()->CurrentTime() + ActivationTime(), [this] { AddCooldownModifier(); });
}

void SingularityPylonComponent::AddCooldownModifier() {
  player_ = dynamic_cast<PlayerFaction*>(GetFaction(Owner()));
  if (player_) player_->RegisterCooldownModifier(this);
}

void SingularityPylonComponent::OnDeparture() {
  if (player_) player_->UnRegisterCooldownModifier(this);
}

void SingularityPylonComponent::SetOwner(Entity* owner) {
  if (!owner) OnDeparture();  // needs the old owner's level to undo the modifier
  ComponentOf::SetOwner(owner);
}

void SingularityPylonComponent::Dispose() {
  SetSceneEntities(nullptr);
  OnDeparture();
}

}  // namespace game
