#include <random>

#include "schemas/protocol/analytics.pb.h"
#include "server/match_room.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using HostileTrafficTest = ServerTest;

std::string MakeHeader(uint32_t length) {
  return {static_cast<char>(length >> 24), static_cast<char>(length >> 16), static_cast<char>(length >> 8),
          static_cast<char>(length)};
}

std::string Mutate(std::string bytes, std::mt19937& random) {
  for (auto changes = random() % 4; changes > 0; --changes) {
    const size_t place = random() % (bytes.size() + 1);
    const auto byte = static_cast<char>(random());
    const auto kind = place < bytes.size() ? random() % 8 : 0;
    if (kind == 0) bytes.insert(place, 1 + random() % 8, byte);
    if (kind == 1) bytes.erase(place, random() % 8);
    if (kind > 1) bytes[place] ^= static_cast<char>(1 << random() % 8);
  }
  return bytes;
}

TEST_F(HostileTrafficTest, MutatedMessagesHarmNobodyElse) {
  Server.Settings.Limits.IdleTimeout = Server.SettingsOfRelay.Limits.IdleTimeout = 1h;
  Server.Restart();
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  TestClient& attacker = duel[0].Main;
  TestClient& bystander = NewPlayer();
  const Account before = AccountOf(bystander);
  Command(duel[1], DeployKnight());

  using Sample = std::pair<msgtypes::MsgType, std::string>;
  std::vector<Sample> requests;
  for (const MessageKind& kind : GetMessageKinds()) {
    const bool startsAnotherMatch = kind.Type == msgtypes::PvPMatchmake;
    if (kind.IsSent && !startsAnotherMatch) requests.emplace_back(kind.Type, "\x0A\x06knight");
  }
  requests.resize(requests.size() * 2,
                  {msgtypes::ValidateGame, PlaySiege(Server.Data(), attacker, "first").SerializeAsString()});
  const Sample input = {msgtypes::MultiplayerInput, MakeInput(0, duel[0].Number, DeployKnight()).SerializeAsString()};
  const std::string relayLogin = attacker.MakeRelayLogin(attacker.AsPlayer()).SerializeAsString();

  std::mt19937 random(1);
  // Mostly the body, since a damaged frame ends the connection.
  const auto sendMutated = [&](TestClient& client, const Sample& sample) {
    if (random() % 16 != 0) return client.SendBytes(sample.first, Mutate(sample.second, random));
    client.Write(Mutate(MakeClientFrame(client.NextId++, sample.first, sample.second), random));
    Server.Step(1ms);
    client.Disconnect();
  };
  TestClient& stranger = Connect();
  for (int i = 0; i < 1500; ++i) {
    if (!attacker.IsConnected()) Reconnect(attacker);
    sendMutated(attacker, requests[random() % requests.size()]);
    if (!duel[0].Relay.IsConnected()) {
      duel[0].Relay.Connect(Server.Connect(TestServer::RELAY_PORT));
      sendMutated(duel[0].Relay, {msgtypes::MultiplayerLogin, relayLogin});
    }
    sendMutated(duel[0].Relay, input);
    std::string noise(random() % 40, ' ');
    for (char& c : noise) c = static_cast<char>(random());
    stranger.Connect(Server.Connect(i % 2 == 0 ? DEFAULT_PORT : TestServer::RELAY_PORT));
    stranger.Write(i % 4 < 2 ? noise : MakeFrame(noise));
    Server.Step(10ms);
  }

  EXPECT_TRUE(AreEqual(AccountOf(bystander), before));
  EXPECT_EQ(WinSiege(bystander, "first").back(), msgtypes::PlayReward);
  duel[1].Main.Ask(msgtypes::ValidateGame, PlayOut(duel[1]));
  EXPECT_TRUE(duel[1].Main.Last<dtos::validation::GameValidated>().clientandserverresultsequal());
}

