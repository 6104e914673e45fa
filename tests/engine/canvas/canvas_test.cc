#include "engine/canvas/canvas.h"

#include <gmock/gmock.h>

#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/image.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

TEST(CanvasTest, DrawsParentsFirstAndTheLastChildOnTop) {
  ScreenApp app({{"screen.yaml", R"(
RectTransform: {}
Canvas: {}
Image: {color: "#0000FF"}
/Red: {RectTransform: {size: 100}, Image: {color: "#FF0000"}}
/Green: {RectTransform: {size: 100, position: [50, 0]}, Image: {color: "#00FF00"}}
/Button: {RectTransform: {anchors: TopLeft, size: [200, 96]}, Image: {sprite: ui/button_gold.svg}}
)"}});
  const Ref<SceneObject> screen = app.Spawn("screen");
  Picture picture = app.TakePicture();
  EXPECT_THAT(picture.At(5, 5), IsColor(0x0000FF));
  EXPECT_THAT(picture.At(300, 180), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(340, 180), IsColor(0x00FF00));
  EXPECT_THAT(picture.At(100, 360 - 86), IsColor(0xB0560F));  // the button's lip
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 1);

  screen->FindChild("Red")->SetAsLastSibling();
  EXPECT_THAT(app.TakePicture().At(340, 180), IsColor(0xFF0000));
}

}  // namespace
}  // namespace game
