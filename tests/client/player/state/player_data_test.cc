#include "protocol/campaign_progress.h"
#include "protocol/countdowns.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PlayerDataTest : public OfflinePlayerTest {
 protected:
  void SetUp() override { Player(); }

  static std::string ListUnits(const LocalPlayerData::UnitList& units) {
    std::string text;
    for (const auto& unit : units) text += fmt::format("{}{} ", unit->id(), unit->level());
    return text;
  }
  static void PushEvents(const std::string& events) {
    Push<dtos::inventory::EventProgress>(msgtypes::EventProgress, "ongoingEvents: " + events);
  }
  static void PushClientData(const std::string& entries) {
    Push<dtos::account::ClientData>(msgtypes::ClientData, "data: " + entries);
  }
  static std::string Markers() { return ProtoUtils::ToJson(Data().NewCampaignIndicators()); }
};

TEST_F(PlayerDataTest, IsReadyOnceTheGameDataAndEveryKindHaveArrived) {
  const std::function<void()> steps[] = {
      [&] { LoadGameData(); },
      [] { PushEvents("[]"); },
      [] { PushCampaigns("[]"); },
      [] { PushUnits("[]"); },
      [] { PushClientData("{}"); },
      [] { Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance); },
      [] { Push<dtos::inventory::Armies>(msgtypes::Armies); },
      [] { Push<dtos::inventory::Forges>(msgtypes::Forges); },
      [] { Push<dtos::inventory::ProgressKeys>(msgtypes::ProgressKeys); },
  };
  size_t timesInitialized = 0;
  Player().Initialized.Subscribe(&app_, [&] { ++timesInitialized; });
  for (size_t last = 0; last < std::size(steps); ++last) {
    Player().Invalidate();
    for (size_t i = 0; i < std::size(steps); ++i) {
      if (i != last) steps[i]();
    }
    EXPECT_FALSE(Player().IsInitialized()) << last;
    steps[last]();
    steps[last]();
    EXPECT_TRUE(Player().IsInitialized()) << last;
    EXPECT_EQ(timesInitialized, last + 1);
  }
}

TEST_F(PlayerDataTest, NegativeHardCurrencyMeansUnchanged) {
  Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance, "{soft_currency: 50, hard_currency: 20}");
  const auto wallet = Data().Wallet();
  std::string seen;
  Player().WalletBalanceChanged.Subscribe(&app_, [&](const auto& changed) { seen = changed->ShortDebugString(); });
  Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance, "{soft_currency: 100, hard_currency: -1}");
  EXPECT_EQ(seen, "soft_currency: 100 hard_currency: 20");
  Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance);
  EXPECT_EQ(wallet->ShortDebugString(), "");
}

TEST_F(PlayerDataTest, MergesUnitsAndReportsTheUpgradesThatWereAskedFor) {
  LoadGameData();
  PushUnits("[{id: queen, level: 3}, {id: knight, level: 2}]");
  std::vector<std::string> heard;
  Player().UnitsUpdated.Subscribe(&app_, [&](const auto& units) { heard.push_back("updated " + ListUnits(units)); });
  Player().UnitsUpgraded.Subscribe(&app_, [&](const auto& units) { heard.push_back("upgraded " + ListUnits(units)); });

  for (const char* id : {"queen", "queen", "knight"}) Player().UpgradeUnit(Blueprint(id));
  EXPECT_THAT(TakeSent(), ElementsAre("UnitLevelUp unit_id: queen")) << "one at a time";
  EXPECT_THROW(Player().UpgradeUnit(Blueprint("witch")), std::invalid_argument);

  PushUnits("[{id: totem, level: 1}, {id: queen, level: 3}]");
  PushUnits("[{id: totem, level: 2}, {id: queen, level: 4}]");
  EXPECT_THAT(heard, ElementsAre("updated totem1 queen3 ", "updated totem2 queen4 ", "upgraded queen4 "));
  EXPECT_EQ(ListUnits(Data().Units()), "queen4 knight2 totem2 ");
}

TEST_F(PlayerDataTest, TheActiveArmyAndTheUnlockedCampaignsDecideWhatIsOpen) {
  const auto access = [] {
    return fmt::format("{:d}{:d}{:d}", Player().CanAccessPve(), Player().CanAccessPvp(), Player().CanAccessEvents());
  };
  EXPECT_EQ(Player().ActiveArmy(), nullptr);
  PushCampaigns("[{id: 0}, {id: 2}]");
  EXPECT_EQ(access(), "000");
  Push<dtos::inventory::Armies>(msgtypes::Armies,
                                "armies: [{id: a, slots: {}}, {id: b, slots: [{unitId: queen}, {}]}]");
  EXPECT_EQ(access(), "101");
  Push<dtos::inventory::Armies>(msgtypes::Armies, "armies: [{id: a, slots: {}}, {id: b, slots: {unitId: queen}}]");
  PushCampaigns("[{id: 0}, {id: 1}]");
  EXPECT_EQ(access(), "110");
  PushCampaigns("[{id: 0}]");
  EXPECT_EQ(access(), "000");

  std::vector<std::string> previousIds;
  Player().ActiveArmyChanged.Subscribe(&app_, [&](const std::string& id) { previousIds.push_back(id); });
  EXPECT_EQ(Player().ActiveArmy()->Id(), "a");
  for (const char* id : {"b", "b", "gone"}) Player().SetActiveArmyID(id);
  EXPECT_THAT(previousIds, ElementsAre("", "b"));
  EXPECT_EQ(Player().ActiveArmy(), nullptr);
  EXPECT_THROW(Data().GetArmy("gone"), std::out_of_range);
}

