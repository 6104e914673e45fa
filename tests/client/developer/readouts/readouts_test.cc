#include <gmock/gmock.h>

#include "client/connection/network_manager_service.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "tests/client/developer/tester.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

TEST(FpsCounter, ColorsTheRateByItsSize) {
  ClientApp app;
  const Ref<SceneObject> canvas = SceneObject::Create<RectTransform>("Canvas");
  const Ref<SceneObject> readout =
      Instantiate(*app->GetAssets().Load<SceneObject>("menus/testers/readouts/fps.yaml"), canvas.Get());
  readout->SetActive(true);
  const Ref<Label> label = readout->GetComponent<Label>();
  const struct {
    double FrameTime;
    const char* Text;
    Color Tint;
  } rows[] = {{0.025, "40.00 fps", {0, 1, 0, 1}},
              {0.04, "25.00 fps", {1, 0.9215686f, 0.0156863f, 1}},
              {0.125, "8.00 fps", {1, 0, 0, 1}}};
  for (const auto& row : rows) {
    Time().SetTimeScale(0);  // as in a paused battle
    app.Frames(1 + static_cast<int>(1 / row.FrameTime), row.FrameTime);
    EXPECT_EQ(label->Text(), row.Text);
    EXPECT_EQ(label->GetColor(), row.Tint);
  }
}

TEST(NetworkDebugger, WorsensTheConnectionAndChoosesTheServer) {
  OnlineGame game;
  Tester tester(game, Draws::ForPictures);
  tester.ToggleMenu();
  tester.TakePicture("debug_menu");
  tester.Tap(OnScreen::Text("Network"));
  tester.Tap("Latency/Slider");
  tester.Tap("Loss/Slider");
  tester.Tap("Logging");
  tester.TakePicture("debug_network");
  tester.Client.Use();
  EXPECT_NEAR(ServerConnection().DebugArtificialLatency, 1500, 100);
  EXPECT_NEAR(ServerConnection().DebugMessageDropPercent, 50, 5);
  EXPECT_TRUE(ServerConnection().ShowNetworkLogs());
  EXPECT_THAT(tester.Player().ReadScreen(), Contains(HasSubstr(" ms")));

  const std::string environment = ServerConnection().Environments().at(0).first;
  tester.Tap(OnScreen::Text(environment));
  tester.ReachMenu();
  EXPECT_EQ(tester.Client.Use()->GetDevice().Settings().GetString(RoutingFile::ENV_OVERRIDE_KEY), environment);
  EXPECT_TRUE(ServerConnection().ShowNetworkLogs()) << "it goes on after a restart";
}

}  // namespace
}  // namespace game
