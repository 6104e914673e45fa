#include <fmt/format.h>
#include <gmock/gmock.h>

#include "protocol/account_links.h"
#include "protocol/campaign_progress.h"
#include "protocol/leagues.h"
#include "protocol/player_statistics.h"
#include "protocol/rewards.h"
#include "protocol/store.h"
#include "schemas/protocol/account.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

template <class Message>
Message FromJson(const char* json) {
  Message message;
  ProtoUtils::ParseJson(json, &message);
  return message;
}

TEST(CampaignProgress, KnowsTheNextBattle) {
  const auto progress = FromJson<dtos::inventory::EventProgress>(R"({"ongoingEvents": [
      {"instanceID": "first", "timeout": 60, "unlockedCampaigns": [
          {"id": 7, "Difficulties": {"0": {"zoziz": 4, "state": "PLAYABLE"}, "1": {}}},
          {"id": 7, "Difficulties": {"2": {"zoziz": 9}}},
          {"id": 8, "Difficulties": {"5": {"zoziz": 9, "state": "UNPLAYABLE"}, "6": {"state": 3}}}]},
      {"instanceID": "first"}, {}]})");
  const UtcTime now{std::chrono::hours(1)};
  const EventProgress events({progress, now});
  const struct {
    int32_t Campaign;
    int32_t Difficulty;
    int32_t Next;
    dtos::inventory::DifficultyState State;
  } BATTLES[] = {
      {7, 0, 4, dtos::inventory::PLAYABLE}, {7, 1, 0, dtos::inventory::LOCKED},
      {7, 2, -1, dtos::inventory::LOCKED},  {7, -1, -1, dtos::inventory::LOCKED},
      {9, 0, -1, dtos::inventory::LOCKED},  {8, 5, -1, dtos::inventory::UNPLAYABLE},  // a gap in the indices
      {8, 6, -1, dtos::inventory::LOCKED},  // a state that this version doesn't know
  };
  dtos::inventory::CampaignProgress campaigns;
  *campaigns.mutable_unlockedcampaigns() = progress.ongoingevents(0).unlockedcampaigns();
  for (const auto& [campaign, difficulty, next, state] : BATTLES) {
    EXPECT_EQ(events.GetNextZoziz("first", campaign, difficulty), next) << campaign << " " << difficulty;
    EXPECT_EQ(GetNextZoziz(campaigns, campaign, difficulty), next);
    EXPECT_EQ(GetDifficultyState(progress.ongoingevents(0), campaign, difficulty), state);
  }
  EXPECT_EQ(events.GetNextZoziz("second", 7, 0), -1);
  EXPECT_EQ(events.GetEvent(""), &events.OngoingEvents[2]);
  EXPECT_EQ(EndsAt(*events.GetEvent("first")), now + std::chrono::seconds(60));
  EXPECT_EQ(GetCampaignById(campaigns, 7), &campaigns.unlockedcampaigns(0));
  EXPECT_EQ(GetCampaignById(campaigns, 9), nullptr);
}

TEST(CampaignProgress, TellsIdsFromPositionsAndTakesAMissingProgress) {
  const auto progress = FromJson<dtos::inventory::CampaignProgress>(R"({"unlockedCampaigns": [
      {"id": 0}, {"id": 3, "Difficulties": {"0": {"state": "PLAYABLE", "highestPlayedZoziz": 1}}}, {"id": 1}]})");
  const auto describe = [](const dtos::inventory::CampaignProgress* each, int32_t difficulty) {
    return fmt::format("{} {} {} {} {} {} {} {}", GetHighestUnlockedCampaignId(each),
                       GetHighestUnlockedCampaignIndex(each), GetIndexForCampaignId(each, 3), IsUnlocked(each, 3),
                       GetHighestPlayedZoziz(each, 3, difficulty),
                       DifficultyState_Name(GetDifficultyState(each, 3, difficulty)),
                       IsZozizCompleted(each, 3, difficulty, 1), IsZozizCompleted(each, 3, difficulty, 2));
  };
  EXPECT_EQ(describe(&progress, 0), "3 2 1 true 1 PLAYABLE true false");
  EXPECT_EQ(describe(&progress, 1), "3 2 1 true -1 LOCKED false false");
  EXPECT_EQ(describe(nullptr, 0), "-1 -1 -1 false -1 LOCKED false false");
}

