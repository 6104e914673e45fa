// Lays the player's army out: a stack for each unit, and a card for each hero's power. It needs a `HudCommandSender` on
// or above its object.
//
//     HudArmyDisplayer:
//       unitParentTransform: Stacks
//       unitStackTemplate: stack.yaml     # has a StackDecorator
//       powerParentTransform: Powers
//       powerCardTemplate: power.yaml     # has a PowerDecorator on or below its root
//       powerDiscardRect: Discard
//       placeholder: helmet.svg           # for a card whose picture the loading screen hasn't made
#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/battle/hud/hud_component.h"
#include "client/toolkit/object_display.h"

namespace game {

class Entity;
class HudCommandSender;
class PlayerArmy;
class RectTransform;
class Sprite;
class StackDecorator;
class UnitPortraitManager;

class HudArmyDisplayer final : public HudComponent {
 public:
  /// The seconds by which a power appears later for each place that its hero is further back in the army.
  static constexpr float ANIMATION_DELAY = 0.1f;

  void Describe(Fields& fields) override;

  bool IsReadyToDisplay() const { return static_cast<bool>(game_); }
  /// The stacks that have cards left, and the power cards. Each object has an `ICardDecorator`.
  std::vector<Ref<SceneObject>> Cards() const;
  /// Empty if there is none, or if it is used up.
  Ref<SceneObject> GetCard(std::string_view entityID) const;
  /// Those that have cards left, in the army's order.
  const std::vector<Ref<StackDecorator>>& StackDecorators() const { return stackDecorators_; }

  /// Until this is called, it shows the army that the match was built with. Does nothing once the match has started.
  void OnArmySelected(const Shared<PlayerArmy>& army);

 private:
  void OnCreated() override;
  void OnMatchFound() override { DisplayArmy(); }
  void OnDestroyed() override;
  void OnGameStart();

  std::vector<std::string> GetUnitIds() const;
  void DisplayArmy();
  void AddStack(const Shared<Entity>& unit);
  void AddPower(const Shared<Entity>& hero, float introDelay);
  Ref<Sprite> GetSprite(const Entity& entity, bool grayScale) const;

  Ref<SceneObject> unitParentTransform_;
  Ref<SceneObject> unitStackTemplate_;
  Ref<SceneObject> powerParentTransform_;
  Ref<SceneObject> powerCardTemplate_;
  Ref<RectTransform> powerDiscardRect_;
  Ref<Sprite> placeholder_;

  Ref<HudCommandSender> hudCommandSender_;
  Ref<UnitPortraitManager> unitPortraitManager_;
  Shared<PlayerArmy> armyToDisplay_;
  std::map<std::string, Ref<SceneObject>, std::less<>> instantiatedCards_;
  std::vector<Ref<StackDecorator>> stackDecorators_;
};

/// Keeps its object on the card of a unit or power. It needs a `HudArmyDisplayer` above it.
///
///     CardMarker: {entityUID: raiders, keepUpdating: false}    # false: it goes there only once
class CardMarker final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  std::string entityUID_;
  bool keepUpdating_ = true;
  bool firstUpdate_ = true;
};

/// Shows the picture of a unit's card on the `Image` beside it. It needs a `HudArmyDisplayer` above it.
///
///     CardPicture: {entityUID: raiders}
class CardPicture final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  std::string entityUID_;
};

}  // namespace game
