#include "client/player/alliances/alliance_service.h"

#include <set>

#include "base/files.h"
#include "engine/localization/translations.h"
#include "master_data/yaml_reader.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using dtos::alliancemessaging::CommsFeedMsg;
using dtos::alliancemessaging::CommsFeedMsgs;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class AllianceServiceTest : public OfflinePlayerTest {
 protected:
  void SetUp() override {
    LoadGameData();
    Data().SetPlayerID("me");
    Data().SetProfileURL("host/42");
    Data().SetTags({"Allow-Alliances"});
  }

  static AllianceService& Alliances() { return Services::Get<AllianceService>(); }
  static void PushInfo(const std::string& yaml) { Push<AllianceInfo>(msgtypes::AllianceInfo, yaml); }
  /// The player becomes an elder of the alliance "a".
  void JoinAlliance() {
    PushInfo(
        "{ID: a, name: Wolves, size: 3, fullInfo: true, members: [{ID: boss, name: Qm9zcw==, role: LEADER}, "
        "{ID: me, name: bWU=, role: ELDER}, {ID: ann, name: QW5u}]}");
    TakeSent();
  }
  static void PushEntry(const std::string& yaml) { Push<CommsFeedMsg>(msgtypes::AllianceCommsMsg, yaml); }
  static std::string Feed() {
    std::string feed;
    for (const auto& entry : Alliances().CommsFeedMessages()) feed += entry->chatdata().msg() + " ";
    return feed;
  }
  static std::string GetSendId(const std::vector<std::string>& sent) {
    return sent.back().substr(sent.back().size() - 36);
  }
};

TEST_F(AllianceServiceTest, SendsWhatTheServerExpects) {
  OpenConnection();
  JoinAlliance();
  const Shared<AllianceMember> ann = Alliances().FindOwnMember("ann");
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[] { Alliances().CreateAlliance("Bears", "Hi", "EU", 200, true, "tower"); },
       "AllianceCreate name: Bears description: Hi location: EU open: true minElo: 200 badge: tower"},
      {[] { Alliances().ChangeSettings("Hi", "EU", 200, false, "tower"); },
       "AllianceChangeSettings description: Hi location: EU minElo: 200 badge: tower"},
      {[] { Alliances().JoinAlliance("b"); }, "AllianceJoin ID: b"},
      {[] { Alliances().LeaveAlliance(); }, "AllianceLeave ID: a"},
      {[] { Alliances().LeaveAlliance("ann"); }, "AllianceLeave ID: a newLeaderID: ann"},
      {[&] { Alliances().KickMember(*ann); }, "AllianceKickMember targetPlayerID: ann"},
      {[&] { Alliances().PromoteMember(*ann); }, "AlliancePromoteMember ID: a player: ann"},
      {[] { Alliances().DemoteMember(*Alliances().PlayerMember()); },
       "AllianceDemoteMember ID: a player: me currentRole: ELDER"},
      {[] { Alliances().Invite("eve"); }, "AllianceInvite playerID: eve"},
      {[] { Alliances().CancelInvitation("eve"); }, "AllianceCancelInvite playerID: eve"},
      {[] { Alliances().RejectInvitation("b"); }, "AllianceRejectInvite ID: b"},
      {[] { Alliances().SearchAlliances("wo", "EU", 200, 5); },
       "AllianceSearch query: wo location: EU minScore: 200 minSize: 5 maxSize: 2147483647"},
      {[] { Alliances().SearchAlliances("", "any", 0, 0); }, "AllianceSearch maxSize: 2147483647"},
      {[] { Alliances().RequestRecommendedAlliance(); }, "AllianceSearch "},
      {[] { Alliances().SearchPlayers("eve"); }, "SearchPlayers query: eve"},
  };
  for (const auto& [act, sent] : cases) {
    act();
    EXPECT_THAT(TakeSent(), ElementsAre(sent));
    Acknowledge();
  }
}

TEST_F(AllianceServiceTest, AsksForARecordOnlyOnceAndWhenItsOwnIsOld) {
  OpenConnection();
  JoinAlliance();
  EXPECT_TRUE(Alliances().HasFullPlayerAllianceInfo());
  app_.Frames(1, 14);
  Alliances().RefreshPlayerAllianceInfo();
  Alliances().RefreshAllianceInfo("", 0);
  EXPECT_THAT(TakeSent(), IsEmpty());
  app_.Frames(1, 2);
  for (int i = 0; i < 2; ++i) Alliances().RefreshPlayerAllianceInfo();
  EXPECT_THAT(TakeSent(), ElementsAre("AllianceInfo ID: a"));
  Acknowledge();  // without an answer
  Alliances().SearchPlayers("x");
  Alliances().RefreshPlayerAllianceInfo();
  EXPECT_TRUE(Alliances().IsSearchingForPlayers());
  EXPECT_THAT(TakeSent(), ElementsAre("SearchPlayers query: x", "AllianceInfo ID: a"));
  Acknowledge();
  EXPECT_FALSE(Alliances().IsSearchingForPlayers());
}

