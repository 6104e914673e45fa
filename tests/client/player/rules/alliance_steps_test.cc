#include "client/player/alliances/alliance_steps.h"

#include "base/files.h"
#include "client/player/alliances/alliance_service.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/localization/translations.h"
#include "server/alliances.h"
#include "tests/client/online_client.h"
#include "tests/project_folders.h"
#include "tests/server/test_client.h"

namespace game {
namespace {

constexpr char ALLIANCE_FLOW[] = R"(
test:
  Start:
    on:
      Main-Start: Screen
      Join: Actions/Join
      Leave: Actions/Leave
      Kick: Actions/Kick
      Promote: Actions/Promote
      Demote: Actions/Demote
      Invite: Actions/Invite
      CancelInvitation: Actions/CancelInvitation
      RejectInvitation: Actions/RejectInvitation
      LeaderAssigned: Actions/LeaderAssigned
      Route: Route
  Screen:
    do: [AllowAllianceNotificationsFlowBehavior, AllianceNotificationsFlowBehavior]
    on: {AllianceNotification: Message}
  Actions:
    additive: true
    do: [AllianceActionsFlowBehaviour]
    on: {Confirm: Question, Spinner: Busy, SpinnerClose: Busy/Close, Failed: Message}
  Question: {push: confirmation, on: {P_Confirmed: Actions/Confirmed}}
  Busy: {push: spinner}
  Message: {push: message}
  Route:
    do: [AllianceRoutingFlowBehaviour]
    on: {Spinner: Busy, SpinnerClose: Busy/Close, HasAlliance: Home, NoAlliance: Search}
  Home: {}
  Search: {}
)";

/// A client on a server with two alliances, whose leaders aren't online.
class AllianceStepsTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(client_.LogIn());
    game_.Server.Game().EditAccount(PlayerId(),
                                    [](server::Account& account) { account.add_progress()->set_siegeswon(1000); });
    for (const char* name : {"Wolves", "Bears"}) {
      dtos::alliance::AllianceCreate wish;
      wish.set_name(name);
      wish.set_open(true);
      const std::string id = OnServer().Create(wish);
      OnServer().AddMember(id, leaders_.emplace_back(AddAccount()), dtos::alliance::LEADER);
      alliances_.push_back(id);
    }
    layer_ = &client_.Use().StartFlow(ALLIANCE_FLOW);
    layer_->GetEventChannel()->EventFired.Subscribe(
        &client_, [this](const std::string& name, const EventData&) { events_.push_back(name); });
  }

  server::Alliances OnServer() { return {game_.Server.Disk(), game_.Server.Now()}; }
  std::string PlayerId() { return client_.Get<AllianceService>().LocalPlayerId(); }
  std::string AddAccount() {
    server::TestClient client([this](const auto& isDone) { return game_.RunUntil(isDone); });
    client.Connect(game_.Server.Connect());
    client.LogIn("Ashkeeper");
    return client.PlayerId;
  }

  void Send(const std::string& event, std::initializer_list<DataChannelEntry> entries = {}) {
    client_.Use();
    events_.clear();
    layer_->GetEventChannel()->SendEvent(event, entries);
  }
  bool Hears(const std::string& event) const { return std::ranges::count(events_, event) > 0; }
  void Confirm(const std::string& outcome) {
    player_.WaitUntilUsable("Confirm");
    player_.Tap("Confirm");
    player_.WaitUntil(outcome.c_str(), [&] { return Hears(outcome); });
    player_.WaitUntilGone("Spinner");
  }

  OnlineGame game_;
  OnlineClient& client_ = game_.AddClient({.Drawing = Draws::Never});
  ScriptedPlayer player_{*client_.Use(), [this](double seconds) { game_.Step(seconds); }};
  Ref<FlowLayer> layer_;
  std::vector<std::string> alliances_;
  std::vector<std::string> leaders_;
  std::vector<std::string> events_;
};

