#pragma once

#include <gmock/gmock.h>

#include <string>

#include "engine/autoplay/scripted_player.h"
#include "engine/input/input.h"
#include "tests/engine/screen_app.h"

namespace game {

/// A client of 640 by 360 pixels that shows one canvas, whose units are pixels, and a player for it.
class TouchApp : public ScreenApp {
 public:
  /// The YAML holds the canvas's children.
  explicit TouchApp(const std::string& children, const Setup& setup = {}, Draws draws = Draws::Never)
      : ScreenApp({{"screen.yaml", "RectTransform: {}\nCanvas: {}\nGraphicRaycaster: {}\n" + children}}, {640, 360},
                  draws, setup),
        Root(Spawn("screen.yaml")),
        Player(**this) {
    Frames(1);
  }

  SceneObject& operator[](const std::string& name) const { return *Root->FindDescendant(name); }
  template <class T>
  T& Get(const std::string& name) const {
    return *(*this)[name].GetComponent<T>();
  }

  const Ref<SceneObject> Root;
  ScriptedPlayer Player;
};

}  // namespace game
