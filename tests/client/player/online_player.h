// A client whose player's services talk to the real server, with the game's own content.
#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <functional>

#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "tests/client/online_client.h"

namespace game {

class OnlinePlayerTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(client_.LogIn()); }

  static PlayerDataService& Player() { return Services::Get<PlayerDataService>(); }
  static LocalPlayerData& Data() { return Player().Data(); }
  static LeagueService& Leagues() { return Services::Get<LeagueService>(); }
  server::Account OnServer() { return game_.Server.GetAccount(Player().PlayerID()); }
  const GameData& Content() const { return game_.Server.Data().Data(); }
  std::filesystem::path SettingsFile() { return client_.Use()->GetDevice().Folders().Settings / "settings"; }

  /// Until the server has carried out all requests, and the client has the answers.
  void Settle() {
    ASSERT_TRUE(game_.RunUntil(
        [] { return ServerConnection().AuthDone && ServerConnection().UnacknowledgedRequests().empty(); }));
    game_.RunFor(0.2);
  }
  void Disconnect() {
    client_.CutLinks();
    ASSERT_TRUE(game_.RunUntil([] { return !ServerConnection().AuthDone; }));
  }
  /// Changes the account, and lets the client see it through a reconnect.
  void Edit(const std::function<void(server::Account&)>& edit) {
    game_.Server.Game().EditAccount(Player().PlayerID(), edit);
    Disconnect();
    Settle();
  }
  void KillAndRestart(const std::function<void()>& meanwhile = [] {}) {
    client_.Kill();
    meanwhile();
    client_.Start();
    ASSERT_TRUE(client_.LogIn());
  }

  OnlineGame game_;
  OnlineClient& client_ = game_.AddClient({.Drawing = Draws::Never});
};

}  // namespace game