TEST_F(AllianceStepsTest, AskThePlayerAndThenTheServer) {
  Send("Join", {{ALLIANCE_ID_DATA_KEY, alliances_[0]}});
  Confirm("Joined");
  EXPECT_EQ(OnServer().GetOf(PlayerId()).id(), alliances_[0]);

  Send("Join", {{ALLIANCE_ID_DATA_KEY, alliances_[1]}});
  Confirm("Joined");
  EXPECT_EQ(OnServer().Get(alliances_[0]).size(), 1);
  EXPECT_EQ(OnServer().GetOf(PlayerId()).id(), alliances_[1]);

  // The leader is replaced by the player, who finds out with the next record.
  OnServer().RemoveMember(alliances_[1], leaders_[1]);
  OnServer().SetRole(PlayerId(), dtos::alliance::LEADER);
  const std::string friendId = AddAccount();
  OnServer().AddMember(alliances_[1], friendId, dtos::alliance::MEMBER);
  client_.Use();
  Services::Get<AllianceService>().RefreshAllianceInfo(alliances_[1], 0);
  game_.RunFor(1);

  Send("Promote", {{PLAYER_ID_DATA_KEY, friendId}});
  Confirm("MemberRoleChanged");
  EXPECT_EQ(FindMember(OnServer().Get(alliances_[1]), friendId)->role(), dtos::alliance::ELDER);
  Send("Invite", {{PLAYER_ID_DATA_KEY, leaders_[0]}});
  Confirm("Failed");
  EXPECT_EQ(client_.Use().TakeErrors().size(), 1u);  // the service logs the reason
  player_.WaitUntilUsable("Confirm");
  player_.Tap("Confirm");

  Send("Leave");
  EXPECT_TRUE(Hears("AssignLeader"));
  Send("LeaderAssigned", {{NEW_LEADER_ID_DATA_KEY, friendId}});
  Confirm("Left");
  EXPECT_EQ(FindMember(OnServer().Get(alliances_[1]), friendId)->role(), dtos::alliance::LEADER);
}

TEST_F(AllianceStepsTest, LeadToTheAllianceOrToTheSearch) {
  Send("Route");
  player_.WaitFor("Spinner");
  player_.WaitUntil("it has found the way", [&] { return layer_->History().back() == "Search"; });
  EXPECT_TRUE(client_.Get<AllianceService>().HasRecommendedAlliance());
  client_.Get<AllianceService>().JoinAlliance(alliances_[0]);
  game_.RunFor(1);
  Send("Route");
  EXPECT_EQ(layer_->History().back(), "Home");
}

TEST_F(AllianceStepsTest, ShowNoticesOneAtATime) {
  const auto push = [&](const std::string& playerId, AllianceMemberRole role) {
    dtos::alliance::AllianceInformRoleChanged notice;
    notice.set_targetplayerid(playerId);
    notice.set_newrole(role);
    client_.Use();
    ServerConnection().Publish(msgtypes::AllianceInformRoleChanged, notice);
  };
  push(PlayerId(), dtos::alliance::ELDER);
  push(leaders_[0], dtos::alliance::CO_LEADER);
  player_.WaitFor(OnScreen::Text("Your new rank: Elder"));
  EXPECT_TRUE(client_.Get<AllianceService>().DequeueNotificationMessage());
}

/// The build can't check these, because code puts them together.
TEST(AllianceSteps, HaveAllTheirTexts) {
  Translations translations;
  const std::string file = "alliance_terms.csv";
  translations.ImportCsv(ReadFile(SourceFolder() / "content/translations" / file), file);
  for (const char* question : {"join", "leave", "lastleave", "leavejoin", "leaderleave", "leaderleavejoin", "kick",
                               "invite", "cancelinvite", "rejectinvite", "promote", "demote"}) {
    for (const char* part : {"title", "message"}) {
      EXPECT_TRUE(translations.HasTerm(fmt::format("popup_alliance_{}_{}", question, part))) << question;
    }
  }
  for (const char* action : {"join", "leave", "kick", "invite", "cancel_invitation", "role_change"}) {
    EXPECT_TRUE(translations.HasTerm(fmt::format("Alliance/alliance_{}_failed_description", action))) << action;
  }
}

}  // namespace
}  // namespace game
