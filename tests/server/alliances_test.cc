#include "server/alliances.h"

#include <map>
#include <nlohmann/json.hpp>

#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using namespace msgtypes;

class AlliancesTest : public ServerTest {
 protected:
  /// A player who has unlocked alliances, and can pay for one.
  TestClient& Player(const std::string& name, int32_t rating = 100) {
    TestClient& client = NewRankedPlayer(rating);
    Edit(client, [&](Account& account) { account.set_name(name); });
    names_[client.PlayerId] = name;
    return client;
  }

  static std::unique_ptr<google::protobuf::Message> Body(MsgType type, const std::string& yaml) {
    std::unique_ptr<google::protobuf::Message> body(GetMessageKind(type)->Prototype->New());
    ReadYaml(ParseYaml(yaml, "test"), body.get());
    return body;
  }
  static Kinds Ask(TestClient& client, MsgType type, const std::string& yaml) {
    client.Ask(type, *Body(type, yaml));
    return std::exchange(client.Received, {});
  }

  static std::string Found(TestClient& founder, const std::string& settings = "open: true") {
    Ask(founder, AllianceCreate, "{name: Wolves, location: EU, badge: flame, " + settings + "}");
    return founder.Last<dtos::alliance::AllianceCreated>().info().id();
  }
  static void Join(TestClient& client, const std::string& id) {
    ASSERT_THAT(Ask(client, AllianceJoin, "ID: " + id), testing::Contains(AllianceJoined));
  }
  static Kinds Change(TestClient& client, MsgType type, const std::string& id, const TestClient& target,
                      const std::string& currentRole) {
    return Ask(client, type, fmt::format("{{ID: {}, player: {}, currentRole: {}}}", id, target.PlayerId, currentRole));
  }
  void Promote(TestClient& leader, const std::string& id, const TestClient& target, const std::string& currentRole) {
    ASSERT_THAT(Change(leader, AlliancePromoteMember, id, target, currentRole),
                testing::Contains(AllianceMemberRoleChanged));
  }

  /// What has reached the client without being asked for since the last call.
  Kinds TakePushes(TestClient& client) {
    Server.RunFor(100ms);
    return std::exchange(client.Received, {});
  }

  /// The members by name, with their roles from 0 to 3.
  std::string Members(const std::string& id) {
    std::string members;
    const AllianceInfo alliance = Alliances(Server.Game().Db(), Server.Now()).Get(id);
    for (const AllianceMember& member : alliance.members()) {
      members += fmt::format("{}{} ", names_[member.id()], static_cast<int>(member.role()));
    }
    return members;
  }
  /// All that the server stores, apart from the answers to requests.
  std::string Stored() {
    std::string stored;
    for (const char* table :
         {"accounts", "players", "alliances", "alliance_invitations", "alliance_feed", "alliance_notices"}) {
      for (const auto& row : Server.Game().Db().Query(fmt::format("SELECT * FROM {}", table))) {
        for (const std::string& column : row.Columns) stored += column + "|";
      }
    }
    return stored;
  }

  std::map<std::string, std::string> names_;  // by the players' ids
};

