#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/menus/boot/scenes.h"
#include "client/player/data/player_data_service.h"
#include "engine/autoplay/scripted_player.h"
#include "tests/client/online_client.h"

namespace game {

/// For `OnlineGame::AddClient`: a client that starts with its boot scene, as the real one does.
inline ClientAppOptions WithBootScene(ClientAppOptions options = {}) {
  options.Setup = [setup = options.Setup](AppOptions& app) {
    app.Scenes = GetScenes();
    if (setup) setup(app);
  };
  return options;
}

/// Plays the client's current run, while the server and the other clients go on. The client becomes the current one.
inline ScriptedPlayer PlayerOf(OnlineGame& game, OnlineClient& client, ScriptedPlayer::Step step = {}) {
  if (!step) step = [&game](double seconds) { game.Step(seconds); };
  ScriptedPlayer player(*client.Use(), std::move(step));
  player.SetFrameTime(OnlineGame::STEP);
  return player;
}

/// Waits until the main menu is there and nothing covers it.
inline void WaitForMainMenu(ScriptedPlayer& player) {
  player.WaitFor("MainMenu", 30);
  player.WaitUntilGone("Splash");
}

/// Somebody with a device, who uses the whole game on it. This is how the test of a screen begins:
///
///     OnlineGame game;
///     GameUser user(game);
///     user.ReachMenu();   // from then on the player has an account
///     user.Edit([](server::Account& account) { server::AddCurrency(account, {.Gold = 1000}); });
///     user.Tap("MainMenu/Settings");
///     user.Expect("Account");
///     EXPECT_THAT(user.Player().ReadScreen(), Contains("1,100"));
///     user.TakePicture("settings");
class GameUser : public Object {
 public:
  /// The game is starting; `Tap` and `Expect` wait for what they need. A step of the test's own must step the game.
  explicit GameUser(OnlineGame& game, ClientAppOptions options = {}, ScriptedPlayer::Step step = {})
      : Client(game.AddClient(WithBootScene(std::move(options)))),
        game_(game),
        step_(std::move(step)),
        player_(PlayerOf(game, Client, step_)) {}

  /// Of the current run.
  ScriptedPlayer& Player() { return *player_; }
  void ReachMenu() { WaitForMainMenu(Player()); }
  void Relaunch() {
    Client.Quit();
    Restart();
  }
  /// After the client has quit, or was killed.
  void Restart() {
    Client.Start();
    player_.emplace(PlayerOf(game_, Client, step_));
  }

  PlayerDataService& Data() { return Client.Get<PlayerDataService>(); }
  server::Account Account() { return game_.Server.GetAccount(Data().PlayerID()); }
  /// Changes the account, and lets the client log in again to hear of it.
  void Edit(const std::function<void(server::Account&)>& edit) {
    game_.Server.Game().EditAccount(Data().PlayerID(), edit);
    Client.CutLinks();
    game_.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
  }

  /// Otherwise the calendar opens on the main menu of players who have won the first campaign.
  static void TakeDailyReward(server::Account& account) {
    account.set_lastloginrewardday(std::numeric_limits<int64_t>::max());
  }

  void Tap(const OnScreen& thing, double limit = ScriptedPlayer::DEFAULT_LIMIT) {
    Player().WaitUntilUsable(thing, limit);
    Player().Tap(thing);
  }
  void Expect(const std::string& text, double limit = ScriptedPlayer::DEFAULT_LIMIT) {
    Player().WaitFor(OnScreen::Text(text), limit);
  }
  void Enter(const std::string& field, const std::string& text) {
    Tap(field);
    Player().PressKey(Key::A, {.Control = true});
    Player().Type(text);
  }
  /// Taps through what a key gave, and through the popups that explain it.
  void SkipReveal() {
    Player().WaitFor("reveal/Screen");
    const Vector2 free = Vector2(Client.Use()->GetScreen().Size()) * Vector2(0.5f, 0.05f);
    for (; Player().Sees("reveal/Screen"); Player().Wait(0.6)) {
      Client.Use();
      LookFor("Frame/Close", Need::Usable) ? Player().Tap("Frame/Close") : Player().Tap(free);
    }
  }
  /// Once everything has come to rest.
  void TakePicture(const std::string& name) {
    Player().Wait(0.4);
    Client.Use().TakePicture(name);
  }
  /// In English and in German.
  void TakePictures(const std::string& name) {
    Translations& translations = Client.Use()->GetTranslations();
    const std::string before = translations.CurrentLanguage().Name;
    TakePicture(name);
    translations.SetCurrentLanguage("German");
    TakePicture(name + "_german");
    translations.SetCurrentLanguage(before);
  }

  OnlineClient& Client;

 private:
  OnlineGame& game_;
  ScriptedPlayer::Step step_;
  std::optional<ScriptedPlayer> player_;
};

}  // namespace game
