#include "schemas/protocol/campaign_progress.pb.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using CheatsTest = ServerTest;
using dtos::validation::MatchRecord;

struct RecordCheat {
  const char* Refusal;
  std::function<void(MatchRecord&)> Change;
};

core::PlayableUnit* FirstUnit(core::ZozizPlayer* player) { return player->mutable_army()->mutable_units(0); }

void InsertCommand(MatchRecord& record, int32_t player, const GameCommand& command) {
  *(*record.mutable_input()->mutable_inputframes())[3].add_players() = MakeInput(3, player, command).input();
}

/// Ways in which players lie about themselves.
std::vector<std::pair<const char*, void (*)(core::ZozizPlayer*)>> PlayerCheats() {
  using Player = core::ZozizPlayer;
  return {
      {"no debug user", [](Player* player) { player->set_isdebuguser(true); }},
      {"somebody else", [](Player* player) { player->set_isbot(true); }},
      {"army isn't", [](Player* player) { FirstUnit(player)->set_level(99); }},
      {"army isn't", [](Player* player) { FirstUnit(player)->set_id("witch"); }},
      {"army isn't", [](Player* player) { *player->mutable_army()->add_units() = *FirstUnit(player); }},
      {"army isn't", [](Player* player) { player->clear_army(); }},
  };
}

TEST_F(CheatsTest, InRequests) {
  TestClient& client = NewPlayer();
  const auto expectRefused = [&](msgtypes::MsgType type, const std::string& yaml, const char* text) {
    const std::unique_ptr<google::protobuf::Message> body(GetMessageKind(type)->Prototype->New());
    ReadYaml(ParseYaml(yaml, "test"), body.get());
    SCOPED_TRACE(yaml);
    ExpectRefused(client, type, *body, text);
  };
  for (const char* slots : {"[{slotRule: BASICUNIT, unitId: totem}, {slotRule: HERO}]",
                            "[{slotRule: HERO}, {slotRule: HERO}, {slotRule: HERO}]"}) {
    expectRefused(msgtypes::ArmyUpdate, fmt::format("army: {{id: spare, slots: {}}}", slots), "other slots");
  }
  expectRefused(msgtypes::ArmyUpdate, "army: {id: third}", "no such army");
  expectRefused(msgtypes::ResetCampaign, "zozizId: first_hard", "hasn't unlocked");
  expectRefused(msgtypes::LeagueQuery, "leagueID: 1", "isn't in that league");
  expectRefused(msgtypes::LeagueClaimReward, "leagueID: 1", "isn't in that league");
  expectRefused(msgtypes::DebugSoftCurrencyGive, "amount: 1000", "no tester");
  expectRefused(msgtypes::Register, "name: again", "doesn't serve");
  expectRefused(msgtypes::UnitLevelUp, "unit_id: shrine", "no such unit");
  expectRefused(msgtypes::ForgeOpen, "forgeId: PvE_9", "no such forge");
}

TEST_F(CheatsTest, InStoryRecords) {
  TestClient& client = NewPlayer();
  for (const char* siege : {"first_hard", "third"}) {
    ExpectRefused(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), client, siege), "hasn't unlocked");
  }
  ExpectRefused(client, msgtypes::ValidateGame, PlaySiege(Server.Data(), NewPlayer(), "first"), "somebody else's");
  WinSiege(client, "first");

  std::vector<RecordCheat> cheats = {
      {"other game data", [](MatchRecord& record) { record.clear_version(); }},
      {"no such siege", [](MatchRecord& record) { record.set_zozizdataid("moon"); }},
      {"latest ranked match", [](MatchRecord& record) { record.set_zozizdataid("low_arena"); }},
      {"variation", [](MatchRecord& record) { record.set_zozizvariationid("tester"); }},
      {"rating", [](MatchRecord& record) { record.mutable_players(0)->set_playerelo(-500); }},
      {"isn't in the record", [](MatchRecord& record) { record.mutable_players(0)->set_playerid("0"); }},
      {"bots aren't", [](MatchRecord& record) { record.mutable_players()->RemoveLast(); }},
      {"bots aren't", [](MatchRecord& record) { *record.mutable_players(1) = record.players(0); }},
      {"bots aren't", [](MatchRecord& record) { record.set_matchid(2); }},  // with the bot of another seed
      {"bots aren't", [](MatchRecord& record) { record.mutable_players(1)->clear_army(); }},
      {"bots aren't", [](MatchRecord& record) { record.mutable_players(1)->set_isdebuguser(true); }},
      {"no bot gives", [](MatchRecord& record) { InsertCommand(record, 1, core::ForfeitCommand()); }},
  };
  for (const auto& cheat : PlayerCheats()) {
    cheats.push_back({cheat.first, [cheat](MatchRecord& record) { cheat.second(record.mutable_players(0)); }});
  }
  const auto honest = PlaySiege(Server.Data(), client, "second");
  for (const RecordCheat& cheat : cheats) {
    auto submitted = honest;
    cheat.Change(*submitted.mutable_match());
    ExpectRefused(client, msgtypes::ValidateGame, submitted, cheat.Refusal);
  }
  EXPECT_EQ(client.Ask(msgtypes::ValidateGame, honest).back(), msgtypes::PlayReward);
}

