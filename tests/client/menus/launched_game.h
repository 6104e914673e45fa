#pragma once

#include "client/menus/boot/scenes.h"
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
inline ScriptedPlayer PlayerOf(OnlineGame& game, OnlineClient& client) {
  ScriptedPlayer player(*client.Use(), [&game](double seconds) { game.Step(seconds); });
  player.SetFrameTime(OnlineGame::STEP);
  return player;
}

/// Waits until the main menu is there and nothing covers it.
inline void WaitForMainMenu(ScriptedPlayer& player) {
  player.WaitFor("MainMenu", 30);
  player.WaitUntilGone("Splash");
}

}  // namespace game
