/*
 * Gives text tests a 640 by 360 client whose canvas is spawned at once, so that labels can be
 * added to it straight away, plus a helper for long texts.
 */
#pragma once

#include <string>

#include "engine/text/label.h"
#include "tests/engine/screen_app.h"

namespace game {

/// A client with the game's fonts, and a canvas for labels whose units are pixels.
class TextApp : public ScreenApp {
 public:
  // The children are YAML that is appended to the screen's root, so they must start at the
  // outermost indentation.
  explicit TextApp(Draws draws = Draws::Never, const std::string& children = "")
      : ScreenApp({{"screen.yaml", "RectTransform: {}\nCanvas: {}\n" + children},
                   {"label.yaml", "RectTransform: {size: [200, 100]}\nLabel: {}"}},
                  {640, 360}, draws),
        Root(Spawn("screen.yaml")) {}

  Ref<Font> LoadFont(const std::string& name = "lato_semibold") {
    return (*this)->GetAssets().Load<Font>("fonts/" + name + ".font");
  }
  Label& AddLabel(const std::string& text, SceneObject* parent = nullptr) {
    // The scene holds the label, under the root unless a parent is given; the caller only gets a
    // reference.
    Label& label = *Spawn("label.yaml", parent ? parent : Root.Get())->GetComponent<Label>();
    label.SetText(text);
    return label;
  }

  const Ref<SceneObject> Root;
};

inline std::string RepeatText(const std::string& text, int count) {
  std::string repeated;
  for (int i = 0; i < count; ++i) repeated += text;
  return repeated;
}

}  // namespace game
