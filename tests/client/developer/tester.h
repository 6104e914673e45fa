#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/developer/menu/debug_menu.h"
#include "tests/client/menus/matches/contender.h"

namespace game {

/// Somebody whom the server lets cheat, in the main menu.
class Tester : public Contender {
 public:
  explicit Tester(OnlineGame& game, Draws drawing = Draws::Never)
      : Contender(game, ClientAppOptions{.Drawing = drawing, .IsTester = true}) {}

  DebugMenu& Menu() {
    Client.Use();
    return *CurrentScene().FindComponents<DebugMenu>().at(0);
  }
  void OpenMenu() {
    if (!Menu().DebugMenuActive()) Player().PressKey(Key::BackQuote);
    Player().WaitFor("Overview");
  }
  void CloseMenu() {
    if (Menu().DebugMenuActive()) Player().PressKey(Key::BackQuote);
  }
  /// An element of the overview, or a button on an element's screen.
  void Press(const std::string& text) {
    const OnScreen button = OnScreen::Text(text).Inside("Paper");
    Player().WaitFor(button);
    Player().ScrollTo(button);
    Player().Tap(button);
    Player().Wait(0.1);
  }
  /// From the open menu: an element's screen, one of its buttons, and back.
  void PressOn(const std::string& element, const std::string& text) {
    Press(element);
    Press(text);
    Player().Tap("Paper/Back");
  }
};

}  // namespace game
