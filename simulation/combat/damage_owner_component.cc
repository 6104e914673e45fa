#include "simulation/combat/damage_owner_component.h"

#include "simulation/combat/damage_data.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

Fixed DamageOwnerComponent::Power() const { return GetValueForLevel(Owner(), Stored().spower()); }

Fixed DamageOwnerComponent::ArmorPiercing() const { return GetValueForLevel(Owner(), Stored().sarmorpiercing()); }

void DamageOwnerComponent::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  Recorder()->Record(Recorder()->CurrentTime() + Delay(), [this] { Hit(); });
}

void DamageOwnerComponent::Hit() {
  Entity* owner = Owner();
  TakeDamage(owner, {owner, Power(), ArmorPiercing()});
  owner->DestroyComponent(this);
}

}  // namespace game
