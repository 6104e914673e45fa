/*
 * Builds a pile of cards for one unit and keeps it in step with dragging, recharging and
 * permission. `Init` makes a card and a pip for each copy and listens to the drags of each card.
 * `cards_` works as a stack whose back is the card that shows: a drag pops it into
 * `lastDraggedCard_`, and a cancelled drag pushes it back. Loading and permission share the grey
 * portrait, which shows while either is lacking.
 */
#include "client/battle/hud/cards/stack_decorator.h"

#include "client/battle/graphics/unit_battle_portrait.h"
#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void StackDecorator::Describe(Fields& fields) {
  fields.Add("unitBattlePortraitParent", unitBattlePortraitParent_);
  fields.Add("unitBattlePortraitTemplate", unitBattlePortraitTemplate_);
  fields.Add("cardCountParent", cardCountParent_);
  fields.Add("cardCountTemplate", cardCountTemplate_);
  fields.Add("indicatorFull", indicatorFull_);
  fields.Add("indicatorEmpty", indicatorEmpty_);
  fields.Add("grayedPortrait", grayedPortrait_);
  fields.Add("showIndicatorForSingle", showIndicatorForSingle_);
}

void StackDecorator::OnCreated() {
  // With a lower offset of 20 and a height of 200, this is 0.1. A parent without height gives 0
  // instead of a division by zero.
  const float height = unitBattlePortraitParent_->Size().y;
  offsetPercentage_ = height > 0 ? unitBattlePortraitParent_->OffsetMin().y / height : 0;
}

void StackDecorator::Init(const Shared<Entity>& unit, const Ref<Sprite>& unitSprite, const Ref<Sprite>& grayscaleSprite,
                          const Ref<HudCommandSender>& hudCommandSender, const Ref<RectTransform>& discardRect) {
  grayedPortrait_->SetSprite(grayscaleSprite);
  grayedPortrait_->Owner().SetActive(false);

  const auto validate = [this](Fixed3* point) { return ValidateDeploy(point); };
  for (int i = 0; i < GetDeployAmount(unit.get()); ++i) {
    // Hides the card of the previous pass, so that only the last one stays visible. In the first
    // pass the pile is empty and nothing happens.
    ShowTopCard(false);
    const Ref<SceneObject> card = Instantiate(*unitBattlePortraitTemplate_, &unitBattlePortraitParent_->Owner());
    card->GetComponent<UnitBattlePortrait>()->Image()->SetSprite(unitSprite);
    const Ref<CardDeployer> deployer = cards_.emplace_back(card->GetComponent<CardDeployer>());
    deployer->Initialize(unit, hudCommandSender, false, validate, discardRect);
    deployer->BeginDrag.Subscribe<&StackDecorator::CardBeginDrag>(this);
    deployer->CancelDrag.Subscribe<&StackDecorator::CardCancelDrag>(this);
    indicators_.push_back(Instantiate(*cardCountTemplate_, cardCountParent_.Get())->GetComponent<Image>());
  }
  UpdateCardNumber();

  if (const auto display = GetComponent<IObjectDisplay<Shared<Entity>>>()) display->SetData(unit);
  tooltip_ = GetComponentInChildren<Tooltip>();
  if (tooltip_) tooltip_->ContentData()->TooltipEntity = unit;
}

void StackDecorator::SetAllowUsage(bool allow) {
  allowUsage_ = allow;
  // An empty pile counts as loaded, so only a lack of permission shows its grey portrait.
  const bool isLoaded = cards_.empty() || cards_.back()->GetComponent<UnitBattlePortrait>()->Image()->FillAmount() >= 1;
  grayedPortrait_->Owner().SetActive(!allow || !isLoaded);
  unitBattlePortraitParent_->Owner().SetActive(allow);
}

void StackDecorator::SetLoadedPercentage(float percentage) {
  if (cards_.empty()) return;
  grayedPortrait_->Owner().SetActive(!allowUsage_ || percentage < 1);
  // Maps the part above the offset to 0 to 1. With an offset of 0.1, 0.55 fills half, 1 fills all,
  // and anything below 0.1 stays at 0.
  const float fill = std::max(0.0f, percentage - offsetPercentage_) / (1 - offsetPercentage_);
  cards_.back()->GetComponent<UnitBattlePortrait>()->Image()->SetFillAmount(fill);
}

void StackDecorator::OnPointerClick(PointerEventData&) {
  if (tooltip_ && allowUsage_) tooltip_->OpenTooltip();
}

void StackDecorator::CardBeginDrag(CardDeployer& card) {
  if (cards_.empty() || cards_.back().Get() != &card) return;
  // Has to come before the pop, because it fills whatever card is at the back.
  SetLoadedPercentage(1);
  lastDraggedCard_ = &card;
  cards_.pop_back();
  ShowTopCard(true);
  SetLoadedPercentage(1);  // it may last have been on top in the middle of a recharge
  UpdateCardNumber();
}

void StackDecorator::CardCancelDrag(CardDeployer& card) {
  // Clearing `lastDraggedCard_` below means that a second cancel of the same card can't push it
  // twice.
  if (lastDraggedCard_.Get() != &card) return;
  ShowTopCard(false);
  cards_.push_back(std::exchange(lastDraggedCard_, nullptr));
  UpdateCardNumber();
}

void StackDecorator::ShowTopCard(bool show) {
  if (!cards_.empty()) cards_.back()->Owner().SetActive(show);
}

void StackDecorator::UpdateCardNumber() {
  // `indicators_` doesn't shrink when cards leave, so a pile of three with one card left still
  // shows one full pip and two empty ones.
  cardCountParent_->SetActive(!cards_.empty() && (showIndicatorForSingle_ || indicators_.size() > 1));
  for (size_t i = 0; i < indicators_.size(); ++i) {
    indicators_[i]->SetSprite(i < cards_.size() ? indicatorFull_ : indicatorEmpty_);
  }
}

}  // namespace game
