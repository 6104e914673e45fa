// One unit of the army on the HUD: a pile with a card for each copy that may be deployed.
//
//     StackDecorator:
//       unitBattlePortraitParent: Cards
//       unitBattlePortraitTemplate: card.yaml    # has a UnitBattlePortrait and a CardDeployer
//       cardCountParent: Pips
//       cardCountTemplate: pip.yaml              # has an Image
//       indicatorFull: pip_full.svg
//       indicatorEmpty: pip_empty.svg
//       grayedPortrait: Grey                     # shows where the top card isn't filled
//       showIndicatorForSingle: false
#pragma once

#include <vector>

#include "client/battle/hud/cards/card_decorator.h"
#include "client/toolkit/object_display.h"
#include "engine/input/event_handlers.h"

namespace game {

class CardDeployer;
class Entity;
class HudCommandSender;
class Image;
class RectTransform;
class Sprite;
class Tooltip;

class StackDecorator final : public SceneComponent, public ICardDecorator, public IPointerClickHandler {
 public:
  void Describe(Fields& fields) override;

  /// A display of an entity on its object gets the unit too.
  void Init(const Shared<Entity>& unit, const Ref<Sprite>& unitSprite, const Ref<Sprite>& grayscaleSprite,
            const Ref<HudCommandSender>& hudCommandSender, const Ref<RectTransform>& discardRect);

  /// Without a card that is being dragged, or that waits to be sent.
  int CardCount() const { return static_cast<int>(cards_.size()); }
  bool IsUsageAllowed() const { return allowUsage_; }
  void SetAllowUsage(bool allow) override;
  /// Fills the top card with colour, from 0 to 1.
  void SetLoadedPercentage(float percentage);

  void OnPointerClick(PointerEventData& event) override;

  Signal<StackDecorator&> Destroyed;

 private:
  void OnCreated() override;
  void OnDestroyed() override { Destroyed.Raise(*this); }

  void CardBeginDrag(CardDeployer& card);
  void CardCancelDrag(CardDeployer& card);
  void ShowTopCard(bool show);
  void UpdateCardNumber();

  Ref<RectTransform> unitBattlePortraitParent_;
  Ref<SceneObject> unitBattlePortraitTemplate_;
  Ref<SceneObject> cardCountParent_;
  Ref<SceneObject> cardCountTemplate_;
  Ref<Sprite> indicatorFull_;
  Ref<Sprite> indicatorEmpty_;
  Ref<Image> grayedPortrait_;
  bool showIndicatorForSingle_ = false;

  std::vector<Ref<CardDeployer>> cards_;  // the last is on top
  std::vector<Ref<Image>> indicators_;    // one for each copy
  Ref<CardDeployer> lastDraggedCard_;
  Ref<Tooltip> tooltip_;
  float offsetPercentage_ = 0;  // the part of the height that is below the cards
  bool allowUsage_ = true;
};

}  // namespace game
