/*
 * Drives LeagueService without a server: the tests push the messages that a server would send,
 * look at the requests that went out, and let time pass with app_.Frames. Each subscribed event
 * adds a word to heard_, so one string shows which events came and in which order. Requests stay
 * open across several messages, and much of what is checked is which message may finish them.
 * StartClaim brings a league to the point where its claim is sent but not confirmed, and the claim
 * tests go on from there.
 */
#include "schemas/match_validation.pb.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class LeagueServiceTest : public OfflinePlayerTest {
 protected:
  void SetUp() override {
    Leagues().PlayerRatingUpdated.Subscribe(&app_, [this] { heard_ += "rating "; });
    Leagues().CurrentArenaChanged.Subscribe(&app_, [this] { heard_ += "arena "; });
    Leagues().CurrentLeagueChanged.Subscribe(&app_, [this] { heard_ += "league "; });
    Leagues().CurrentLeagueUpdated.Subscribe(&app_, [this] { heard_ += "table "; });
  }

  static LeagueService& Leagues() { return Services::Get<LeagueService>(); }
  static void PushStanding(const std::string& yaml) { Push<dtos::league::Player>(msgtypes::LeaguePlayerData, yaml); }
  // The league ends 100 seconds after this table arrives.
  static void PushTable(const std::string& id) {
    Push<dtos::league::Leagues>(msgtypes::Leagues, "list: {secondsUntilEnd: 100, id: " + id + "}");
  }
  // The key types are put into a YAML list, so an empty string means a reward without keys. SC
  // arrives as Gold and HC as Gems.
  static void PushConfirmation(const std::string& keyTypes) {
    Push<dtos::league::LeagueRewardClaimValidated>(msgtypes::LeagueRewardClaimValidated,
                                                   "{SC: 9, HC: 2, rewardKeyTypeIDs: [" + keyTypes + "]}");
  }
  static void PushKey(const std::string& id) {
    Push<dtos::inventory::GachaReward>(msgtypes::GachaReward, "keyId: " + id);
  }
  /// Lets the league "old" end, and claims its reward.
  LeagueService::Request<LeagueResult> StartClaim() {
    LoadGameData();
    OpenConnection();
    PushStanding("league: old");
    PushTable("old");
    Acknowledge();
    // After 99 seconds the league still runs; one more makes 100 and ends it.
    app_.Frames(1, 99);
    EXPECT_FALSE(Leagues().HasClaimableLeagues());
    app_.Frames(1, 1);
    PushKey("silver");  // left over from something else
    TakeSent();
    // The claim starts by fetching the table again, and is sent only once that has arrived. Asking
    // again meanwhile returns the same request.
    const auto claim = Leagues().ClaimRewardsForEndedLeague();
    EXPECT_THAT(TakeSent(), ElementsAre("LeagueQuery leagueID: old"));
    PushTable("old");
    Acknowledge();
    EXPECT_THAT(TakeSent(), ElementsAre("LeagueClaimReward leagueID: old"));
    EXPECT_EQ(Leagues().ClaimRewardsForEndedLeague(), claim);
    return claim;
  }
  // Empties the record, so that the next check sees only later events.
  std::string TakeHeard() { return std::exchange(heard_, ""); }

  std::string heard_;
};

TEST_F(LeagueServiceTest, FollowsRatingAndArena) {
  PushStanding("{elo: 600, arena: 2}");
  EXPECT_FALSE(Leagues().IsInitialized());
  // The standing came before the game data. It is kept, and its events are raised now.
  LoadGameData();
  EXPECT_TRUE(Leagues().IsInitialized());
  EXPECT_EQ(TakeHeard(), "rating arena ");
  EXPECT_EQ(Leagues().CurrentArena()->id(), 2);

  // A lost match sends two messages but is heard once: 600 - 30 = 570.
  Push<dtos::league::PlayerEloChanged>(msgtypes::LeaguePlayerEloChanged, "{elo: 570, delta: -30, arena: 2}");
  Push<dtos::validation::GameValidated>(msgtypes::GameValidated);
  EXPECT_EQ(TakeHeard(), "rating ");
  EXPECT_EQ(Leagues().LastPlayerRatingDelta(), -30);

  // No rating message follows a draw, so the draw itself must set the last delta back to 0.
  Push<dtos::validation::GameValidated>(msgtypes::GameValidated, "isDraw: true");
  EXPECT_EQ(TakeHeard(), "rating ");
  EXPECT_EQ(Leagues().PlayerRating(), 570);
  EXPECT_EQ(Leagues().LastPlayerRatingDelta(), 0);

  // An unknown arena falls back to arena 1.
  PushStanding("arena: 99");
  EXPECT_EQ(Leagues().CurrentArena()->id(), 1);
  EXPECT_THAT(TakeSent(), IsEmpty());
}

TEST_F(LeagueServiceTest, RemembersWhichMatchWasRatedForAScreenThatComesLate) {
  Push<dtos::validation::GameValidated>(msgtypes::GameValidated, "id: 7");
  EXPECT_FALSE(Leagues().WasRated(7));
  // The rating message carries no match id, so it is put down to the match validated last. A draw
  // counts as rated at once.
  Push<dtos::league::PlayerEloChanged>(msgtypes::LeaguePlayerEloChanged, "delta: 30");
  EXPECT_TRUE(Leagues().WasRated(7));
  EXPECT_FALSE(Leagues().WasRated(8));
  Push<dtos::validation::GameValidated>(msgtypes::GameValidated, "{id: 8, isDraw: true}");
  EXPECT_TRUE(Leagues().WasRated(8));
}

