// The card of a hero's power. It stays for the whole match, and recharges after each use.
//
//     CardDeployer: {}
//     Animator: {controller: states.yaml}    # has the parameter "Hidden", and the state "Charge"
//     PowerDecorator:
//       powerIcon: Icon
//       grayscalePowerIcon: GreyIcon
//       rechargeText: Seconds
//       inactiveMaterial: grey.yaml
//       graphicsThatUseInactiveMaterial: [Orb]
//       objectsToEnableWhileActive: [Glow]
//       refused: [Body.PlayDefault]            # the player drags it while it recharges
#pragma once

#include <vector>

#include "client/battle/hud/cards/card_decorator.h"
#include "client/toolkit/object_display.h"
#include "engine/assets/wired_event.h"
#include "engine/input/event_handlers.h"

namespace game {

class Animator;
class CardDeployer;
class Entity;
class GameFacade;
class Graphic;
class HudCommandSender;
class Image;
class Label;
class Material;
class RectTransform;
class Sprite;
class Tooltip;

class PowerDecorator final : public SceneComponent,
                             public ICardDecorator,
                             public IPointerClickHandler,
                             public IBeginDragHandler,
                             public IDragHandler {
 public:
  void Describe(Fields& fields) override;

  /// The card appears after the delay, in seconds, and wears the colours of the owner's house.
  void Init(const Shared<Entity>& power, const Ref<Sprite>& powerSprite, const Ref<Sprite>& grayscalePowerSprite,
            const Ref<HudCommandSender>& hudCommandSender, const Ref<RectTransform>& discardRect, float playIntroDelay,
            const Shared<Entity>& powerOwner);

  bool IsAvailable() const { return recharged_ && allowUsage_; }
  void SetAllowUsage(bool allow) override;
  /// Makes it unavailable until the match's clock has reached that time.
  void Recharge(Ref<GameFacade> game, Fixed enabledTime);

  void OnPointerClick(PointerEventData& event) override;
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData&) override {}  // the deployer's part

  WiredEvent<> Refused;

 private:
  void OnCreated() override;
  Routine PlayIntro(float delay);
  Routine DelayedPlayRecharge(Ref<GameFacade> game, Fixed enabledTime);
  void UpdateAvailable();

  Ref<Image> powerIcon_;
  Ref<Image> grayscalePowerIcon_;
  Ref<Label> rechargeText_;
  Ref<Material> inactiveMaterial_;
  std::vector<Ref<Graphic>> graphicsThatUseInactiveMaterial_;
  std::vector<Ref<SceneObject>> objectsToEnableWhileActive_;

  Ref<Animator> animator_;
  Ref<CardDeployer> deployer_;
  Ref<Tooltip> tooltip_;
  bool isCardDragged_ = false;
  bool recharged_ = true;
  bool allowUsage_ = true;
};

}  // namespace game
