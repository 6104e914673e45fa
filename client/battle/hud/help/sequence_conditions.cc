#include "client/battle/hud/help/sequence_conditions.h"

#include <algorithm>
#include <cmath>

#include "base/log.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/type_cache.h"

namespace game {
namespace {

template <class Predicate>
bool HasExactly(const Ref<GameFacade>& game, int32_t amount, const Predicate& isMeant) {
  const auto isCounted = [&](const GameViewItem& item) {
    return !item.TimeRemoved() && IsAlive(item) && isMeant(item);
  };
  return game && std::ssize(game->View().GetViewItems(isCounted)) == amount;
}

}  // namespace

void AimUnitSequenceCondition::OnMatchFound() {
  game_->View().CommandReceived.Subscribe(this, [this](const GameCommand& command) {
    if (std::holds_alternative<core::StopAimCommand>(command)) hasAimed_ = true;
  });
}

void AimUnitSequenceCondition::ActivateCondition() {
  hasAimed_ = false;
  secondsWithoutEngine_ = 0;
}

void AimUnitSequenceCondition::OnFrame() {
  if (!game_) return;
  const bool hasEngine =
      !game_->View()
           .GetInterpolators<AimGroupInterpolator>([this](const AimGroupInterpolator& group) {
             return group.Component() && group.FactionID() == game_->HumanPlayer().FactionIdentifier();
           })
           .empty();
  secondsWithoutEngine_ = hasEngine ? 0 : secondsWithoutEngine_ + Time().DeltaTime();
}

void DeployUnitSequenceCondition::Describe(Fields& fields) { fields.Add("entityUID", entityUID_); }

void DeployUnitSequenceCondition::OnMatchFound() {
  game_->View().CommandReceived.Subscribe(this, [this](const GameCommand& command) {
    if (std::holds_alternative<core::DeployCommand>(command) && *EntityID(command) == entityUID_) hasDeployed_ = true;
  });
}

bool DeployUnitSequenceCondition::CanStillHold() {
  const Ref<HudArmyDisplayer> army = GetComponentInParents<HudArmyDisplayer>();
  return !army || army->GetCard(entityUID_);
}

bool AllAimGroupsFireingSequenceCondition::CheckCondition() {
  return game_ && std::ranges::all_of(game_->View().GetInterpolators<AimGroupInterpolator>(),
                                      [](const AimGroupInterpolator* group) { return group->Firing(); });
}

void EntityCloneInSceneSequenceCondition::Describe(Fields& fields) {
  fields.Add("entityID", entityID_);
  fields.Add("amount", amount_);
}

bool EntityCloneInSceneSequenceCondition::CheckCondition() {
  return !entityID_.empty() && HasExactly(game_, amount_, [this](const GameViewItem& item) {
    const auto* clone = item.GetComponent<CloneComponent>();
    return clone && clone->OriginalEntityUID() == entityID_;
  });
}

void EntityInSceneSequenceCondition::Describe(Fields& fields) {
  fields.Add("componentTypeName", componentTypeName_);
  fields.Add("amount", amount_);
}

bool EntityInSceneSequenceCondition::CheckCondition() {
  const ComponentType* type = TypeCache::Get(componentTypeName_);
  if (!type) {
    Log::Error("[ZozizEntityMarker] Invalid component type specified: {}", componentTypeName_);
    return false;
  }
  return HasExactly(game_, amount_, [type](const GameViewItem& item) { return item.HasComponent(*type); });
}

bool HasItemSelectedSequenceCondition::CheckCondition() { return game_ && game_->View().SelectedItem(); }

void HasUnitInDeckSequenceCondition::Describe(Fields& fields) { fields.Add("entityUID", entityUID_); }

bool HasUnitInDeckSequenceCondition::CheckCondition() {
  return game_ && std::ranges::count(game_->HumanPlayer().DeployableUnits, entityUID_) > 0;
}

bool ReadyToDeployUnitSequenceCondition::CheckCondition() {
  if (!hudCommandSender_) hudCommandSender_ = GetComponentInParents<HudCommandSender>();
  return hudCommandSender_ && !hudCommandSender_->IsRecharging();
}

void RotateCameraSequenceCondition::Describe(Fields& fields) {
  fields.Add("targetDegrees", targetDegrees_);
  fields.Add("deadzone", deadzone_);
}

void RotateCameraSequenceCondition::OnFrame() {
  if (const Ref<GameCamera> camera = FindData(GAME_CAMERA)) angle_ = camera->Angle();
}

bool RotateCameraSequenceCondition::CheckCondition() {
  return angle_ && std::abs(DeltaAngle(*angle_, targetDegrees_)) < deadzone_;
}

void TimeSequenceCondition::Describe(Fields& fields) { fields.Add("time", time_); }

void TimeSequenceCondition::OnFrame() { elapsedTime_ += Time().UnscaledDeltaTime(); }

}  // namespace game