TEST_F(AlliancesTest, GrowLiveAndEndBeforeTheirMembersEyes) {
  TestClient& ann = Player("ann");
  TestClient& bob = Player("bob");
  TestClient& cid = Player("cid", 50);

  EXPECT_THAT(Ask(ann, AllianceCreate, "{name: Wolves, description: Hi, location: EU, badge: flame, minElo: 100}"),
              ElementsAre(WalletBalance, AllianceCreated, AllianceCommsMsgs));
  EXPECT_EQ(ann.Last<dtos::inventory::WalletBalance>().soft_currency(), 40);
  const std::string id = ann.Last<dtos::alliance::AllianceCreated>().info().id();
  TakePushes(bob);

  EXPECT_THAT(Ask(ann, AllianceInvite, "playerID: '" + bob.PlayerId + "'"), ElementsAre(AllianceInvited));
  EXPECT_THAT(TakePushes(bob), ElementsAre(AllianceInformInvited));
  EXPECT_THAT(Ask(bob, AllianceJoin, "ID: " + id),
              ElementsAre(AllianceJoined, AllianceSentInvites, AllianceCommsMsgs, WalletBalance));
  EXPECT_EQ(bob.Last<dtos::inventory::WalletBalance>().soft_currency(), 105);
  EXPECT_THAT(TakePushes(ann), ElementsAre(AllianceCommsMsg, msgtypes::AllianceInfo, AllianceSentInvites));
  const auto info = ann.Last<AllianceInfo>();
  EXPECT_EQ(info.size(), 2);
  EXPECT_EQ(info.score(), 200);
  EXPECT_EQ(DecodePlayerName(info.members(1).name()), "bob");

  EXPECT_THAT(Ask(ann, AllianceChangeSettings, "{open: true, location: INT, badge: tower}"),
              ElementsAre(AllianceSettingsChanged));
  EXPECT_THAT(TakePushes(bob), ElementsAre(msgtypes::AllianceInfo));
  Join(cid, id);

  TakePushes(ann), TakePushes(bob);
  EXPECT_THAT(Ask(bob, AllianceSendChat, "{msg: Hello, sendID: x}"),
              ElementsAre(AllianceSendChatSuccess, AllianceCommsMsg));
  EXPECT_THAT(TakePushes(ann), ElementsAre(AllianceCommsMsg));
  EXPECT_EQ(ann.Last<dtos::alliancemessaging::CommsFeedMsg>().chatdata().msg(), "Hello");

  TakePushes(bob);
  EXPECT_THAT(Change(ann, AlliancePromoteMember, id, bob, "MEMBER"),
              ElementsAre(AllianceMemberRoleChanged, AllianceCommsMsg));
  EXPECT_THAT(TakePushes(bob), ElementsAre(AllianceInformRoleChanged, AllianceCommsMsg, msgtypes::AllianceInfo));
  EXPECT_EQ(Members(id), "ann3 bob1 cid0 ");
  TakePushes(ann), TakePushes(cid);
  EXPECT_THAT(Ask(bob, AllianceKickMember, "targetPlayerID: '" + cid.PlayerId + "'"),
              ElementsAre(AllianceMemberKicked, AllianceCommsMsg));
  EXPECT_THAT(TakePushes(cid), ElementsAre(AllianceInformKicked));
  EXPECT_THAT(TakePushes(ann), ElementsAre(AllianceInformKicked, AllianceCommsMsg, msgtypes::AllianceInfo));

  TakePushes(bob);
  EXPECT_THAT(Ask(ann, AllianceLeave, fmt::format("{{ID: {}, newLeaderID: '{}'}}", id, bob.PlayerId)),
              ElementsAre(AllianceMemberLeft));
  EXPECT_THAT(TakePushes(bob),
              ElementsAre(AllianceMemberLeft, AllianceCommsMsg, msgtypes::AllianceInfo, AllianceInformRoleChanged));
  EXPECT_EQ(Members(id), "bob3 ");
  Ask(bob, AllianceInvite, "playerID: '" + cid.PlayerId + "'");
  TakePushes(cid);
  EXPECT_THAT(Ask(bob, AllianceLeave, "ID: " + id), ElementsAre(AllianceMemberLeft));
  EXPECT_THAT(TakePushes(cid), ElementsAre(AllianceInformInviteCanceled));
  EXPECT_THAT(Ask(cid, msgtypes::AllianceInfo, "ID: " + id), ElementsAre(msgtypes::AllianceInfo));
  EXPECT_EQ(ProtoUtils::ToJson(cid.Last<AllianceInfo>()), "{\"ID\":\"" + id + "\",\"fullInfo\":true}");
  EXPECT_THAT(Server.Game().Db().Query("SELECT id FROM alliance_feed"), IsEmpty());
}

