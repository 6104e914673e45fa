#include "client/menus/unused/level_select_screen.h"

#include "client/battle/steps/battle_data_keys.h"
#include "engine/autoplay/scripted_player.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

TEST(LevelSelectScreen, StepsThroughTheSiegesOfACampaign) {
  ClientApp app({{"levels.yaml", R"(
use: kit/screen.yaml
LevelSelectScreen: {zozizName: Name, previousButton: Previous, nextButton: Next}
/Name: {use: kit/labels/text.yaml}
/Previous: {use: kit/button_blue.yaml, RectTransform: {position: [-200, -100]}}
/Next: {use: kit/button_blue.yaml, RectTransform: {position: [200, -100]}}
)"}},
                {.Drawing = Draws::Never});
  DataChannel& data = *app.StartFlow("test: {Start: {do: [screen: levels.yaml]}}").GetDataChannel();
  ScriptedPlayer player(*app);
  player.WaitUntilUsable("Next");
  EXPECT_EQ(data.Get(ZOZIZ_DATA_ID), "start_1");
  player.Tap("Previous");
  EXPECT_EQ(data.Get(ZOZIZ_DATA_ID), "start_2");
  data.Set(LevelSelectScreen::CAMPAIGN_INDEX, 1);
  for (const char* siege : {"embers_3", "embers_4", "embers_1"}) {
    player.Tap("Next");
    EXPECT_EQ(data.Get(ZOZIZ_DATA_ID), siege);
  }
  EXPECT_TRUE(player.Sees(OnScreen::Text("Stone Ford")));
}

}  // namespace
}  // namespace game
