#pragma once

#include "client/battle/runner/game_facade.h"
#include "client/developer/menu/debug_subscreen.h"
#include "client/flow/screen_parts.h"

namespace game {

/// Ends the running match. With auto-win, each match is won as soon as it is on screen.
class DebugScreenCheatBattleEnd final : public DebugSubscreen, public IDataInteractor, public IUpdatableDebugElement {
 public:
  std::string ElementName() const override { return "Instantly End Game"; }

  void Activate(SceneObject& parent) override;
  void Update() override;

 private:
  std::string AutoWinText() const;
  void ToggleAutoWin();
  void Win();
  /// Does nothing without a match. One that waits for the first card is started.
  void Send(const GameCommand& command);

  Ref<GameFacade> wonGame_;
  bool autoWinOn_ = false;
  Ref<Button> autoWinButton_;
};

}  // namespace game
