#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"

namespace game {

class Label;

/// Its text without the tags.
std::string ReadLabel(const Label& label);

/// Describes something for a `ScriptedPlayer` to look for.
///
///     "Fight"                                   an object of that name
///     "ArmyPopup/Fight"                         the same, anywhere below an object named "ArmyPopup"
///     OnScreen::Text("Fight!")                  a label that reads exactly that, without its tags
///     OnScreen::Text("Buy").Inside("Offers").At(2)
class OnScreen {
 public:
  OnScreen(std::string path) : path_(std::move(path)) {}
  OnScreen(const char* path) : path_(path) {}
  OnScreen(Ref<SceneObject> object) : object_(std::move(object)) {}
  static OnScreen Text(std::string text);

  /// Only what is on or below an object with that path.
  OnScreen Inside(const std::string& path) const;
  /// One of several, counted from 0 in the order of the hierarchy. Invisible ones don't count, but those
  /// that are scrolled out of view do.
  OnScreen At(size_t index) const;

  /// All in the current scene that fit, shown or not.
  std::vector<SceneObject*> FindAll() const;
  const std::optional<size_t>& Index() const { return index_; }
  /// For messages.
  std::string ToString() const;

 private:
  void Collect(SceneObject& object, std::vector<SceneObject*>* found) const;
  bool Fits(const SceneObject& object) const;

  std::string path_;
  std::optional<std::string> text_;
  std::optional<Ref<SceneObject>> object_;
  std::string insidePath_;
  std::optional<size_t> index_;
};

}  // namespace game
