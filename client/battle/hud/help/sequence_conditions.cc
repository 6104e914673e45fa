#include "client/battle/hud/help/sequence_conditions.h"

#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"

namespace game {

void AimUnitSequenceCondition::OnMatchFound() {
  game_->View().CommandReceived.Subscribe(this, [this](const GameCommand& command) {
    if (std::holds_alternative<core::StopAimCommand>(command)) hasAimed_ = true;
  });
}

void AimUnitSequenceCondition::ActivateCondition() {
  hasAimed_ = false;
  // Before the first card, there is no engine to wait for.
  const Ref<HudCommandSender> hud = GetComponentInParents<HudCommandSender>();
  secondsWithoutEngine_ = hud && !hud->GameStarted() ? SECONDS_WITHOUT_ENGINE : 0;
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

bool ReadyToDeployUnitSequenceCondition::CheckCondition() {
  if (!hudCommandSender_) hudCommandSender_ = GetComponentInParents<HudCommandSender>();
  return hudCommandSender_ && !hudCommandSender_->IsRecharging();
}

void TimeSequenceCondition::Describe(Fields& fields) { fields.Add("time", time_); }

void TimeSequenceCondition::OnFrame() { elapsedTime_ += Time().UnscaledDeltaTime(); }

}  // namespace game
