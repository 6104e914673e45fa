#pragma once

#include <initializer_list>
#include <string>

#include "client/developer/menu/debug_menu.h"
#include "tests/client/menus/matches/contender.h"

namespace game {

/// Somebody whom the server takes for a tester, in the main menu.
class Tester : public Contender {
 public:
  explicit Tester(OnlineGame& game, Draws drawing = Draws::Never)
      : Contender(game, ClientAppOptions{.Drawing = drawing, .IsTester = true}) {
    Edit(TakeDailyReward);  // and tells the client
  }

  void BeginSiege() {
    Tap("MainMenu/Campaign");
    Siege.WaitForCards();
  }
  void FinishSiege() { Siege.PlayToTheEnd(); }

  DebugMenu& Menu() {
    Client.Use();
    return *CurrentScene().FindComponents<DebugMenu>().at(0);
  }
  void ToggleMenu() { Player().PressKey(Key::BackQuote); }
  /// Elements without a screen, by the names that their buttons have now.
  void Press(std::initializer_list<const char*> names) {
    ToggleMenu();
    for (const char* name : names) Tap(OnScreen::Text(name));
    ToggleMenu();
  }
  /// While the menu is open: an element, or a button on an element's screen.
  void Click(const std::string& text) {
    const OnScreen button = OnScreen::Text(text).Inside("Paper");
    Player().WaitFor(button);
    Player().ScrollTo(button);
    Player().Tap(button);
    Player().Wait(0.1);
  }
  /// While the menu is open: a button on an element's screen.
  void Click(const std::string& element, const std::string& text) {
    Click(element);
    Click(text);
    Player().Tap("Paper/Back");
  }
};

}  // namespace game