TEST_F(AlliancesTest, CheatsAndRacesChangeNothing) {
  TestClient& leader = Player("leader");
  const std::string id = Found(leader);
  TestClient& co = Player("co");
  TestClient& elder = Player("elder");
  Join(co, id);
  Join(elder, id);
  Promote(leader, id, co, "MEMBER");
  Promote(leader, id, co, "ELDER");
  Promote(leader, id, elder, "MEMBER");
  TestClient& other = Player("other");
  const std::string closed = Found(other, "open: false");
  const std::string proud = Found(Player("proud"), "open: true, minElo: 200");
  TestClient& outsider = Player("outsider");
  TestClient& poor = Player("poor");
  Edit(poor, [](Account& account) { account.mutable_wallet()->set_soft_currency(59); });

  const auto role = [](const std::string& alliance, const TestClient& target, const char* current) {
    return fmt::format("{{ID: {}, player: '{}', currentRole: {}}}", alliance, target.PlayerId, current);
  };
  const auto successor = [&](const TestClient& client) {
    return fmt::format("{{ID: {}, newLeaderID: '{}'}}", id, client.PlayerId);
  };
  const auto settings = [](const std::string& changed) {
    return "{name: Bears, location: EU, badge: tower, " + changed + "}";
  };
  const struct {
    const char* Text;
    TestClient& Sender;
    MsgType Request;
    std::string Yaml;
    MsgType Failure;
  } cases[] = {
      {"an equal role", co, AllianceKickMember, "targetPlayerID: '" + co.PlayerId + "'", AllianceMemberKickFailed},
      {"a higher role", elder, AllianceDemoteMember, role(id, co, "CO_LEADER"), AllianceMemberRoleChangeFailed},
      {"the leader", co, AllianceKickMember, "targetPlayerID: '" + leader.PlayerId + "'", AllianceMemberKickFailed},
      {"a role that has changed", leader, AlliancePromoteMember, role(id, elder, "MEMBER"),
       AllianceMemberRoleChangeFailed},
      {"one co-leader too many", leader, AlliancePromoteMember, role(id, elder, "ELDER"),
       AllianceMemberRoleChangeFailed},
      {"a second leader", leader, AlliancePromoteMember, role(id, co, "CO_LEADER"), AllianceMemberRoleChangeFailed},
      {"another alliance's member", other, AllianceDemoteMember, role(id, elder, "ELDER"),
       AllianceMemberRoleChangeFailed},
      {"another alliance's id", leader, AllianceLeave, "ID: " + closed, AllianceLeaveFailed},
      {"no successor", leader, AllianceLeave, "ID: " + id, AllianceLeaveFailed},
      {"a successor from outside", leader, AllianceLeave, successor(outsider), AllianceLeaveFailed},
      {"the leader as successor", leader, AllianceLeave, successor(leader), AllianceLeaveFailed},
      {"a successor when nobody else is left", other, AllianceLeave,
       fmt::format("{{ID: {}, newLeaderID: '{}'}}", closed, outsider.PlayerId), AllianceLeaveFailed},
      {"no leader", co, AllianceChangeSettings, "{location: EU, badge: tower}", AllianceSettingsChangeFailed},
      {"an unknown badge", leader, AllianceChangeSettings, "{location: EU, badge: x}", AllianceSettingsChangeFailed},
      {"a second alliance", co, AllianceJoin, "ID: " + closed, AllianceJoinFailed},
      {"uninvited", outsider, AllianceJoin, "ID: " + closed, AllianceJoinFailed},
      {"a rating that is too low", outsider, AllianceJoin, "ID: " + proud, AllianceJoinFailed},
      {"an alliance that isn't there", outsider, AllianceJoin, "ID: 99", AllianceJoinFailed},
      {"founding without money", poor, AllianceCreate, settings("open: true"), AllianceCreateFailed},
      {"founding twice", leader, AllianceCreate, settings("open: true"), AllianceCreateFailed},
      {"a negative rating", outsider, AllianceCreate, settings("minElo: -1"), AllianceCreateFailed},
      {"a banned word", outsider, AllianceCreate, settings("description: shit"), AllianceCreateFailed},
      {"inviting a member elsewhere", leader, AllianceInvite, "playerID: '" + other.PlayerId + "'",
       AllianceInviteFailed},
      {"inviting without an alliance", outsider, AllianceInvite, "playerID: '" + poor.PlayerId + "'",
       AllianceInviteFailed},
      {"taking back no invitation", leader, AllianceCancelInvite, "playerID: '" + poor.PlayerId + "'",
       AllianceCancelInviteFailed},
      {"rejecting no invitation", outsider, AllianceRejectInvite, "ID: " + id, AllianceInviteRejected},
      {"chatting without an alliance", outsider, AllianceSendChat, "msg: Hi", AllianceSendChatFailure},
      {"a long line", leader, AllianceSendChat, "msg: " + std::string(21, 'x'), AllianceSendChatFailure},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Text);
    const std::string before = Stored();
    EXPECT_THAT(Ask(each.Sender, each.Request, each.Yaml), ElementsAre(each.Failure));
    EXPECT_EQ(Stored(), before);
  }
  TestClient& beginner = NewPlayer();
  ExpectRefused(beginner, AllianceJoin, *Body(AllianceJoin, "ID: " + id), "hasn't unlocked");
  ExpectRefused(beginner, AllianceCreate, *Body(AllianceCreate, settings("open: true")), "hasn't unlocked");
  ExpectRefused(leader, AllianceInvite, *Body(AllianceInvite, "playerID: nobody"), "no such player");
}

