// Offers to give up once the player has neither units on the field nor cards.
//
//     ForfeitButton: {facade: GiveUp, buttonRoot: GiveUp}
#pragma once

#include <optional>

#include "client/battle/hud/hud_component.h"
#include "engine/core/timer.h"

namespace game {

class ButtonFacade;

class ForfeitButton final : public HudComponent {
 public:
  /// In real seconds, without pauses.
  static constexpr double TIME_BEFORE_SHOWING_BUTTON = 1;

  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnButtonClicked();

  Ref<ButtonFacade> facade_;
  Ref<SceneObject> buttonRoot_;

  std::optional<Timer> outOfUnitsTimer_;
};

}  // namespace game