TEST_F(LeagueServiceTest, RegistersOnceAndFetchesTheTableOnlyWhenItIsOld) {
  OpenConnection();
  const auto assign = Leagues().UpdateCurrentLeague();
  EXPECT_EQ(Leagues().RegisterToLeague(), assign);
  // A standing without a league does not end the request while it is unacknowledged.
  PushStanding("{}");
  PushStanding("league: a");
  EXPECT_THAT(TakeSent(), ElementsAre("LeagueAssign ", "LeagueQuery leagueID: a"));
  Acknowledge();
  // The table of another league must not finish the request.
  PushTable("other");
  app_.Frames(1);
  EXPECT_FALSE(assign->IsFinished());
  PushTable("a");
  Acknowledge();
  EXPECT_EQ(assign->GetAsset()->Message.id(), "a");
  EXPECT_EQ(Leagues().RegisterToLeague(), nullptr);

  // A table is reused at 29.9 seconds and fetched again at 30.1. The single query below shows that
  // the first call sent nothing.
  app_.Frames(1, 29.9);
  EXPECT_EQ(Leagues().UpdateCurrentLeague()->GetAsset(), assign->GetAsset());
  app_.Frames(1, 0.2);
  const auto update = Leagues().UpdateCurrentLeague();
  EXPECT_EQ(Leagues().UpdateCurrentLeague(), update);
  EXPECT_THAT(TakeSent(), ElementsAre("LeagueQuery leagueID: a"));
  PushTable("a");
  EXPECT_EQ(update->GetAsset(), Leagues().CurrentLeague());
  EXPECT_EQ(TakeHeard(), "rating rating league table ");
}

TEST_F(LeagueServiceTest, APendingUpdateFollowsThePlayerToAnotherLeague) {
  PushStanding("league: a");
  const auto update = Leagues().UpdateCurrentLeague();
  PushStanding("league: b");
  EXPECT_THAT(TakeSent(), ElementsAre("LeagueQuery leagueID: a", "LeagueQuery leagueID: b"));
  // This table is out of date by now. Had it finished the update, the asset would be "a".
  PushTable("a");
  PushTable("b");
  EXPECT_EQ(update->GetAsset()->Message.id(), "b");
}

TEST_F(LeagueServiceTest, AClaimGivesItsKeysAndWaitsForTheNextLeague) {
  const auto claim = StartClaim();
  // The confirmation names two keys, so two are awaited, whether they come before or after it. The
  // "silver" one from before the claim does not count.
  PushKey("bronze");
  PushStanding("league: next");
  PushConfirmation("Alpha, Alpha");
  PushKey("bronze");
  Acknowledge();
  // Reward and keys are there, but the table of the next league is still missing.
  EXPECT_FALSE(claim->IsFinished());
  PushTable("next");
  Acknowledge();
  ASSERT_TRUE(claim->IsFinished());
  EXPECT_EQ(claim->GetAsset()->EndedLeague->Message.id(), "old");
  EXPECT_EQ(claim->GetAsset()->EarnedKeyContents.size(), 2u);
}

TEST_F(LeagueServiceTest, AClaimedLeagueIsNotClaimedAgainIfNoOtherFollows) {
  const auto claim = StartClaim();
  PushConfirmation("");
  // With no next league to wait for, the acknowledgement ends the claim.
  PushStanding("{}");
  Acknowledge();
  EXPECT_EQ(claim->GetAsset()->EarnedWealth, (Wealth{.Gold = 9, .Gems = 2}));
  EXPECT_THAT(claim->GetAsset()->EarnedKeyContents, IsEmpty());
  app_.Frames(2, 100);
  EXPECT_EQ(Leagues().ClaimRewardsForEndedLeague(), nullptr);
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("no rewards available")));

  // As when the device's clock was ahead, and the claim came too early.
  PushStanding("claimableLeagues: [old]");
  // The server's list outweighs the client's memory of having claimed "old".
  EXPECT_TRUE(Leagues().HasClaimableLeagues());
}

TEST_F(LeagueServiceTest, WhoWasGivenNoLeagueCanAskAgain) {
  OpenConnection();
  // The second round shows that the failed request was dropped; a request still held would be
  // returned without sending anything.
  for (int i = 0; i < 2; ++i) {
    Leagues().RegisterToLeague();
    EXPECT_THAT(TakeSent(), ElementsAre("LeagueAssign "));
    PushStanding("{}");
    Acknowledge();
    EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("not part of a leauge")));
  }
}

TEST_F(LeagueServiceTest, AWaitingRequestEndsWithTheService) {
  OpenConnection();
  // Only a weak pointer is kept, so the service must be the last owner, and Dispose has to let go.
  const std::weak_ptr<BaseLoadRequest> request = Leagues().RegisterToLeague();
  Leagues().Dispose();
  EXPECT_TRUE(request.expired());
}

}  // namespace
}  // namespace game