TEST_F(AllianceServiceTest, FollowsWhoIsInWhichAlliance) {
  // These come before the service exists.
  JoinAlliance();
  Push<dtos::alliance::AllianceInvitations>(msgtypes::AlliancePlayerInvites,
                                            "invites: [{AllianceID: b, AllianceName: Bären, CreatedUTCEpoch: 5}]");
  EXPECT_EQ(Alliances().PlayerMember()->role(), dtos::alliance::ELDER);
  EXPECT_EQ(Alliances().GetPlayerName("boss") + Alliances().GetPlayerName("ann"), "BOSSANN");
  EXPECT_EQ(Alliances().GetAllianceName("b"), "BÄREN");
  EXPECT_TRUE(Alliances().IsAllowedActionOnMember("ann", AllianceAction::Kick).IsAllowed());

  std::string heard;
  Alliances().AllianceInfoUpdatedEvent.Subscribe(&app_, [&](const Shared<AllianceInfo>& info) {
    heard += fmt::format("{}{} ", info->id(), info->members_size());
  });
  Alliances().AllianceLeftEvent.Subscribe(&app_, [&](bool, const std::string& id) { heard += "left " + id; });
  const Shared<AllianceInfo> before = Alliances().GetPlayerAllianceInfo();
  Push<dtos::alliance::AllianceMemberRoleChanged>(msgtypes::AllianceMemberRoleChanged, "{player: ann, newRole: ELDER}");
  EXPECT_EQ(heard, "a3 ");
  EXPECT_EQ(Alliances().FindOwnMember("ann")->role(), dtos::alliance::ELDER);
  EXPECT_EQ(before->members(2).role(), dtos::alliance::MEMBER);

  PushInfo("{ID: c, name: Owls, size: 4, fullInfo: true}");
  PushInfo("{ID: a, name: Wolves!}");  // a summary
  EXPECT_EQ(Alliances().GetPlayerAllianceInfo()->size(), 3);
  EXPECT_EQ(Alliances().GetJoinAllianceStatus(*Alliances().GetAllianceInfo("c")), JoinAllianceStatus::AllianceFull);
  Push<dtos::alliance::AllianceJoined>(msgtypes::AllianceJoined, "ID: c");
  PushInfo("{ID: c, size: 4, fullInfo: true, members: [{ID: me}, {ID: x}, {ID: y}, {ID: z}]}");
  Push<dtos::alliance::AllianceMemberLeft>(msgtypes::AllianceMemberLeft, "{ID: c, player: x}");
  EXPECT_EQ(Alliances().GetJoinAllianceStatus(*Alliances().GetAllianceInfo("c")), JoinAllianceStatus::CanJoin);
  Push<dtos::alliance::AllianceMemberLeft>(msgtypes::AllianceMemberLeft, "{ID: c, player: me}");
  EXPECT_EQ(heard, "a3 c0 a0 c4 c3 c2 left c");
  EXPECT_FALSE(Alliances().HasPlayerAlliance());
  EXPECT_EQ(Alliances().PlayerMember(), nullptr);

  Push<dtos::alliance::AllianceJoined>(msgtypes::AllianceJoined, "ID: b");
  EXPECT_THAT(Alliances().PlayerInvitations(), IsEmpty());
  // Answers that say no more than they have to.
  Push<dtos::alliance::AllianceSettingsChanged>(msgtypes::AllianceSettingsChanged, "info: {ID: b, size: 1}");
  EXPECT_TRUE(Alliances().GetPlayerAllianceInfo()->fullinfo());
  Push<dtos::alliance::AllianceInvited>(msgtypes::AllianceInvited, "playerID: eve");
  EXPECT_TRUE(Alliances().HasPlayerBeenInvited("eve"));
  PushInfo("{}");  // the server knows of none
  EXPECT_FALSE(Alliances().HasPlayerAlliance());
}

