#pragma once

#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/image.h"
#include "tests/engine/screen_app.h"

namespace game {

/// A screen of 640 x 360 with one overlay canvas. The text continues the canvas's template.
class CanvasApp : public ScreenApp {
 public:
  explicit CanvasApp(const std::string& text, const Setup& setup = {})
      : ScreenApp({{"canvas_app.yaml", "RectTransform: {}\nCanvas: {}\nGraphicRaycaster: {}\n" + text}}, {640, 360},
                  Draws::ForPictures, setup),
        Root(Spawn("canvas_app.yaml")) {}

  template <class T = Image>
  T& Get(const std::string& name) const {
    return *Root->FindDescendant(name)->GetComponent<T>();
  }
  /// Draws, and returns the pixel at that distance from the middle.
  Color32 PixelAt(int x, int y) { return TakePicture().At(320 + x, 180 + y); }
  int64_t DrawCalls() {
    Frames(1);
    return Graphics::Current().Counted().DrawCalls;
  }

  const Ref<SceneObject> Root;
};

}  // namespace game