TEST_F(PlayerDataTest, CountsTheKeysThatNeedThePlayer) {
  Push<dtos::inventory::Forges>(msgtypes::Forges, R"(forges:
    - {id: working, type: PvE, keyId: k, timeout: 60}
    - {id: blocked, type: PvE, keyId: k, timeout: -1}
    - {id: waiting, type: PvP, keyId: k, timeout: -1}
    - {id: empty, type: PvP}
    - {id: gift, type: Free, keyId: k})");
  EXPECT_EQ(Player().GetKeysOfInterestCount(), 1);
  EXPECT_FALSE(Data().HasFreeForge(dtos::inventory::PvE));
  EXPECT_TRUE(Data().HasFreeForge(dtos::inventory::PvP));
  EXPECT_EQ(Data().GetFreeKeyForge(), Data().GetForge("gift"));

  app_.Frames(1, 61);
  EXPECT_EQ(Player().GetKeysOfInterestCount(), 3);
  Push<dtos::inventory::ProgressKeys>(msgtypes::ProgressKeys, R"(progressKeys:
    - {type: Progress_PvE, score: 5, maxScore: 5}
    - {type: Progress_PvP, score: 5, maxScore: 5}
    - {type: Progress_PvE, score: 4, maxScore: 5})");
  EXPECT_EQ(Player().GetKeysOfInterestCount(), 4);
  EXPECT_EQ(Data().GetBonusKey(dtos::inventory::Progress_PvE)->Message.score(), 4);
}

TEST_F(PlayerDataTest, CountsTheUnitsThatAreNewOrCanBeUpgraded) {
  LoadGameData();
  PushUnits("[{id: queen, level: 1, xp: 1}, {id: totem, level: 1}, {id: spark, xp: 9}, {id: unknown}]");
  EXPECT_EQ(Player().GetUnitsOfInterestCount(), 2);
  Player().MarkUnitUsed("queen");
  Player().MarkUnitUsed("totem");
  EXPECT_EQ(Player().GetUnitsOfInterestCount(), 1);
}

TEST_F(PlayerDataTest, ANewPlayerIsInTheFirstCampaignUntilItsEnd) {
  PushCampaigns("[{id: 0, Difficulties: {0: {state: PLAYABLE}}}]");
  EXPECT_THAT(TakeSent(), ElementsAre("ClientDataSet key: OnGoingCampaign value: {}"));
  PushCampaigns("[{id: 0, Difficulties: {0: {state: PLAYABLE}}}]");
  PushCampaigns("[{id: 0, Difficulties: {0: {state: PLAYABLE, zoziz: 3}}}]");
  EXPECT_EQ(Data().NextZozizInOnGoingCampaign(), 3);
  TakeSent();

  PushCampaigns("[{id: 0, Difficulties: {0: {state: PLAYABLE}}}, {id: 1}]");
  EXPECT_EQ(Data().NextZozizInOnGoingCampaign(), -1);
  EXPECT_THAT(TakeSent(), ElementsAre("ClientDataSet key: NewIndicators value: {campaigns:[{campaign:1}]}",
                                      "ClientDataDel key: OnGoingCampaign"));
  PushCampaigns("[{id: 0}, {id: 1}]");
  EXPECT_FALSE(Data().OnGoingCampaign());
}

TEST_F(PlayerDataTest, NobodyIsLeftInACampaignWithoutAWayOut) {
  const auto progress = server::FromYaml<dtos::inventory::CampaignProgress>(
      "unlockedCampaigns: [{id: 0, Difficulties: {0: {state: PLAYABLE}}}, {id: 1}]");
  for (const char* played : {
           "{}",                          // the game ended before the server heard that the first campaign was over
           R"({"id":1,"difficulty":2})",  // new game data lacks this difficulty
       }) {
    dtos::account::ClientData stored;
    (*stored.mutable_data())[LocalPlayerData::CLIENT_DATA_ONGOING_CAMPAIGN] = played;
    LocalPlayerData data{client::LocalPlayerData()};
    data.UpdateClientData(stored);
    data.NewCampaignProgressReceived(progress);
    EXPECT_FALSE(data.OnGoingCampaign()) << played;
  }
}