TEST_F(AllianceServiceTest, ChatLinesShowAtOnceAndOnceAndGoIfTheyAreRefused) {
  OpenConnection();
  JoinAlliance();
  std::string shown;  // on an open screen
  Alliances().AllianceCommsFeedMsgEvent.Subscribe(&app_, [&](const auto&, const auto&) { shown = Feed(); });
  Alliances().AllianceCommsFeedMsgsEvent.Subscribe(&app_, [&](const auto&) { shown = Feed(); });
  const int64_t future = ToEpochSeconds(Time().UtcNow()) + 1000;  // the device's clock is slow
  const std::string theirs = fmt::format("{{ID: 1, playerID: ann, UTCEpoch: {}, chatData: {{msg: old}}}}", future);
  for (int i = 0; i < 2; ++i) PushEntry(theirs);
  EXPECT_EQ(shown, "old ");
  for (int i = 0; i < 2; ++i) Alliances().SendChatMessage("hi");
  PushEntry(fmt::format("{{ID: 3, playerID: ann, UTCEpoch: {}, chatData: {{msg: new}}}}", future + 1));
  EXPECT_EQ(shown, "old new hi hi ");
  const std::vector<std::string> sent = TakeSent();
  EXPECT_EQ(sent[0].substr(0, 33), "AllianceSendChat msg: hi sendID: ");
  Push<dtos::alliancemessaging::ChatFailure>(msgtypes::AllianceSendChatFailure, "sendID: '" + GetSendId(sent) + "'");
  EXPECT_EQ(shown, "old new hi ");

  // The other one was accepted, but the link broke before the answer.
  PushInfo("{ID: a, fullInfo: true}");
  Push<CommsFeedMsgs>(msgtypes::AllianceCommsMsgs,
                      "msgs: [" + theirs + ", {ID: 2, playerID: me, chatData: {msg: hi}}]");
  EXPECT_EQ(shown, "old hi ");
  Alliances().SendChatMessage("open");
  EXPECT_EQ(shown, "hi old open ");  // the next entry sorts a feed that came in another order
  Push<CommsFeedMsgs>(msgtypes::AllianceCommsMsgs, "msgs: [" + theirs + "]");
  EXPECT_EQ(shown, "old open ");

  Push<dtos::alliance::AllianceInformKicked>(msgtypes::AllianceInformKicked, "targetPlayerID: me");
  EXPECT_EQ(shown, "");
  PushEntry(theirs);
  EXPECT_THAT(Alliances().CommsFeedMessages(), IsEmpty());
}

TEST_F(AllianceServiceTest, MarksWhatHasArrivedAsReadWhateverTheClock) {
  Push<dtos::account::ClientData>(msgtypes::ClientData,
                                  "data: {AllianceTimestampChat: '10', AllianceTimestampInvitations: x}");
  OpenConnection();
  JoinAlliance();
  Push<CommsFeedMsgs>(msgtypes::AllianceCommsMsgs,
                      "msgs: [{ID: 1, UTCEpoch: 10}, {ID: 2, UTCEpoch: 20}, {ID: 3, playerID: me, UTCEpoch: 20}]");
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 0);  // the player hasn't unlocked them
  PushCampaigns("[{id: 1}]");
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 1);
  TakeSent();
  Alliances().SendChatMessage("hi");  // at a time that the server hasn't reached
  Alliances().SetTimestamp(AllianceTimestamp::Chat);
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 0);
  const int64_t future = ToEpochSeconds(Time().UtcNow()) + 1000;
  PushEntry("{ID: 4, UTCEpoch: 30}");
  PushEntry(fmt::format("{{UTCEpoch: {}}}", future));  // not every server numbers them
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 2);
  for (int i = 0; i < 2; ++i) Alliances().SetTimestamp(AllianceTimestamp::Chat);
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 0);
  EXPECT_THAT(TakeSent(),
              ElementsAre(testing::StartsWith("AllianceSendChat"), "ClientDataSet key: AllianceTimestampChat value: 20",
                          fmt::format("ClientDataSet key: AllianceTimestampChat value: {}", future)));

  PushInfo("{}");
  Push<dtos::alliance::AllianceInformInvited>(msgtypes::AllianceInformInvited,
                                              "invitation: {AllianceID: b, CreatedUTCEpoch: 3}");
  EXPECT_EQ(Alliances().MainMenuNotificationCount(), 1);
}

