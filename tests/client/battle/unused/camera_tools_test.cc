#include "client/battle/unused/camera_tools.h"

#include "base/files.h"
#include "engine/input/input.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {
namespace {

TEST(CameraToolsTest, FreeLookTurnsWithinItsLimitsAndFliesOnlyWhileItIsOn) {
  EffectApp app({{"scene.yaml", "FreeLook: {smoothing: [1, 1], clampInDegrees: [360, 60]}"}});
  const Transform& camera = app.Get<Transform>();
  const auto post = [&](InputEvent event) {
    Input::Current().Post(std::move(event));
    app.Frames(1);
  };
  post(MouseMotionEvent{{100, 0}});
  post(KeyEvent{Key::LeftShift});
  EXPECT_TRUE(Input::Current().IsCursorLocked());
  post(MouseMotionEvent{{450, 9000}});
  EXPECT_THAT(camera.Forward(), IsAt({0.866f, 0.5f, 0}));
  post(KeyEvent{Key::Up});
  post(KeyEvent{Key::Escape});
  EXPECT_THAT(camera.Position(), IsAt({0.433f, 0.25f, 0}));
  EXPECT_FALSE(Input::Current().IsCursorLocked());
}

TEST(CameraToolsTest, AScreenshotHasItsOwnSizeAndNoBackground) {
  EffectApp app({{"scene.yaml", R"(
/Eye: {Transform: {position: [0, 1, -4]}, Camera: {background: "#FF00FF"}, TakeScreenshot: {resWidth: 30, resHeight: 40}}
/Unit: {ModelRenderer: {model: models/units/raider.model}}
)"}},
                Draws::ForPictures);
  Input::Current().Post(KeyEvent{Key::K});
  app.Frames(1);
  const auto files = ListFiles(app->GetDevice().Folders().Persistent / "CharactersScreenshots");
  ASSERT_EQ(files.size(), 1u);
  const Picture picture = DecodePng(ReadFile(files[0]));
  EXPECT_EQ(picture.Size, PixelSize(30, 40));
  EXPECT_EQ(picture.At(15, 20).a, 255);
  EXPECT_EQ(picture.At(0, 39).a, 0);
  EXPECT_THAT(app.TakePicture().At(0, 127), IsColor(0xFF00FF));
}

}  // namespace
}  // namespace game