TEST(PlayerStatisticsTest, ArriveAsTheyWereSent) {
  const PlayerStatistics newcomer{.Units = 3, .Campaigns = 0, .Sieges = 0};
  for (const PlayerStatistics& each : {newcomer, PlayerStatistics{.Units = 41, .Campaigns = 3, .Sieges = 57}}) {
    EXPECT_EQ(FromProfileNumbers(ToProfileNumbers(each)), each);
  }
  EXPECT_EQ(FromProfileNumbers({}), newcomer) << "an incomplete profile";
}

TEST(Rewards, AreMergedByUnit) {
  using dtos::inventory::GachaReward;
  const GachaReward rewards[] = {
      FromJson<GachaReward>(R"({"softCurrency": 5, "scBalance": 50, "source": "FreeKey", "unitsBalance": {},
                                "units": [{"unitId": "a", "count": 3, "overflow": 1}, {"unitId": "b", "count": 1}]})"),
      FromJson<GachaReward>(R"({"keyId": "x", "hardCurrency": 2, "softCurrency": 1,
                                "units": [{"unitId": "a", "count": 2, "overflow": 4}, {"unitId": "A", "count": 1},
                                          {"unitId": "A", "count": 1}]})"),
      FromJson<GachaReward>(R"({"keyId": "y"})"),
  };
  EXPECT_EQ(ProtoUtils::ToJson(CreateMerged(rewards)),
            R"({"keyId":"x","softCurrency":6,"units":[{"unitId":"a","count":5,"overflow":1},{"unitId":"b","count":1},)"
            R"({"unitId":"A","count":2}],"hardCurrency":2})");
}

struct Counter {
  void OnChanged() { ++count; }
  int32_t count = 0;
};

TEST(League, KnowsScoresAndRanks) {
  const auto league = FromJson<dtos::league::League>(
      R"({"members": [{"playerID": "ann", "rank": 5}, {"playerID": "bob", "elo": 9}, {"playerID": "ann", "elo": 3}]})");
  EXPECT_EQ(TryGetPlayerScore(league, "ann"), 0);
  EXPECT_EQ(TryGetPlayerRank(league, "ann"), 5);
  EXPECT_EQ(TryGetPlayerScore(league, "bob"), 9);
  EXPECT_EQ(TryGetPlayerRank(league, "bob"), std::nullopt);
  EXPECT_EQ(TryGetPlayerScore(league, "Ann"), std::nullopt);
}

TEST(UnitOffer, CountsWhatIsBought) {
  UnitOffer offer({FromJson<dtos::store::UnitOffer>(
                       R"({"secondsRemaining": 60, "unitsListing": [{"id": "a"}, {"id": "b", "purchasedAmount": 1}]})"),
                   UtcTime()});
  UnitInAppPurchase& unit = offer.UnitsListing()[1];
  Counter changes;
  unit.PurchasedAmountChanged.Add<&Counter::OnChanged>(&changes);
  unit.AddPurchases(2);
  unit.AddPurchases(0);
  EXPECT_EQ(offer.Stored().Message.unitslisting(1).purchasedamount(), 3);
  EXPECT_EQ(changes.count, 2);
  EXPECT_EQ(EndsAt(offer.Stored()), UtcTime() + std::chrono::minutes(1));
}

TEST(LinkNativeAccountResult, ReadsTheAnswersOfAllPlatforms) {
  const struct {
    int32_t Code;
    const char* Google;
    const char* GameCenter;
  } RESULTS[] = {{0, "OK", "OK"}, {3, "INVALID_AUTH_CODE", "INVALID_ID"}, {9, "9", "9"}};
  for (const auto& [code, googleName, gameCenterName] : RESULTS) {
    dtos::account::LinkGoogleAccountResult google;
    google.set_result(static_cast<dtos::account::LinkGoogleAccountResult::Code>(code));
    dtos::account::LinkGameCenterAccountResult gameCenter;
    gameCenter.set_result(static_cast<dtos::account::LinkGameCenterAccountResult::Code>(code));
    const auto first = LinkNativeAccountResult::Read(google);
    const auto second = LinkNativeAccountResult::Read(gameCenter);
    EXPECT_EQ(first->GetReturnString(), googleName);
    EXPECT_EQ(second->GetReturnString(), gameCenterName);
    EXPECT_EQ(first->GetReturnCode(), code);
    EXPECT_EQ(second->IsSuccessful(), code == 0);
  }
  EXPECT_FALSE(LinkNativeAccountResult::Read(dtos::account::UnLinkAccountResult()));
}

}  // namespace
}  // namespace game