TEST_F(HostileTrafficTest, InvalidLengthsEndTheConnectionAtOnce) {
  for (const uint32_t length : {0u, 7u << 20, 0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) {
    TestClient& client = NewPlayer();
    client.Write(MakeHeader(length));
    Server.RunFor(100ms);
    EXPECT_FALSE(client.IsConnected()) << length;
  }
  for (const uint16_t port : {DEFAULT_PORT, TestServer::RELAY_PORT}) {
    TestClient& stranger = Connect(port);
    stranger.Write(MakeHeader(10'000));  // fine after a login
    Server.RunFor(100ms);
    EXPECT_FALSE(stranger.IsConnected());
  }
}

TEST_F(HostileTrafficTest, RefusesMessagesThatWouldExplodeInMemory) {
  TestClient& client = NewPlayer();
  std::string players;  // 500,000 empty ones
  for (int i = 0; i < 500'000; ++i) players.append("\x2A\x00", 2);
  client.SendBytes(msgtypes::ValidateGame, "\x12\xC0\x84\x3D" + players);
  client.AwaitAck();
  EXPECT_EQ(client.Last<dtos::listener::ServiceError>().msg(), "The message is malformed");
  client.SendBytes(msgtypes::SendAnalyticsEvent, players);
  client.AwaitAck();
  EXPECT_EQ(client.Last<dtos::listener::ServiceError>().msg(), "The message is too large");
}

TEST_F(HostileTrafficTest, LargeMessagesShareABudgetInWhichNewOnesComeFirst) {
  Server.Settings.Limits.MaxBuffered = 1 << 20;
  Server.Restart();
  Server.HoldsWork = true;
  for (int i = 0; i < 20; ++i) {
    // Unfinished, or waiting for the referee.
    const std::string frame = MakeClientFrame(9, msgtypes::ValidateGame, std::string(200'000, 'x'));
    NewPlayer().Write(i % 2 == 0 ? frame : frame.substr(0, frame.size() - 1));
    Server.Step();
    EXPECT_EQ(Server.Game().Pool().Buffered() / 200'000, std::min(i + 1, 5));
  }
  TestClient& honest = NewPlayer();
  auto record = PlaySiege(Server.Data(), honest, "first");
  record.mutable_match()->mutable_players(0)->set_playername(std::string(300'000, 'x'));
  honest.Send(msgtypes::ValidateGame, record);
  Server.RunFor(1s);
  Server.HoldsWork = false;
  EXPECT_EQ(honest.AwaitAck().back(), msgtypes::PlayReward);
  Server.Step(120s);
  EXPECT_EQ(Server.Game().Pool().Buffered(), 0);
}

TEST_F(HostileTrafficTest, AFloodOfAnalyticsDoesntFloodTheLog) {
  Server.Settings.MaxAnalyticsPerDay = 500'000;
  Server.Restart();
  dtos::analytics::Events batch;
  for (int i = 0; i < 300; ++i) batch.add_events();
  const auto countLines = [&](TestClient& client, int batches) {
    Server.LogLines.clear();
    for (int i = 0; i < batches; ++i) client.Ask(msgtypes::SendAnalyticsEvent, batch);
    return Server.LogLines.size();
  };
  TestClient& flooder = NewPlayer();
  EXPECT_EQ(countLines(flooder, 10), 500);
  EXPECT_EQ(countLines(NewPlayer(), 1), 300);
  Server.Step(10s);
  EXPECT_EQ(countLines(flooder, 1), 300);

  // Many accounts at one address.
  for (dtos::analytics::Event& event : *batch.mutable_events()) event.set_name(std::string(800, 'x'));
  size_t lines = 0;
  for (int i = 0; i < 5; ++i) lines += countLines(NewPlayer("attacker"), 1);
  EXPECT_NEAR(static_cast<double>(lines), 600, 30);
  EXPECT_EQ(countLines(NewPlayer("home"), 1), 300);
  Server.Step(1h);
  EXPECT_EQ(countLines(NewPlayer("attacker"), 1), 0);
}

TEST_F(HostileTrafficTest, AnAddressCantRegisterAccountsWithoutEnd) {
  Server.Settings.MaxRegistrationsPerHour = 3;
  Server.Restart();
  const auto registers = [&](const std::string& address) {
    return Connect(DEFAULT_PORT, address).Ask(msgtypes::Register, dtos::account::Register()).front() ==
           msgtypes::Registered;
  };
  for (const bool succeeds : {true, true, true, false}) EXPECT_EQ(registers("attacker"), succeeds);
  EXPECT_TRUE(registers("home"));
  Server.Step(1h);
  EXPECT_TRUE(registers("attacker"));
}

TEST_F(HostileTrafficTest, ABacklogOfSmallMessagesGivesWayToARecord) {
  Server.Settings.Limits.MaxBuffered = 1 << 20;
  Server.Restart();
  std::string pings;
  while (pings.size() < 200'000) pings += MakeClientFrame(9, msgtypes::Ping, "");
  for (int i = 0; i < 5; ++i) NewPlayer().Write(pings);

  TestClient& honest = NewPlayer();
  auto record = PlaySiege(Server.Data(), honest, "first");
  record.mutable_match()->mutable_players(0)->set_playername(std::string(300'000, 'x'));
  const std::string frame = MakeClientFrame(9, msgtypes::ValidateGame, record.SerializeAsString());
  for (size_t sent = 0; sent < frame.size(); sent += 20'000) {
    honest.Write(frame.substr(sent, 20'000));
    Server.Step();
  }
  Server.RunFor(1s);
  EXPECT_TRUE(honest.Has(msgtypes::PlayReward));
}

TEST_F(HostileTrafficTest, SilentConnectionsMakeRoomAndTimeOut) {
  Server.Settings.Limits.MaxConnections = 10;
  Server.Restart();
  TestClient& pings = NewPlayer();
  TestClient& idles = NewPlayer();
  for (int i = 0; i < 30; ++i) Connect();
  EXPECT_EQ(Server.Game().Pool().Connections().size(), 10);
  EXPECT_TRUE(NewPlayer().IsAcknowledged());
  Server.Step(15s);
  EXPECT_EQ(Server.Game().Pool().Connections().size(), 3);
  for (int i = 0; i < 7; ++i) {
    pings.Send(msgtypes::Ping, dtos::listener::Ping());
    Server.Step(20s);
  }
  EXPECT_TRUE(pings.IsConnected());
  EXPECT_FALSE(idles.IsConnected());
}

TEST_F(HostileTrafficTest, OneAddressCantUseUpTheConnectionsOrTheMemory) {
  Server.Settings.Limits.MaxConnections = 80;
  Server.Settings.Limits.MaxBuffered = 1 << 20;
  Server.Restart();
  const auto attack = [&] {
    const std::string frame = MakeClientFrame(9, msgtypes::ValidateGame, std::string(200'000, 'x'));
    for (int i = 0; i < 100; ++i) NewPlayer("attacker").Write(frame.substr(0, frame.size() - 1));
  };
  attack();
  TestClient& honest = NewPlayer("home");
  auto record = PlaySiege(Server.Data(), honest, "first");
  record.mutable_match()->mutable_players(0)->set_playername(std::string(100'000, 'x'));
  const std::string frame = MakeClientFrame(9, msgtypes::ValidateGame, record.SerializeAsString());
  honest.Write(frame.substr(0, 50'000));
  attack();
  honest.Write(frame.substr(50'000));
  honest.WaitFor([&] { return honest.Has(msgtypes::PlayReward); });
}

TEST_F(HostileTrafficTest, AFloodIsSlowedDownAndAClientThatNeverReadsIsDropped) {
  TestClient& client = NewPlayer();
  const std::shared_ptr<Wire> wire = Server.LastWire();
  client.Received.clear();
  for (int i = 0; i < 20'000; ++i) client.Send(msgtypes::ForgeOpen, dtos::inventory::ForgeOpen());
  Server.RunFor(1s);
  EXPECT_NEAR(static_cast<double>(client.Received.size()), 300, 10);

  wire->Stall(Wire::CLIENT);
  size_t most = 0;
  EXPECT_TRUE(Server.RunUntil([&] {
    most = std::max(most, wire->BytesOnTheWayTo(Wire::CLIENT));
    return !wire->IsIntact();
  }));
  EXPECT_LT(most, Server.Settings.Limits.MaxUnsent + 100);
}

TEST_F(HostileTrafficTest, EndingMatchesAtOnceDoesntPileUpWorkForTheReferee) {
  const std::vector<TestClient*> players = {&NewRankedPlayer(), &NewRankedPlayer()};
  for (int i = 0; i < 3; ++i) {
    for (Duelist& each : StartMatch(players))
      each.Relay.Send(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());
  }
  const auto isQueued = [&] {
    EnterQueue(*players[0]);
    return players[0]->Last<dtos::matchmake::PvPMatchmakeResult>().wait();
  };
  EXPECT_FALSE(isQueued());
  Server.RunFor(6s);  // until the server has judged them
  EXPECT_TRUE(isQueued());
}

TEST_F(HostileTrafficTest, OneAddressCantTakeAllMatches) {
  Server.Settings.MaxMatches = 16;
  Server.Restart();
  const auto isQueued = [&](TestClient& client) {
    EnterQueue(client);
    return client.Last<dtos::matchmake::PvPMatchmakeResult>().wait();
  };
  TestClient& honest = NewRankedPlayer();
  int queued = 0;
  for (int i = 0; i < 40; ++i) queued += isQueued(NewRankedPlayer());
  EXPECT_EQ(queued, 15);  // seven pairs, and one who waits
  honest.Connect(Server.Connect(DEFAULT_PORT, "home"));
  honest.LogIn();
  EXPECT_TRUE(isQueued(honest));
}

TEST_F(HostileTrafficTest, APlayerCantCollectRelayConnections) {
  const std::vector<TestClient*> players = {&NewRankedPlayer(), &NewRankedPlayer()};
  for (int i = 0; i < 3; ++i) {
    for (Duelist& each : StartMatch(players))
      each.Relay.Send(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());
    Server.RunFor(1s);
    EXPECT_EQ(Server.Relay().Pool().Connections().size(), 2);
  }
}

TEST_F(HostileTrafficTest, LoggingInToTheRelayOverAndOverGetsFewHistories) {
  Duelist player = StartMatch({&NewRankedPlayer()})[0];
  for (int i = 0; i < 30; ++i) {
    Rejoin(player);
    Server.RunFor(175ms);
  }
  EXPECT_EQ(std::ranges::count(player.Relay.Received, msgtypes::MultiplayerMatchStart), 2);
}

/// As many commands as one frame may have, about 6 KB.
core::MultiplayerInput MakeFlood(int32_t playerNumber) {
  core::MultiplayerInput flood = MakeInput(0, playerNumber, core::DebugWinCommand());
  while (flood.input().scommands_size() < 128) *flood.mutable_input()->add_scommands() = flood.input().scommands(0);
  return flood;
}

TEST_F(HostileTrafficTest, ABurstOfInputDoesntDisconnectAnOpponentOnASlowLink) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Server.RunFor(60s);  // without input, to save up for the burst
  duel[1].RelayWire->Stall(Wire::CLIENT);
  for (int i = 0; i < 32; ++i) {
    duel[0].Relay.Send(msgtypes::MultiplayerInput, MakeFlood(duel[0].Number));
    Server.Step(125ms);
  }
  EXPECT_TRUE(duel[1].RelayWire->IsIntact());
}

TEST_F(HostileTrafficTest, AFloodOfInputLeavesTheOpponentARecordThatFits) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Command(duel[1], DeployKnight());
  Command(duel[0], DeployKnight());
  core::MultiplayerInput flood = MakeFlood(duel[0].Number);
  for (int32_t frame = 1; frame < 160; ++frame) {
    flood.set_frame(frame);
    duel[0].Relay.Send(msgtypes::MultiplayerInput, flood);
    Server.Step(125ms);
  }
  const auto record = PlayOut(duel[1]);
  EXPECT_GT(record.ByteSizeLong(), MatchRoom::INPUT_RESERVE);
  EXPECT_LT(record.ByteSizeLong(), 3 * MatchRoom::INPUT_RESERVE);  // of the 1 MB that was sent
  duel[1].Main.Ask(msgtypes::ValidateGame, record);
  EXPECT_TRUE(duel[1].Main.Last<dtos::validation::GameValidated>().isdraw());
}

}  // namespace
}  // namespace game::server
