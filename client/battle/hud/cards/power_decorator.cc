#include "client/battle/hud/cards/power_decorator.h"

#include <algorithm>

#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "client/units/house_displays.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/material.h"
#include "engine/text/label.h"
#include "simulation/configuration/game_config.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"

namespace game {

namespace {

/// From when on a command for the power takes effect after its cooldown.
Fixed GetEarliestCommandTime(GameFacade& game, const Entity& power) {
  Fixed cooldownEnd;
  game.Controller().ExecuteOnModel([&](GameModel& model) {
    cooldownEnd = model.GetPlayerFaction(game.HumanPlayer().FactionIdentifier())->GetNextDeploymentTime(power.UID());
  });
  const GameConfig& config = game.Configuration();
  const Fixed delay = config.Stored().inputframedelay() * config.FrameDuration();
  return std::max(cooldownEnd, delay) - delay;  // the end is the lowest number until the power has been used
}

}  // namespace

void PowerDecorator::Describe(Fields& fields) {
  fields.Add("powerIcon", powerIcon_);
  fields.Add("grayscalePowerIcon", grayscalePowerIcon_);
  fields.Add("rechargeText", rechargeText_);
  fields.Add("inactiveMaterial", inactiveMaterial_);
  fields.Add("graphicsThatUseInactiveMaterial", graphicsThatUseInactiveMaterial_);
  fields.Add("objectsToEnableWhileActive", objectsToEnableWhileActive_);
  fields.Add("refused", Refused);
}

void PowerDecorator::OnCreated() {
  animator_ = GetComponent<Animator>();
  deployer_ = GetComponent<CardDeployer>();
  animator_->SetBool("Hidden", true);
  rechargeText_->Owner().SetActive(false);
}

void PowerDecorator::Init(const Shared<Entity>& power, const Ref<Sprite>& powerSprite,
                          const Ref<Sprite>& grayscalePowerSprite, const Ref<HudCommandSender>& hudCommandSender,
                          const Ref<RectTransform>& discardRect, float playIntroDelay,
                          const Shared<Entity>& powerOwner) {
  powerIcon_->SetSprite(powerSprite);
  grayscalePowerIcon_->SetSprite(grayscalePowerSprite);

  const auto validate = [this](Fixed3* point) { return ValidateDeploy(point); };
  deployer_->Initialize(power, hudCommandSender, false, validate, discardRect);
  deployer_->BeginDrag.Subscribe(this, [this](CardDeployer&) { isCardDragged_ = true; });
  deployer_->EndDrag.Subscribe(this, [this](CardDeployer&) { isCardDragged_ = false; });

  for (const auto& display : GetComponentsInChildren<EntityHouseStyleDisplay>()) display->SetData(powerOwner);
  tooltip_ = GetComponentInChildren<Tooltip>();
  if (tooltip_) {
    tooltip_->ContentData()->TooltipEntity = power;
    tooltip_->ContentData()->TooltipEntitySecondary = powerOwner;
  }
  UpdateAvailable();
  Start(PlayIntro(playIntroDelay));
}

Routine PowerDecorator::PlayIntro(float delay) {
  co_await Seconds(delay);
  animator_->SetBool("Hidden", false);
}

void PowerDecorator::SetAllowUsage(bool allow) {
  allowUsage_ = allow;
  UpdateAvailable();
}

void PowerDecorator::Recharge(Ref<GameFacade> game, Fixed enabledTime) {
  Start(DelayedPlayRecharge(std::move(game), enabledTime));
}

Routine PowerDecorator::DelayedPlayRecharge(Ref<GameFacade> game, Fixed enabledTime) {
  recharged_ = false;
  UpdateAvailable();
  rechargeText_->Owner().SetActive(true);
  animator_->SetSpeed(0);

  const Fixed duration = enabledTime - game->Controller().CurrentTime();
  while (game && game->Controller().CurrentTime() < enabledTime) {
    const Fixed remaining = enabledTime - game->Controller().CurrentTime();
    animator_->Play("Charge", 0, static_cast<float>((duration - remaining) / duration));
    rechargeText_->SetText(std::to_string(Fixed::CeilToInt(remaining)));
    co_await NextFrame();
    // A broken link to the relay may have held the command up, and with it the start of the cooldown.
    if (game && game->Controller().CurrentTime() >= enabledTime) {
      enabledTime = GetEarliestCommandTime(*game, *deployer_->GetEntity());
    }
  }

  animator_->SetSpeed(1);
  rechargeText_->Owner().SetActive(false);
  recharged_ = true;
  UpdateAvailable();
}

void PowerDecorator::UpdateAvailable() {
  const bool available = IsAvailable();
  for (const Ref<Graphic>& graphic : graphicsThatUseInactiveMaterial_) {
    graphic->SetSharedMaterial(available ? nullptr : inactiveMaterial_);
  }
  for (const Ref<SceneObject>& object : objectsToEnableWhileActive_) object->SetActive(available);
  powerIcon_->Owner().SetActive(available);
  grayscalePowerIcon_->Owner().SetActive(!available);
  deployer_->SetEnabled(available);
}

void PowerDecorator::OnPointerClick(PointerEventData&) {
  if (tooltip_ && !isCardDragged_ && allowUsage_) tooltip_->OpenTooltip();
}

void PowerDecorator::OnBeginDrag(PointerEventData&) {
  if (!recharged_) Refused.Raise();
}

}  // namespace game
