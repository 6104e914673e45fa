
#include "base/files.h"
#include "client/platform/analytics.h"
#include "client/platform/analytics_service.h"
#include "client/platform/links/app_config.h"
#include "client/player/analytics/attribution_service.h"
#include "client/player/analytics/plugin_settings.h"
#include "client/player/data/player_data_service.h"
#include "client/player/support/support_components.h"
#include "client/player/support/support_service.h"
#include "schemas/protocol/analytics.pb.h"
#include "schemas/protocol/league.pb.h"
#include "tests/client/online_client.h"
#include "tests/server/small_game.h"

namespace game {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

/// A client that has logged in, with stand-ins that work.
class OutsideServicesTest : public testing::Test {
 protected:
  void SetUp() override { LogIn(); }

  void LogIn() {
    StandIns().ActAsPhone();
    ASSERT_TRUE(client_.LogIn());
    game_.RunFor(0.5);
  }
  void Restart() {
    client_.Quit();
    client_.Start();
    LogIn();
  }
  DeviceStandIns& StandIns() { return client_.Use()->GetDevice().StandIns(); }

  /// The names of the attribution's events since the last call.
  std::vector<std::string> TakeTracked() {
    std::vector<std::string> names;
    for (const std::string& call : StandIns().Attribution.Calls()) {
      if (call.starts_with("TrackEvent(")) names.push_back(call.substr(11, call.find(',') - 11));
    }
    StandIns().Attribution.ClearCalls();
    return names;
  }
  /// Lets time pass on the device alone.
  void PlayFor(double seconds) { client_.Use().Frames(1, seconds); }

