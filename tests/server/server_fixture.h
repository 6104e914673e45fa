// The server's own tests: the small game, and players who get to the interesting places quickly.
#pragma once

#include <gmock/gmock.h>

#include <list>
#include <string>

#include "schemas/protocol/league.pb.h"
#include "server/inventory.h"
#include "tests/server/small_game.h"
#include "tests/server/test_server.h"

namespace game::server {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// A player with both of their connections.
struct Duelist {
  TestClient& Main;
  TestClient& Relay;
  std::shared_ptr<Wire> RelayWire;
  int32_t Number = 0;
};

class Scenario {
 public:
  explicit Scenario(uint64_t seed = 1) : Server(SmallGame(), seed) {}
  /// Refusals are warnings. An error means that the server stumbled.
  ~Scenario() {
    for (const auto& [type, text] : Server.LogLines) EXPECT_NE(type, LogType::Error) << text;
  }

  TestServer Server;

  TestClient& Connect(uint16_t port = DEFAULT_PORT, const std::string& address = "client") {
    TestClient& client = clients_.emplace_back([this](const auto& isDone) { return Server.RunUntil(isDone); });
    client.Connect(Server.Connect(port, address));
    return client;
  }

  TestClient& NewPlayer(const std::string& address = "client") {
    TestClient& client = Connect(DEFAULT_PORT, address);
    client.LogIn();
    return client;
  }

  Kinds Reconnect(TestClient& client) {
    client.Connect(Server.Connect());
    return client.LogIn();
  }

  /// Changes the account, and lets the client see it.
  void Edit(TestClient& client, const std::function<void(Account&)>& edit) {
    Server.Game().EditAccount(client.PlayerId, edit);
    Reconnect(client);
  }
  void Give(TestClient& client, const std::string& unit, int32_t copies) {
    Edit(client, [&](Account& account) { AddCopies(account, *Server.Data().Blueprints().Get(unit), copies); });
  }
  Account AccountOf(const TestClient& client) { return Server.GetAccount(client.PlayerId); }

  Kinds WinSiege(TestClient& client, const std::string& siege, int32_t seed = 1) {
    return client.Ask(msgtypes::ValidateGame, PlaySiege(Server.Data(), client, siege, seed));
  }

  /// The request must get a service error with that text, and leave the account as it was.
  void ExpectRefused(TestClient& client, msgtypes::MsgType type, const google::protobuf::Message& body,
                     const std::string& text) {
    const std::string before = AccountOf(client).DebugString();
    ASSERT_THAT(client.Ask(type, body), ElementsAre(msgtypes::ServiceError)) << text;
    EXPECT_THAT(client.Last<dtos::listener::ServiceError>().msg(), HasSubstr(text));
    EXPECT_EQ(AccountOf(client).DebugString(), before) << text;
  }

  /// The request must get those answers, and leave the account as it was.
  void ExpectUnchanged(TestClient& client, msgtypes::MsgType type, const google::protobuf::Message& body,
                       const Kinds& answers) {
    const std::string before = AccountOf(client).DebugString();
    EXPECT_EQ(client.Ask(type, body), answers);
    EXPECT_EQ(AccountOf(client).DebugString(), before);
  }

  // ---- Ranked play

  /// A player who has finished campaign 0.
  TestClient& NewRankedPlayer(int32_t rating = 100) {
    TestClient& client = NewPlayer();
    Edit(client, [&](Account& account) {
      account.add_progress()->set_siegeswon(2);
      account.set_rating(rating);
      account.set_arena(rating >= 500 ? 2 : 1);
    });
    return client;
  }

  Kinds EnterQueue(TestClient& client) { return client.Ask(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake()); }

  /// Matches the players with each other, or a single one with a bot.
  void FindMatch(const std::vector<TestClient*>& players) {
    for (TestClient* player : players) EnterQueue(*player);
    for (TestClient* player : players) player->Await(msgtypes::PvPMatchData);
  }

  Duelist JoinRelay(TestClient& client) {
    TestClient& relay = Connect(TestServer::RELAY_PORT);
    Duelist duelist{client, relay, Server.LastWire()};
    relay.Send(msgtypes::MultiplayerLogin, client.MakeRelayLogin(client.AsPlayer()));
    relay.Await(msgtypes::MultiplayerLoggedIn);
    return duelist;
  }

  std::vector<Duelist> StartMatch(const std::vector<TestClient*>& players) {
    FindMatch(players);
    return JoinMatch(players);
  }

  /// For the match that was found last.
  std::vector<Duelist> JoinMatch(const std::vector<TestClient*>& players) {
    std::vector<Duelist> duelists;
    for (TestClient* player : players) duelists.push_back(JoinRelay(*player));
    for (Duelist& duelist : duelists) {
      for (const TestClient* other : players) duelist.Number += other->PlayerId < duelist.Main.PlayerId;
      duelist.Relay.Await(msgtypes::MultiplayerPlayersConnected);
      duelist.Relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
    }
    for (Duelist& duelist : duelists) duelist.Relay.Await(msgtypes::MultiplayerMatchStart);
    return duelists;
  }

  /// A new relay connection in mid-match, as a client makes it.
  void Rejoin(Duelist& duelist) {
    duelist.Relay.Connect(Server.Connect(TestServer::RELAY_PORT));
    duelist.Relay.Send(msgtypes::MultiplayerLogin, duelist.Main.MakeRelayLogin(duelist.Main.AsPlayer()));
    duelist.Relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
  }

  static void Command(Duelist& duelist, const GameCommand& command, int32_t frame = 0) {
    duelist.Relay.Send(msgtypes::MultiplayerInput, MakeInput(frame, duelist.Number, command));
  }

  /// Plays to the end, tells the relay, and returns the record.
  dtos::validation::ValidateGame PlayOut(Duelist& duelist) {
    const auto record = PlayRelayedMatch(Server.Data(), duelist.Main, duelist.Relay);
    duelist.Relay.Send(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());
    return record;
  }

 private:
  std::list<TestClient> clients_;
};

class ServerTest : public testing::Test, public Scenario {};

}  // namespace game::server