TEST_F(PlayerDataTest, MarksWhatHasOpenedAsNewUntilItIsPlayed) {
  const std::pair<const char*, const char*> STEPS[] = {
      {"[]", "{}"},
      {"{id: 4, Difficulties: {0: {state: PLAYABLE}, 1: {}, 2: {}}}", R"({"campaigns":[{"campaign":4}]})"},
      {"{id: 4, Difficulties: {0: {state: PLAYABLE}, 1: {state: PLAYABLE}, 2: {state: PLAYABLE}}}",
       R"({"campaigns":[{"campaign":4,"difficulty":1}]})"},
      {"{id: 4, Difficulties: {0: {}, 1: {state: PLAYABLE, zoziz: 1}, 2: {state: PLAYABLE}}}", "{}"},
      {"{id: 4, Difficulties: {0: {}, 1: {}, 2: {}, 3: {state: PLAYABLE}, 4: {state: PLAYABLE}}}",
       R"({"campaigns":[{"campaign":4,"difficulty":4}]})"},
  };
  for (const auto& [campaigns, markers] : STEPS) {
    PushCampaigns(campaigns);
    EXPECT_EQ(Markers(), markers) << campaigns;
  }
  Data().ClearNewIndicator(4, 3);
  EXPECT_NE(Markers(), "{}");
  Data().ClearNewIndicator(4, 4);
  EXPECT_EQ(Markers(), "{}");
}

TEST_F(PlayerDataTest, FollowsTheEventThatIsBeingPlayed) {
  const auto describe = [](int timeout, const std::string& progress) {
    return fmt::format("{{instanceID: a, timeout: {}, unlockedCampaigns: {{id: 7, Difficulties: {{0: {{{}}}}}}}}}",
                       timeout, progress);
  };
  const std::string running = describe(100, "state: PLAYABLE, zoziz: 2");
  const std::string finished = describe(50, "state: UNPLAYABLE");
  int changes = 0;
  Player().EventProgressUpdated.Subscribe(&Player(), [&] { ++changes; });
  PushEvents("[" + running + ", {instanceID: b}]");
  Player().SetOnGoingEventCampaign("a", 7, 0);
  EXPECT_EQ(Data().NextZozizInOnGoingEventCampaign(), 2);
  PushEvents("[" + describe(90, "state: PLAYABLE, zoziz: 2") + ", {instanceID: b}]");  // after a reconnect
  EXPECT_EQ(changes, 1);
  PushEvents("[" + describe(90, "state: PLAYABLE") + ", {instanceID: b}]");  // started again
  EXPECT_TRUE(Data().OnGoingEvent());
  PushEvents("[" + running + ", {instanceID: b}]");
  EXPECT_EQ(changes, 3);

  app_.Frames(1, 40);
  Data().MarkEventProgressShown();
  const auto shown = Data().LastShownEventProgress;
  EXPECT_EQ(TimeRemaining(shown->OngoingEvents[0], Time().UtcNow()), std::chrono::seconds(60));
  PushEvents("[" + finished + ", {instanceID: b}]");
  EXPECT_EQ(Data().LastShownEventProgress, shown);
  EXPECT_THAT(TakeSent(), ElementsAre("ClientDataSet key: OnGoingEvent value: {instanceId:a,campaignId:7}",
                                      "ClientDataDel key: OnGoingEvent"));

  PushEvents("[{instanceID: b}, " + finished + "]");
  EXPECT_EQ(Data().LastShownEventProgress, Data().EventProgress());
}

TEST_F(PlayerDataTest, ReadsTheClientDataWithoutSendingItBack) {
  PushClientData(R"({Story: '{"Value":["dawn"]}', OnGoingCampaign: '{"id":2}', OnGoingEvent: '{"campaignId":3}',
                     NewIndicators: '{"campaigns":[{"campaign":1}]}'})");
  EXPECT_TRUE(Player().IsStoryRead("dawn"));
  EXPECT_EQ(Data().OnGoingCampaign()->id(), 2);

  PushClientData(R"({Story: '[', OnGoingCampaign: '{"newer":1}', NewIndicators: '?'})");
  EXPECT_THAT(app_.TakeErrors(),
              ElementsAre(HasSubstr("NewIndicators"), HasSubstr("saved stories '['"), HasSubstr("OnGoingCampaign")));
  EXPECT_FALSE(Player().IsStoryRead("dawn") || Data().OnGoingCampaign() || Data().OnGoingEvent());
  EXPECT_EQ(Markers(), R"({"campaigns":[{"campaign":1}]})");
  EXPECT_THAT(TakeSent(), IsEmpty());

  for (const char* story : {"dawn", "dusk", "dawn"}) Player().MarkStoryRead(story);
  EXPECT_THAT(TakeSent(),
              ElementsAre(HasSubstr("{Value:[dawn]}"), "ClientDataSet key: Story value: {Value:[dawn,dusk]}"));
}

TEST_F(PlayerDataTest, TagsChooseAssetsAndEndWithTheAccount) {
  Data().SetTags({"Debug", "winter"});
  EXPECT_TRUE(Player().HasTag("dEBUG"));
  EXPECT_FALSE(Player().HasTag("win") || Player().IsDebugUser());
  EXPECT_THAT(app_->Global<AssetPreferences>().Tags, ElementsAre("Debug", "winter"));
  Player().ResetPlayerData();
  EXPECT_THAT(app_->Global<AssetPreferences>().Tags, IsEmpty());
}

}  // namespace
}  // namespace game