TEST_F(CheatsTest, WinsArePaidNoFasterThanTheirBattlesLast) {
  TestClient& client = NewPlayer();
  const auto reset = FromYaml<dtos::inventory::ResetCampaign>("zozizId: first");
  int32_t seed = 0;
  const auto isPaid = [&] {
    client.Ask(msgtypes::ResetCampaign, reset);
    return WinSiege(client, "first", ++seed).back() == msgtypes::PlayReward;
  };
  while (seed < 100 && isPaid()) continue;
  EXPECT_NEAR(seed, 33, 3);  // each takes nearly 2 seconds, and a minute is allowed for late records
  EXPECT_THAT(client.Last<dtos::listener::ServiceError>().msg(), HasSubstr("less time than it takes"));
  for (int i = 0; i < 10; ++i) {
    Server.RunFor(2s);
    EXPECT_TRUE(isPaid());
  }
}

TEST_F(CheatsTest, PartnersWhoGiveUpInTurnAreSoonOfNoUse) {
  TestClient& cheater = NewRankedPlayer();
  const auto isPaid = [&] {
    std::vector<Duelist> duel = StartMatch({&cheater, &NewRankedPlayer(AccountOf(cheater).rating())});
    Command(duel[1], core::ForfeitCommand());
    cheater.Ask(msgtypes::ValidateGame, PlayOut(duel[0]));
    return !cheater.Last<dtos::inventory::PlayReward>().replay();
  };
  int32_t wins = 0;
  while (wins < 20 && isPaid()) ++wins;
  EXPECT_EQ(wins, 10);
  Server.RunFor(120s);
  Reconnect(cheater);
  EXPECT_TRUE(isPaid());
}

TEST_F(CheatsTest, InRelayLogins) {
  TestClient& cheater = NewRankedPlayer(100);
  TestClient& victim = NewRankedPlayer();
  FindMatch({&cheater, &victim});
  const dtos::multiplayer::Login honest = cheater.MakeRelayLogin(cheater.AsPlayer());
  std::vector<dtos::multiplayer::Login> logins(3, honest);
  logins[0].set_sessionid("");
  logins[1].set_matchid("other");
  logins[2] = victim.MakeRelayLogin(victim.AsPlayer());
  logins[2].set_sessionid(honest.sessionid());
  logins.push_back(cheater.MakeRelayLogin(victim.AsPlayer()));
  core::ZozizPlayer incomplete = cheater.AsPlayer();  // the spare army
  incomplete.mutable_army()->mutable_units()->DeleteSubrange(1, 2);
  logins.push_back(cheater.MakeRelayLogin(incomplete));
  for (const auto& [text, change] : PlayerCheats()) {
    core::ZozizPlayer player = cheater.AsPlayer();
    change(&player);
    logins.push_back(cheater.MakeRelayLogin(player));
  }
  for (const dtos::multiplayer::Login& login : logins) {
    TestClient& relay = Connect(TestServer::RELAY_PORT);
    EXPECT_THAT(relay.Ask(msgtypes::MultiplayerLogin, login), ElementsAre(msgtypes::MultiplayerLoginFailed));
  }

  // An honest client may be out of date about these two, so they are replaced.
  core::ZozizPlayer boastful = cheater.AsPlayer();
  boastful.set_playerelo(9000);
  boastful.set_playername("the king");
  Connect(TestServer::RELAY_PORT).Send(msgtypes::MultiplayerLogin, cheater.MakeRelayLogin(boastful));
  TestClient& relay = JoinRelay(victim).Relay;
  relay.Await(msgtypes::MultiplayerPlayersConnected);
  const auto connected = relay.Last<dtos::multiplayer::PlayersConnected>();
  const auto shown = ParseUntrusted<core::MultiplayerRegister>(connected.registerdata(0)).player();
  EXPECT_EQ(std::tuple(shown.playerid(), shown.playerelo(), shown.playername()),
            std::tuple(cheater.PlayerId, 100, "red lion"));
}

