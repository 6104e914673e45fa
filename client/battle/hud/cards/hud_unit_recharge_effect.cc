#include "client/battle/hud/cards/hud_unit_recharge_effect.h"

#include <algorithm>
#include <cmath>

#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/toolkit/lists/drag_group.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"

namespace game {
namespace {

/// For how many of the match's seconds a command may be under way. The relay never sends back one that it has dropped.
constexpr int32_t LONGEST_WAY = 10;

/// A rush that begins also moves the end of a cooldown that is over, but not into the model's future.
bool HasNewCooldown(const GameFacade& game, Fixed lastCooldownEnd) {
  return game.HumanPlayer().NextUnitDeploymentTime > std::max(lastCooldownEnd, game.Controller().CurrentTime());
}

}  // namespace

void HudUnitRechargeEffect::Describe(Fields& fields) {
  fields.Add("anim", anim_);
  fields.Add("inputGroup", inputGroup_);
  fields.Add("rushRechargeColor", rushRechargeColor_);
  fields.Add("rechargeGraphics", rechargeGraphics_);
  fields.Add("rechargeTextLocalize", rechargeTextLocalize_);
}

void HudUnitRechargeEffect::StartDeploy() {
  isDeploying_ = true;
  UpdateArmyStacksLoading(0);
  anim_->SetBool("DeployStart", true);
  SetAllowed(false, false);
}

void HudUnitRechargeEffect::Recharge(Ref<GameFacade> game) {
  // A command is sent a moment before the last cooldown ends, so the routine for that one may still be running. It
  // would go on with the new cooldown as if it were the old one.
  runner_.Stop();
  lateCooldown_.Stop();
  isDeploying_ = false;
  runner_ = Start(RechargeRunner(game, game->HumanPlayer().NextUnitDeploymentTime));
}

void HudUnitRechargeEffect::OutOfUnits() {
  runner_.Stop();
  lateCooldown_.Stop();
  anim_->SetSpeed(1);
  anim_->SetBool("OutOfUnits", true);
  anim_->SetBool("DeployStart", false);
}

void HudUnitRechargeEffect::AbortDeploy() {
  isDeploying_ = false;
  anim_->SetBool("DeployStart", false);
  if (IsRecharging()) return;
  UpdateArmyStacksLoading(1);
  SetAllowed(true, true);
}

Routine HudUnitRechargeEffect::RechargeRunner(Ref<GameFacade> game, Fixed lastCooldownEnd) {
  UpdateArmyStacksLoading(0);
  anim_->SetBool("DeployStart", false);
  anim_->SetTrigger("Recharge");
  anim_->SetSpeed(0);

  const Fixed latestArrival = game->View().Time() + LONGEST_WAY;
  Fixed giveUpTime = game->View().Time() + REFUSAL_TIME;
  while (game && !HasNewCooldown(*game, lastCooldownEnd)) {
    // A slow link can hold the command up for longer. If the next unit were played meanwhile, it would come during the
    // first one's cooldown, and its card would be lost.
    const Fixed now = game->View().Time();
    if (game->GameSimulationData().IsInputUnderWay && now < latestArrival) giveUpTime = now + REFUSAL_TIME;
    if (now >= giveUpTime) break;
    co_await NextFrame();
  }
  if (game && !HasNewCooldown(*game, lastCooldownEnd)) {
    lateCooldown_ = Start(AwaitLateCooldown(game, lastCooldownEnd));
  }

  float progress = 0;
  Fixed shownTime = game ? game->View().Time() : 0;
  while (game && game->HumanPlayer().NextUnitDeploymentTime > game->View().Time()) {
    // The end may move, so what is left of the bar is spread over the time that is left.
    const Fixed end = game->HumanPlayer().NextUnitDeploymentTime;
    const Fixed now = game->View().Time();
    progress += (1 - progress) * static_cast<float>(now - shownTime) / static_cast<float>(end - shownTime);
    shownTime = now;
    ShowProgress(*game, progress, static_cast<float>(end - now));
    co_await NextFrame();
  }

  anim_->Play("RechargeUnits", 0, 1);
  anim_->SetSpeed(1);
  UpdateArmyStacksLoading(1);
  if (!isDeploying_) SetAllowed(true, true);
}

// The deployment may not have been refused, but held up by a broken link to the relay.
Routine HudUnitRechargeEffect::AwaitLateCooldown(Ref<GameFacade> game, Fixed lastCooldownEnd) {
  while (game && !HasNewCooldown(*game, lastCooldownEnd)) co_await NextFrame();
  if (!game) co_return;
  runner_.Stop();
  runner_ = Start(RechargeRunner(game, lastCooldownEnd));
}

void HudUnitRechargeEffect::ShowProgress(const GameFacade& game, float progress, float remaining) {
  if (!isDeploying_) SetAllowed(remaining < GHOST_DEPLOY_TIME, true);
  // The view is a moment behind the match, and would begin with a second too many.
  const Fixed left = game.HumanPlayer().NextUnitDeploymentTime - game.Controller().CurrentTime();
  const int seconds = std::max(1, static_cast<int>(std::ceil(static_cast<float>(left))));
  if (rechargeTextLocalize_) rechargeTextLocalize_->SetVariable("AMOUNT", seconds);
  anim_->Play("RechargeUnits", 0, progress);
  const bool isRushed = game.HumanPlayer().CooldownMultiplier < Fixed::One;
  for (const Ref<Graphic>& graphic : rechargeGraphics_) graphic->SetColor(isRushed ? rushRechargeColor_ : WHITE);
  UpdateArmyStacksLoading(progress);
}

void HudUnitRechargeEffect::UpdateArmyStacksLoading(float percentageLoaded) {
  for (const Ref<StackDecorator>& stack : GetComponentInParents<HudArmyDisplayer>()->StackDecorators()) {
    stack->SetLoadedPercentage(percentageLoaded);
  }
}

void HudUnitRechargeEffect::SetAllowed(bool allowDrag, bool blocksRaycasts) {
  GetComponentInChildren<DragGroup>(Inactive::Include)->Blocked = !allowDrag;
  inputGroup_->SetBlocksRaycasts(blocksRaycasts);
}

}  // namespace game