TEST_F(AlliancesTest, OnlyOneGetsTheLastPlaceOrFoundsTwice) {
  TestClient& leader = Player("leader");
  const std::string id = Found(leader);
  for (const char* name : {"second", "third"}) Join(Player(name), id);
  TestClient* rivals[] = {&Player("eve"), &Player("fay")};
  for (TestClient* rival : rivals) rival->Send(AllianceJoin, *Body(AllianceJoin, "ID: " + id));
  for (TestClient* rival : rivals) rival->AwaitAck();
  EXPECT_EQ(rivals[0]->Has(AllianceJoined) + rivals[1]->Has(AllianceJoined), 1);
  EXPECT_EQ(rivals[0]->Has(AllianceJoinFailed) + rivals[1]->Has(AllianceJoinFailed), 1);

  TestClient& founder = Player("founder");
  Edit(founder, [](Account& account) { AddCurrency(account, {.Gold = 1000}); });
  const auto wish = Body(AllianceCreate, "{name: Bears, location: EU, badge: tower}");
  for (int i = 0; i < 2; ++i) founder.Send(AllianceCreate, *wish);
  founder.AwaitAck();
  EXPECT_EQ(AccountOf(founder).wallet().soft_currency(), 1040);
}

TEST_F(AlliancesTest, WhatPlayersPileUpIsLimited) {
  TestClient& leader = Player("leader");
  const std::string id = Found(leader);
  std::vector<std::string> accepted;
  for (int i = 0; i < 400; ++i) {
    const std::string line = fmt::format("line {}", i);
    if (Ask(leader, AllianceSendChat, "msg: " + line).front() == AllianceSendChatSuccess) accepted.push_back(line);
    Server.RunFor(1s);
  }
  EXPECT_NEAR(static_cast<double>(accepted.size()), 200, 5);
  Reconnect(leader);
  const auto feed = leader.Last<dtos::alliancemessaging::CommsFeedMsgs>();
  EXPECT_EQ(feed.msgs_size(), 100);
  EXPECT_EQ(feed.msgs(99).chatdata().msg(), accepted.back());

  TestClient& first = NewPlayer();
  Ask(leader, AllianceInvite, "playerID: '" + first.PlayerId + "'");
  TakePushes(first);
  for (int i = 0; i < 50; ++i) {
    EXPECT_EQ(Ask(leader, AllianceInvite, "playerID: '" + NewPlayer().PlayerId + "'").front(), AllianceInvited);
    Server.RunFor(2s);
  }
  EXPECT_THAT(TakePushes(first), ElementsAre(AllianceInformInviteCanceled));
  EXPECT_EQ(leader.Last<dtos::alliance::AllianceInvitations>().invites_size(), 50);

  TestClient& restless = Player("restless");
  int joined = 0;
  for (int i = 0; i < 10; ++i) {
    joined += Ask(restless, AllianceJoin, "ID: " + id).front() == AllianceJoined;
    Ask(restless, AllianceLeave, "ID: " + id);
  }
  EXPECT_EQ(joined, 5);
  EXPECT_EQ(AccountOf(restless).wallet().soft_currency(), 105);  // one gift
}

