#include "client/content/documents.h"
#include "client/platform/analytics_service.h"
#include "client/player/campaigns/zoziz_data_key.h"
#include "master_data/campaigns.h"
#include "schemas/protocol/analytics.pb.h"
#include "tests/client/client_app.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Pair;

class PlayerFlowStepsTest : public testing::Test {
 protected:
  void Register(const Registries& registries) {
    OfflineConnection::Register(registries);
    registries.Factories.Add<AnalyticsService>([this] {
      return MakeOwned<AnalyticsService>([this](const dtos::analytics::Events& batch) {
        reports_.push_back(batch.events(0));
        return true;
      });
    });
  }

  std::vector<dtos::analytics::Event> reports_;
  ClientApp app_{{{"unused.yaml", "/Child: {}"}},
                 {.Drawing = Draws::Never, .Register = [this](const Registries& all) { Register(all); }}};
};

TEST_F(PlayerFlowStepsTest, TheFirstListedTagOfThePlayerChoosesTheWay) {
  FlowLayer& layer = app_.StartFlow(R"(
test:
  Start: {on: {Main-Start: Switch}}
  Switch: {do: [TagRerouteFlowBehaviour: {tags: [beta, Allow-Alliances]}], on: {beta: A, Allow-Alliances: B, Default: C}}
  A: {}
  B: {}
  C: {}
)");
  for (const std::vector<std::string>& tags :
       {std::vector<std::string>{"ALLOW-ALLIANCES"}, {"Allow-Alliances", "beta"}}) {
    Services::Get<PlayerDataService>().Data().SetTags(tags);
    layer.GetEventChannel()->SendEvent("Main-Start");
  }
  EXPECT_THAT(layer.History(), ElementsAre("Start", "C", "B", "A"));
}

TEST_F(PlayerFlowStepsTest, GoesOnWhenUnusedAssetsAreGone) {
  const auto load = [this] { return app_->GetAssets().Load<SceneObject>("unused.yaml"); };
  load()->SetLayer(1);  // a mark that a fresh load lacks
  FlowLayer& layer = app_.StartFlow(R"(
test:
  Start: {on: {Main-Start: Unload}}
  Unload: {do: [UnloadUnusedAssetsFlowBehaviour], on: {Done: Next}}
  Next: {}
)");
  EXPECT_EQ(layer.History().back(), "Unload");
  app_.Frames(2);
  EXPECT_EQ(layer.History().back(), "Next");
  EXPECT_NE(load()->Layer(), 1);
}

TEST_F(PlayerFlowStepsTest, ReportsMemoryOneTimeInTwenty) {
  FlowLayer& layer = app_.StartFlow(R"(
test:
  Start: {on: {Main-Start: Menu}}
  Menu: {do: [ReportMemoryFlowBehaviour: {context: menu}], on: {Next: Battle}}
  Battle:
    do: [ReportMemoryFlowBehaviour: {context: battle, behaviourOrder: ON_DESTROY, includeLevel: true}]
    on: {Next: Menu}
)");
  layer.GetDataChannel()->Set(ZOZIZ_DATA_ID, "embers_4");
  const std::string map = GetZozizData(*GetDocument<core::CampaignLibrary>(), "embers_4")->szozizid();
  Services::Get<PlayerDataService>().SetOnGoingCampaign(2, 0);
  Push<dtos::inventory::CampaignProgress>(msgtypes::CampaignProgress,
                                          "unlockedCampaigns: {id: 2, Difficulties: {0: {zoziz: 4}}}");
  for (int i = 0; i < 2000; ++i) {
    const size_t before = reports_.size();
    layer.GetEventChannel()->SendEvent("Next");
    if (i % 2 == 0) {
      ASSERT_EQ(reports_.size(), before) << "leaving the menu and entering the battle report nothing";
    }
  }
  EXPECT_NEAR(static_cast<double>(reports_.size()), 100, 30);
  for (const dtos::analytics::Event& report : reports_) {
    const std::map<std::string, std::string> values(report.eventproperties().begin(), report.eventproperties().end());
    if (values.at("context") == "menu") {
      EXPECT_EQ(values.size(), 2u);
    } else {
      EXPECT_EQ(values.at("zoziz_id"), map);
      EXPECT_THAT(values, IsSupersetOf({Pair("campaign_id", "2"), Pair("campaign_level", "4")}));
    }
  }
}

}  // namespace
}  // namespace game
