#include <fmt/format.h>

#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/layout.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "tests/engine/animation/missing_targets.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/sample/sample_components.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

class SampleScene : public testing::TestWithParam<PixelSize> {
 protected:
  static std::string PictureName(std::string_view what) {
    return fmt::format("sample_{}_{}x{}", what, GetParam().x, GetParam().y);
  }
  template <class T>
  Ref<T> Find(const char* path) {
    return player_.Find(path)->GetComponent<T>();
  }
  int64_t CountDrawCalls() {
    player_.Wait(0.02);
    return Graphics::Current().Counted().DrawCalls;
  }

  ScreenApp app_{{}, GetParam(), Draws::ForPictures, SetUpSample};
  ScriptedPlayer player_{*app_};
};

TEST_P(SampleScene, IsPlayedByTouchAndLeavesItsPictures) {
  CurrentScreen().SetSamples(4);
  player_.Wait(2.2);
  const Picture battle = app_.TakePicture(PictureName("battle"));
  const glm::ivec2 middle = player_.Locate("EnemyGate/Fill");
  const Color32 bar = battle.At(middle.x, middle.y);
  EXPECT_GT(bar.r, 2 * bar.b);

  for (const SceneObject* root : CurrentScene().Roots()) {
    EXPECT_THAT(FindMissingAnimationTargets(*root), testing::IsEmpty());
  }

  player_.Tap("Settings");
  player_.Wait(0.3);
  EXPECT_THROW(player_.Tap("Hand/Monks"), ScriptedPlayerError);
  EXPECT_THROW(player_.Tap(OnScreen::Text("Campaign")), ScriptedPlayerError);
  player_.Tap(OnScreen::Text("Best"));
  EXPECT_FALSE(Find<Toggle>("Good")->IsOn());
  player_.Drag("Knob", OnScreen("Best/Box"));
  EXPECT_GT(Find<Slider>("MusicRow/Control")->Value(), 0.6);
  player_.Tap("NameRow/Control");
  player_.Type("Åshkeeper");
  player_.PressKey(Key::Left, {.Shift = true});
  player_.PressKey(Key::Left, {.Shift = true});
  EXPECT_EQ(Find<InputField>("NameRow/Control")->Text(), "Åshkeeper");
  app_.TakePicture(PictureName("panel"));
  for (const Ref<Label>& label : CurrentScene().FindComponents<Label>()) {
    EXPECT_EQ(label->Overflows(), label->Text().starts_with("Wilhelmina")) << label->Text();
  }

  player_.ScrollTo(OnScreen::Text("Last Lantern"));
  player_.Tap(OnScreen::Text("Last Lantern"));
  player_.Wait(2);
  const auto countWork = [] {
    return std::pair(CanvasUpdater::Current().LayoutCount(), CanvasSystem::Current().Counted().Meshings);
  };
  const auto work = countWork();
  player_.Wait(1);
  EXPECT_EQ(countWork(), work);

  player_.Tap(OnScreen::Text("Fight!"));
  EXPECT_FALSE(player_.Sees("Panel"));
  Camera::Main()->SetLayers({0});
  EXPECT_EQ(CountDrawCalls(), 1);
}

INSTANTIATE_TEST_SUITE_P(, SampleScene,
                         testing::Values(PixelSize(1280, 720), PixelSize(2340, 1080), PixelSize(1024, 768)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });

}  // namespace
}  // namespace game