TEST_F(AlliancesTest, WhoeverWasAwayIsToldAtTheNextLogin) {
  TestClient& leader = Player("leader");
  const std::string id = Found(leader);
  TestClient& away = Player("away");
  Join(away, id);
  const auto leaveAlone = [&] {
    away.Disconnect();
    Server.RunFor(1s);
  };
  const auto isToldBeforeItsState = [&](MsgType notice) {
    const Kinds pushes = Reconnect(away);
    return std::ranges::find(pushes, notice) < std::ranges::find(pushes, msgtypes::AllianceInfo);
  };
  leaveAlone();
  Promote(leader, id, away, "MEMBER");
  EXPECT_TRUE(isToldBeforeItsState(AllianceInformRoleChanged));
  EXPECT_EQ(away.Last<AllianceInfo>().members(1).role(), dtos::alliance::ELDER);
  EXPECT_FALSE(isToldBeforeItsState(AllianceInformRoleChanged));
  leaveAlone();
  Change(leader, AllianceDemoteMember, id, away, "ELDER");
  Ask(leader, AllianceKickMember, "targetPlayerID: '" + away.PlayerId + "'");
  EXPECT_TRUE(isToldBeforeItsState(AllianceInformKicked));
  EXPECT_EQ(away.Last<AllianceInfo>().id(), "");
  EXPECT_EQ(away.Last<dtos::alliancemessaging::CommsFeedMsgs>().msgs_size(), 0);
}

TEST_F(AlliancesTest, ARepeatedRequestAlsoGetsWhatOthersHaveChangedSince) {
  TestClient& leader = Player("leader");
  const std::string id = Found(leader);
  TestClient& guest = Player("guest");
  Join(guest, id);
  Ask(leader, AllianceKickMember, "targetPlayerID: '" + guest.PlayerId + "'");
  Reconnect(guest);
  const Kinds answers = guest.AskAgain();
  EXPECT_EQ(answers.front(), AllianceJoined);
  EXPECT_EQ(answers.back(), AllianceCommsMsgs);
  EXPECT_EQ(guest.Last<AllianceInfo>().id(), "");
  EXPECT_EQ(Members(id), "leader3 ");
}