TEST_F(CheatsTest, InRankedInputAndRecords) {
  std::vector<Duelist> duel = StartMatch({&NewRankedPlayer(), &NewRankedPlayer()});
  Duelist& cheater = duel[0];
  const int32_t victim = duel[1].Number;
  for (const int32_t number : {victim, -1, 2}) {
    cheater.Relay.Send(msgtypes::MultiplayerInput, MakeInput(1, number, core::ForfeitCommand()));
  }
  Command(cheater, DeployKnight());
  Server.RunFor(1s);

  // So far the victim has deployed nothing, and would lose if that stayed so.
  const auto received = cheater.Relay.Frames;
  for (int32_t frame = 0; frame < 100; ++frame) cheater.Relay.Frames.try_emplace(frame);
  const auto early = PlayRelayedMatch(Server.Data(), cheater.Main, cheater.Relay);
  cheater.Relay.Frames = received;
  EXPECT_EQ(early.clientresult().winningfaction(), cheater.Number);
  ExpectRefused(cheater.Main, msgtypes::ValidateGame, early, "isn't over");

  Command(duel[1], DeployKnight());
  const auto honest = PlayOut(cheater);
  EXPECT_EQ(honest.clientresult().winningfaction(), -1);
  const RecordCheat cheats[] = {
      {"isn't what the relay sent", [&](MatchRecord& record) { *record.mutable_input() = early.match().input(); }},
      {"isn't what the relay sent",
       [&](MatchRecord& record) { InsertCommand(record, victim, core::ForfeitCommand()); }},
      {"players aren't", [](MatchRecord& record) { FirstUnit(record.mutable_players(0))->set_level(99); }},
      {"players aren't", [](MatchRecord& record) { record.mutable_players(1)->set_playerelo(3000); }},
      {"another map", [](MatchRecord& record) { record.set_zozizdataid("high_arena"); }},
      {"latest ranked match", [](MatchRecord& record) { record.set_matchid(record.matchid() ^ 1); }},
  };
  // Both before and after the opponent's record has settled the match.
  for (const bool isSettled : {false, true}) {
    if (isSettled) duel[1].Main.Ask(msgtypes::ValidateGame, PlayOut(duel[1]));
    EXPECT_EQ(AccountOf(cheater.Main).has_lastrankedmatch(), isSettled);
    for (const RecordCheat& cheat : cheats) {
      auto submitted = honest;
      cheat.Change(*submitted.mutable_match());
      ExpectRefused(cheater.Main, msgtypes::ValidateGame, submitted, cheat.Refusal);
    }
  }
  TestClient& outsider = NewRankedPlayer();
  auto stolen = honest;
  stolen.set_player(outsider.PlayerId);
  ExpectRefused(outsider, msgtypes::ValidateGame, stolen, "latest ranked match");
}

TEST_F(CheatsTest, AWinAgainstABotCountsOnlyIfItCouldPlay) {
  const auto play = [&](int32_t rating, const GameCommand& command) {
    TestClient& client = NewRankedPlayer(rating);
    Duelist player = StartMatch({&client})[0];
    Command(player, command);
    client.Ask(msgtypes::ValidateGame, PlayOut(player));
    return std::pair(AccountOf(client).rating() - rating, AccountOf(client).wallet().soft_currency() - 100);
  };
  // Nobody sends the bot's commands. At the lower rating, bots may wait longer than these battles last.
  EXPECT_EQ(play(100, DeployKnight()), std::pair(30, 50));
  EXPECT_EQ(play(500, DeployKnight()), std::pair(0, 0));
  EXPECT_EQ(play(500, core::ForfeitCommand()), std::pair(-30, 0));
}

}  // namespace
}  // namespace game::server
