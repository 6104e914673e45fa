#include "client/menus/tutorial/tutorial_step.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/graphics/screen.h"
#include "engine/widgets/button.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

constexpr char SCREEN[] = R"(
RectTransform: {}
Canvas: {}
GraphicRaycaster: {}
/Thing: {RectTransform: {anchors: TopLeft, position: [200, -100], size: [300, 80]}, Image: {}, Button: {}}
)";

constexpr char HINT[] = R"(
use: menus/tutorial/hint.yaml
TutorialStep: {stepID: any}
TutorialBehaviourTooltip: {target: Thing, tooltipData: {text: army_title}}
)";

TEST(TutorialHintTest, StaysOnItsThingAndLetsTapsThrough) {
  ClientApp app({{"screen.yaml", SCREEN}, {"hint.yaml", HINT}});
  Ref<SceneObject> screen = app.Spawn("screen.yaml");
  int taps = 0;
  screen->FindChild("Thing")->GetComponent<Button>()->Clicked.Subscribe(&app, [&] { ++taps; });
  ScriptedPlayer player(*app);
  TutorialStep& step = *app.Spawn("hint.yaml")->GetComponent<TutorialStep>();
  step.Activate();
  for (const PixelSize size : {PixelSize(1280, 720), {960, 720}, {1680, 720}}) {
    CurrentScreen().SetNativeSize(size);
    player.Wait(0.5);
    const Vector2 line = player.Locate("line_body") - player.Locate("Thing");
    EXPECT_NEAR(line.x, 0, 1);
    EXPECT_GT(line.y, 40);
    EXPECT_LT(line.y, 120);
    player.Tap("Thing");
    EXPECT_EQ(std::exchange(taps, 0), 1);
  }

  screen->FindChild("Thing")->DestroyImmediate();
  player.Wait(0.1);
  EXPECT_FALSE(player.Sees("line_body"));
  screen->DestroyImmediate();
  screen = app.Spawn("screen.yaml");
  player.WaitFor("line_body");
  step.Deactivate();
  EXPECT_FALSE(player.Sees("line_body"));
}

TEST(TutorialHintTest, CanWaitForATapAndEndWithTheNext) {
  ClientApp app({{"screen.yaml", SCREEN},
                 {"line.yaml", "{RectTransform: {}, Tooltip: {tooltipTemplate: menus/tutorial/line_body.yaml}}"},
                 {"hint.yaml", R"(
TutorialStep: {stepID: any}
TutorialBehaviourTooltip:
  target: Thing
  tooltipTemplate: line.yaml
  tooltipData: {text: army_title}
  openImmediately: false
  completeStepOnClose: true
)"}});
  app.Spawn("screen.yaml");
  ScriptedPlayer player(*app);
  TutorialStep& step = *app.Spawn("hint.yaml")->GetComponent<TutorialStep>();
  step.Activate();
  player.Tap("Thing");
  player.WaitFor("line_body");
  player.Tap("Thing");
  player.WaitUntilGone("line_body");
  EXPECT_FALSE(step.IsActiveOnscreen());
}

TEST(TutorialHintTest, MovesOnWithWhatItsFinderFinds) {
  ClientApp app({{"screen.yaml", R"(
RectTransform: {}
Canvas: {}
CanvasGroup: {interactable: false}  # only a button's own flag counts
GraphicRaycaster: {}
/Old: {RectTransform: {position: [-300, 0], size: 100}, Image: {}, Button: {}}
/New: {RectTransform: {position: [300, 0], size: 100}, Image: {}, Button: {}}
)"},
                 {"hint.yaml", R"(
use: menus/tutorial/hint.yaml
TutorialStep: {stepID: any}
SceneObjectFinderButton: {target: screen}
TutorialBehaviourTooltip: {target: {finder: .}, tooltipData: {text: army_title}}
)"}});
  const Ref<SceneObject> screen = app.Spawn("screen.yaml");
  ScriptedPlayer player(*app);
  app.Spawn("hint.yaml")->GetComponent<TutorialStep>()->Activate();
  player.WaitFor("Old/line");
  screen->FindChild("Old")->GetComponent<Button>()->SetInteractable(false);
  player.Wait(0.5);
  EXPECT_TRUE(player.Sees("New/line"));
  EXPECT_FALSE(player.Sees("Old/line"));
}

}  // namespace
}  // namespace game