TEST_F(AllianceServiceTest, ANoticeWaitsForTheNameOfItsPlayerButNotForEver) {
  app_.Host.Files["ann.json"] = R"({"name": "Ann", "alliance": "b", "units_found": 4, "nested": [1]})";
  app_.Host.Files["eve.json"] = "[]";
  const auto kick = [](const std::string& player) {
    Push<dtos::alliance::AllianceInformKicked>(msgtypes::AllianceInformKicked, "targetPlayerID: " + player);
  };
  for (const char* player : {"''", "ann", "eve", "eve"}) kick(player);
  EXPECT_FALSE(Alliances().CanShowNewNotification());
  Alliances().NotificationsAllowed = true;
  for (const char* player : {"ANN", "eve"}) {
    EXPECT_FALSE(Alliances().CanShowNewNotification()) << player;
    app_.Frames(5);
    EXPECT_TRUE(Alliances().CanShowNewNotification()) << player;
    const auto notice = Alliances().DequeueNotificationMessage();
    const std::string& id = std::get<dtos::alliance::AllianceInformKicked>(*notice).targetplayerid();
    EXPECT_EQ(Alliances().GetPlayerName(id), player);
  }
  EXPECT_EQ(Alliances().DequeueNotificationMessage(), std::nullopt);
  EXPECT_EQ(app_.Host.Asked.back(), "eve.json");
  EXPECT_EQ(Alliances().GetPublicPlayerProfile("ann")->AllianceID, "b");
  EXPECT_EQ(Alliances().GetPublicPlayerProfile("ann")->Statistics->Units, 3 + 4);
  EXPECT_EQ(Alliances().GetPublicPlayerProfile("eve")->Name, "Unknown");
}

TEST_F(AllianceServiceTest, LooksForTheNameOfAFormerMemberOnceAMinute) {
  Alliances();  // so that nothing waits for it
  JoinAlliance();
  PushEntry("{ID: 1, playerID: eve, type: LEAVE_ALLIANCE}");
  app_.Host.Files["eve.json"] = R"({"name": "Eve"})";
  app_.Host.Broken = "eve.json";
  const std::pair<int, int> cases[] = {{0, 1}, {40, 1}, {40, 2}};  // seconds, and how often it was asked for by then
  for (const auto& [seconds, count] : cases) {
    app_.Frames(1, seconds);
    JoinAlliance();
    app_.Frames(5);
    EXPECT_EQ(std::ranges::count(app_.Host.Asked, "eve.json"), count) << seconds;
  }
  app_.Host.Broken = "";
  app_.Frames(1, 60);
  JoinAlliance();
  app_.Frames(5);
  EXPECT_EQ(Alliances().GetPlayerName("eve"), "EVE");
}

/// The build can't check these, because code puts them together.
TEST(AllianceTerms, AreAllTranslated) {
  Translations translations;
  const std::string file = "alliance_terms.csv";
  translations.ImportCsv(ReadFile(SourceFolder() / "content/translations" / file), file);
  core::AllianceConfig config;
  ReadYaml(SourceFolder() / "content/alliance.yaml", &config);

  std::set<std::string> terms = {AllianceService::GetLocationLocalizationTerm("any"),
                                 AllianceService::GetAllianceTypeLocalizationTerm(true),
                                 AllianceService::GetAllianceTypeLocalizationTerm(false)};
  for (const std::string& location : config.locations()) {
    terms.insert(AllianceService::GetLocationLocalizationTerm(location));
  }
  for (const auto type : {dtos::alliancemessaging::JOIN_ALLIANCE, dtos::alliancemessaging::LEAVE_ALLIANCE,
                          dtos::alliancemessaging::KICK_MEMBER, dtos::alliancemessaging::ROLE_CHANGE}) {
    terms.insert(AllianceService::GetCommsFeedMsgTypeLocalization(type));
  }
  AllianceInfo alliance;  // with a member of each role
  for (int role = 0; role < 4; ++role) {
    AllianceMember* member = alliance.add_members();
    member->set_id(std::to_string(role));
    member->set_role(static_cast<AllianceMemberRole>(role));
    terms.insert(AllianceService::GetRoleLocalizationTerm(member->role()));
  }
  config.set_maxcoleaders(1);
  for (const AllianceMember& target : alliance.members()) {
    for (const auto action : {AllianceAction::Kick, AllianceAction::Demote, AllianceAction::Promote}) {
      const AllianceActionCheck check = CheckAllianceAction(alliance, "3", target.id(), action, false, config);
      if (!check.Tooltip.empty()) terms.emplace(check.Tooltip);
    }
  }
  EXPECT_EQ(terms.size(), 19u);
  for (const std::string& term : terms) EXPECT_TRUE(translations.HasTerm(term)) << term;
}

}  // namespace
}  // namespace game