  OnlineGame game_;
  OnlineClient& client_ = game_.AddClient(
      {.Drawing = Draws::Never, .Setup = [](AppOptions& options) { options.Device.Facts.Model = "No UTF-8: \xFF"; }},
      {{"settings.yaml", "SendSettingsAnalytics: {}"},
       {"help.yaml", "SupportOpenFAQ: {showFAQSection: true, showFAQChapter: 12, tags: [payments]}"},
       {"badge.yaml", "{SupportEnableOnNotifications: {}, /Dot: {}}"},
       {"plugins.yaml",
        "PluginSettingsOverride: {Settings: [{BundleID: other}, {BundleID: test, AppleID: '7'}, {BundleID: test}]}"}});
};

TEST_F(OutsideServicesTest, TheFlowsEventsGoToTheGameServer) {
  Services::Get<PlayerDataService>().Data().SetOnGoingCampaign(std::nullopt);
  FlowLayer& layer = client_.Use().StartFlow(R"(
test:
  Start: {do: [AppLoadedAnalyticsFlowBehaviour: {}], on: {Main-Start: Restart}}
  Restart: {do: [SendPauseActionAnalyticsEvent: {action: RESTART}], on: {Done: Again}}
  Again: {do: [AppLoadedAnalyticsFlowBehaviour: {}]}
)");
  EXPECT_EQ(layer.History().back(), "Again");
  client_.Use().Spawn("settings.yaml")->Destroy();
  game_.RunFor(1);
  std::vector<std::string> logged;
  for (const auto& [type, text] : game_.Server.LogLines) {
    if (text.starts_with("[Analytics]")) logged.push_back(text);
  }
  EXPECT_THAT(logged,
              ElementsAre(HasSubstr("\"app_loaded\""), HasSubstr("\"app_loaded_first\""),
                          AllOf(HasSubstr("zoziz_restart"), HasSubstr("-1--1--1")), HasSubstr("settings_changed")));
}

TEST_F(OutsideServicesTest, PlayTimeCountsOverRunsButNotInTheBackground) {
  TakeTracked();
  PlayFor(1810);
  EXPECT_THAT(TakeTracked(), ElementsAre("30_minute_play"));
  client_.Use()->SetPaused(true);
  PlayFor(50'000);
  client_.Use()->SetPaused(false);
  PlayFor(5000);
  EXPECT_THAT(TakeTracked(), IsEmpty());

  Restart();
  PlayFor(300);
  EXPECT_THAT(TakeTracked(), IsEmpty());
  PlayFor(100);
  EXPECT_THAT(TakeTracked(), ElementsAre("2_hour_play"));
  PlayFor(10'800);
  EXPECT_THAT(TakeTracked(), ElementsAre("5_hour_play"));
}

TEST_F(OutsideServicesTest, EachCampaignIsReportedOnce) {
  client_.Use()->GetDevice().Settings().Delete("AttributionHighestCampaign");
  TakeTracked();
  for (const int highest : {1, 1, 4, 2}) {
    const auto progress = std::make_shared<dtos::inventory::CampaignProgress>();
    progress->add_unlockedcampaigns()->set_id(highest);
    Services::Get<PlayerDataService>().CampaignProgressChanged.Raise(progress);
  }
  EXPECT_THAT(TakeTracked(), ElementsAre("tutorial_completion", "campaign_0", "campaign_1"));
}

TEST_F(OutsideServicesTest, TheSocialNetworkGetsWhatItMissed) {
  client_.Quit();
  client_.Start();
  ASSERT_TRUE(client_.LogIn());
  for (const char* name : {"first", "second"}) Services::Get<AttributionService>().LogEvent(name);
  Restart();
  Services::Get<AttributionService>().Init();
  std::vector<std::string> calls = StandIns().Social.Calls();
  std::erase_if(calls, [](const std::string& call) { return !call.starts_with("LogEvent"); });
  EXPECT_THAT(calls, ElementsAre("LogEvent(first)", "LogEvent(second)"));
}

TEST_F(OutsideServicesTest, PurchasesAndInstallsAreReportedWithoutTheirSecrets) {
  WriteFile(client_.Use()->GetDevice().Folders().Packaged / "attribution.key", "SECRET\n");
  client_.Use()->GetAssets().Load<PluginSettingsOverride>("plugins.yaml")->Initialize();
  EXPECT_EQ(ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>()->IOSAppId, "7");
  StoreProduct gems;
  gems.Price = 1.99;
  gems.CurrencyCode = "EUR";
  gems.Receipt = "SECRET";
  Analytics::PurchaseLogged().Subscribe(&client_, [](const StoreProduct& told) { EXPECT_EQ(told.Receipt, ""); });
  Analytics::LogPurchase(gems);
  EXPECT_THAT(
      StandIns().Attribution.Calls(),
      AllOf(Contains("SetUserId(" + Services::Get<PlayerDataService>().PlayerID() + ")"), Contains("Initialize(test)"),
            Contains("TrackEvent(purchase, {currency=EUR, quantity=1, revenue=1.99})")));
  EXPECT_THAT(client_.LogLines, Not(Contains(HasSubstr("SECRET"))));
}

TEST_F(OutsideServicesTest, SupportLearnsAboutThePlayer) {
  SupportStandIn& support = StandIns().Support;
  game_.RunFor(5);
  EXPECT_THAT(support.Calls().back(),
              AllOf(HasSubstr("coins="), HasSubstr("season-rank=0/0"), HasSubstr("[language_en]")));

  client_.Use().Spawn("help.yaml")->GetComponent<SupportOpenFAQ>()->ShowFAQ();
  EXPECT_EQ(support.Calls().back(), "ShowFaqSection(12)");
  game_.RunFor(1);
  ServerConnection().Publish(msgtypes::SupportTagsCompiled,
                             server::FromYaml<dtos::account::SupportTags>("tags: [vip]"));
  EXPECT_THAT(support.Calls().back(), HasSubstr("[language_en, payments, vip]"));
}

TEST(SupportInitializerTest, MakesTheService) {
  ClientApp app({{"support.yaml", "SupportInitializer: {}"}}, {.Drawing = Draws::Never});
  EXPECT_FALSE(Services::Find<SupportService>());
  app.Spawn("support");
  EXPECT_TRUE(Services::Find<SupportService>());
}

TEST_F(OutsideServicesTest, UnreadRepliesShowABadgeAndOpenTheConversation) {
  SupportStandIn& support = StandIns().Support;
  const Ref<SceneObject> dot = client_.Use().Spawn("badge.yaml")->FindChild("Dot");
  EXPECT_FALSE(dot->IsActive());
  support.UnreadNotifications = 2;
  game_.RunFor(6);
  support.CallBack(SupportCallback::NotificationCount, "many");
  game_.Step();
  EXPECT_TRUE(dot->IsActive());

  const auto help = client_.Use().Spawn("help.yaml")->GetComponent<SupportOpenFAQ>();
  int failures = 0;
  help->Unavailable.Subscribe(&client_, [&] { ++failures; });
  support.Works = false;
  help->ShowFAQ();
  EXPECT_EQ(support.Calls().back(), "ShowConversation()");
  EXPECT_EQ(failures, 1);

  support.CallBack(SupportCallback::NotificationCount, "0");
  game_.Step();
  EXPECT_FALSE(dot->IsActive());
}

}  // namespace
}  // namespace game
