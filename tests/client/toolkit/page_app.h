#pragma once

#include <string>

#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/rect_transform.h"
#include "tests/client/client_app.h"
#include "tests/engine/math/matchers.h"

namespace game {

/// A client that shows one canvas of 1280 x 720, whose units are pixels. The text continues the canvas's template, and
/// may refer to the second text as "other.yaml".
class PageApp : public ClientApp {
 public:
  explicit PageApp(const std::string& text, const std::string& other = "RectTransform: {}", const Setup& setup = {})
      : ClientApp(
            {{"page.yaml", "RectTransform: {}\nCanvas: {}\nGraphicRaycaster: {}\n" + text}, {"other.yaml", other}},
            {.Drawing = Draws::Never, .Setup = setup, .LoadsContent = false}),
        Root(Spawn("page.yaml")),
        Player(**this) {
    Frames(2);
  }

  SceneObject& Find(std::string_view name) const { return *Root->FindDescendant(name); }
  template <class T>
  T& Get(std::string_view name) const {
    return *Find(name).GetComponent<T>();
  }
  RectTransform& RectOf(std::string_view name) const { return Get<RectTransform>(name); }
  /// The bottom left corner, on the screen.
  Vector2 CornerOf(std::string_view name) const { return RectOf(name).WorldCorners()[0]; }

  Ref<SceneObject> Root;
  ScriptedPlayer Player;
};

}  // namespace game