TEST_F(AlliancesTest, SearchesFindNamesInAnyCaseAndWhatIsOpenToThePlayer) {
  TestClient& zoe = Player("ZOË", 300);
  const std::string open = Found(zoe, "open: true, minElo: 200");
  TestClient& seeker = Player("Zoe");
  const auto findPlayers = [&](const std::string& text) {
    Ask(seeker, SearchPlayers, "query: '" + text + "'");
    const auto result = seeker.Last<dtos::search::SearchPlayersResult>();
    std::string found;
    for (const auto& player : result.players()) found += player.name() + " ";
    return found;
  };
  Player("zoëlla");
  EXPECT_EQ(findPlayers(" zOë"), "zoëlla ");  // whoever is in an alliance can't be invited
  EXPECT_EQ(findPlayers("%"), "");
  for (int i = 0; i < 21; ++i) NewPlayer();
  Ask(seeker, SearchPlayers, "{}");
  EXPECT_EQ(seeker.Last<dtos::search::SearchPlayersResult>().players_size(), 20);

  const auto findAlliances = [&](TestClient& client, const std::string& search) {
    const Kinds answers = Ask(client, AllianceSearch, search);
    EXPECT_EQ(answers.back(), AllianceSearched);
    EXPECT_EQ(std::ranges::count(answers, msgtypes::AllianceInfo), std::ssize(answers) - 1);
    return std::ssize(answers) - 1;
  };
  for (const char* search :
       {"query: wOLV", "minScore: 200", "{location: EU, minSize: 1, open: true}", "maxSize: 2147483647"}) {
    EXPECT_EQ(findAlliances(seeker, search), 1) << search;
  }
  for (const char* search : {"query: olves", "minScore: 201", "location: INT", "minSize: 2", "{}"}) {
    EXPECT_EQ(findAlliances(seeker, search), 0) << search;
  }
  EXPECT_EQ(findAlliances(Player("strong", 200), "{}"), 1);

  // A whole name is found however many others begin with it, and are more active.
  Alliances alliances(Server.Game().Db(), Server.Now() + 1h);
  for (int i = 0; i < 30; ++i) {
    dtos::alliance::AllianceCreate wish;
    wish.set_name(fmt::format("Wolves {}", i));
    alliances.Create(wish);
  }
  EXPECT_EQ(findAlliances(seeker, "query: wolves"), 20);
  EXPECT_EQ(seeker.Last<dtos::alliancesearch::SearchResult>().alliances(0).id(), open);
}

TEST_F(AlliancesTest, KeepChoicesThatTheGameNoLongerOffers) {
  TestClient& leader = Player("leader");
  Found(leader);
  Server.Game().Db().ExecuteScript("UPDATE alliances SET location = 'MOON', badge = 'comet', min_rating = 999");
  EXPECT_THAT(Ask(leader, AllianceChangeSettings, "{description: Hi, location: MOON, badge: comet, minElo: 999}"),
              ElementsAre(AllianceSettingsChanged));
  EXPECT_THAT(Ask(leader, AllianceChangeSettings, "{location: EU, badge: comet, minElo: 998}"),
              ElementsAre(AllianceSettingsChangeFailed));
}

TEST_F(AlliancesTest, OpenToAccountsOfEarlierBuilds) {
  TestClient& old = Player("Methuselah");
  old.Disconnect();
  Server.Game().EditAccount(old.PlayerId, [](Account& account) { account.clear_tags(); });
  Server.Stop();
  Server.Disk().ExecuteScript(
      "DROP TABLE players; DROP TABLE alliances; DROP TABLE alliance_invitations; DROP TABLE alliance_feed;"
      "DROP TABLE alliance_notices");
  Server.Restart();
  TestClient& leader = Player("leader");
  Ask(leader, SearchPlayers, "query: meth");
  EXPECT_EQ(leader.Last<dtos::search::SearchPlayersResult>().players(0).elo(), 100);
  Reconnect(old);
  EXPECT_THAT(old.Last<dtos::account::LoggedIn>().tags(), ElementsAre("Allow-Alliances"));
  Join(old, Found(leader));
}

TEST_F(AlliancesTest, ProfilesShowWhatThePlayerHasReached) {
  TestClient& client = Player("ann");
  const std::string id = Found(client);
  Give(client, "spark", 3);
  WinSiege(client, "third");
  const std::string url = "http://" + client.Last<dtos::account::LoggedIn>().profileurl() + "/";
  const auto profile = nlohmann::json::parse(Server.Get(url + client.PlayerId + ".json").value());
  EXPECT_EQ(profile, nlohmann::json::parse(R"({"name": "ann", "alliance": ")" + id + R"(", "units_found": 0,
                                               "highest_campaign_unlocked": 2, "campaign_unique_sieges_played": 3})"));
  for (const char* path : {"nobody.json", ".json", ""}) EXPECT_EQ(Server.Get(url + path), std::nullopt) << path;
}

}  // namespace
}  // namespace game::server
