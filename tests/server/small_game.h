// The game in tests/server/content, and records of its battles as an honest client would make them.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "master_data/battle.h"
#include "master_data/yaml_reader.h"
#include "protocol/relayed_match.h"
#include "server/referee.h"
#include "simulation/match/game_input.h"
#include "tests/project_folders.h"
#include "tests/server/test_client.h"

namespace game::server {

inline GameData SmallGame() { return ReadGameDataSources(SourceFolder() / "tests/server/content"); }

template <class Message>
Message FromYaml(const std::string& text) {
  Message message;
  ReadYaml(ParseYaml(text, "test"), &message);
  return message;
}

inline GameCommand DeployKnight() { return FromYaml<core::DeployCommand>("{sEntity: knight, sPosition: [0, 0, -30]}"); }

inline core::MultiplayerInput MakeInput(int32_t frame, int32_t player, const GameCommand& command) {
  core::MultiplayerInput input;
  input.set_frame(frame);
  input.mutable_input()->set_playernumber(player);
  AddCommand(input.mutable_input(), command);
  return input;
}

/// Plays the match with the input that `getInput` gives for each frame number.
inline dtos::validation::ValidateGame PlayAndRecord(const BattleData& data, const TestClient& client,
                                                    const dtos::validation::MatchRecord& start,
                                                    const std::function<core::GameInputFrame(int32_t)>& getInput) {
  RecordedMatch match(data, start);
  core::GameInputFrame input;
  match.Play([&] { return &(input = getInput(match.Match()->CurrentFrame() + 1)); });
  dtos::validation::ValidateGame submitted = match.Record().battle();
  submitted.set_player(client.PlayerId);
  submitted.mutable_match()->set_version(client.ConfigurationVersion());
  return submitted;
}

/// A story siege, which the player wins by deploying a knight, or loses by doing nothing.
inline dtos::validation::ValidateGame PlaySiege(const BattleData& data, const TestClient& client,
                                                const std::string& siege, int32_t seed = 1, bool wins = true) {
  dtos::validation::MatchRecord start;
  start.set_matchid(seed);
  start.set_zozizdataid(siege);
  for (const core::ZozizPlayer& player : AddBots(data, siege, "", seed, {client.AsPlayer()}))
    *start.add_players() = player;
  return PlayAndRecord(data, client, start, [&](int32_t frame) {
    core::GameInputFrame input;
    if (wins && frame == 2) *input.add_players() = MakeInput(frame, 0, DeployKnight()).input();
    return input;
  });
}

/// The ranked match that `relay` has received, or is receiving: this waits for frames as it needs them.
inline dtos::validation::ValidateGame PlayRelayedMatch(const BattleData& data, const TestClient& client,
                                                       TestClient& relay) {
  const auto found = client.Last<dtos::matchmake::PvPMatchData>();
  const auto connected = relay.Last<dtos::multiplayer::PlayersConnected>();
  std::vector<core::ZozizPlayer> players;
  for (const std::string& bytes : connected.registerdata()) {
    core::MultiplayerRegister registration;
    ProtoUtils::Parse(bytes, &registration);
    players.push_back(registration.player());
  }
  dtos::validation::MatchRecord start;
  start.set_matchid(GetMatchSeed(found.matchid()));
  start.set_zozizdataid(found.arenaid());
  for (core::ZozizPlayer& player : AddBots(data, found.arenaid(), "", start.matchid(), players)) {
    if (player.isbot()) player.set_playername("grim wolf");
    *start.add_players() = player;
  }
  return PlayAndRecord(data, client, start, [&](int32_t frame) {
    relay.WaitFor([&] { return relay.Frames.contains(frame); });
    return ReadRelayedFrame(relay.Frames.at(frame), start.players_size());
  });
}

/// A new player's wins and upgrades, one request after another, with the state that each must leave.
class RewardStream {
 public:
  static constexpr int LENGTH = 32;

  int Done() const { return done_; }

  void SendNext(const BattleData& data, TestClient& client) const {
    client.Received.clear();
    if (IsUpgrade(done_))
      return client.Send(msgtypes::UnitLevelUp, FromYaml<dtos::inventory::UnitLevelUp>("unit_id: shrine"));
    const int wins = done_ - CountUpgrades(done_);
    client.Send(msgtypes::ValidateGame, PlaySiege(data, client, wins % 2 == 0 ? "first" : "second", done_));
  }

  /// After a login, the unacknowledged request may or may not have been carried out.
  void CheckLogin(const TestClient& client) const {
    const State state = GetState(client);
    EXPECT_TRUE(state == GetStateAfter(done_) || state == GetStateAfter(done_ + 1))
        << "after " << done_ << " requests: " << state.first << " soft currency, level " << state.second;
  }

  void CheckAcknowledged(const TestClient& client) {
    EXPECT_TRUE(client.Has(msgtypes::WalletBalance)) << "request " << done_ << " lacks its answers";
    ++done_;
    EXPECT_EQ(GetState(client), GetStateAfter(done_)) << "after " << done_ << " requests";
  }

 private:
  using State = std::pair<int32_t, int32_t>;  // soft currency, and the shrine's level

  static bool IsUpgrade(int request) { return request >= 2 && request % 2 == 0; }
  static int CountUpgrades(int requests) { return std::max(0, (requests - 1) / 2); }
  static State GetState(const TestClient& client) {
    return {client.Last<dtos::inventory::WalletBalance>().soft_currency(), client.GetUnit("shrine").level()};
  }
  static State GetStateAfter(int requests) {
    if (requests < 2) return {100 + 30 * requests, 0};
    const int upgrades = CountUpgrades(requests);
    return {135 + 10 * (requests - 2 - upgrades) - 7 * upgrades, 1 + upgrades};
  }

  int done_ = 0;
};

}  // namespace game::server
