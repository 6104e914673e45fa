/*
 * Finds objects in the current scene by identity, by their text or by a path of names, and can
 * limit the search to a part of the scene. Inside and At return changed copies, so one description
 * can serve as the base of several. FindAll returns all matches and leaves index_ aside.
 */
#include "engine/autoplay/on_screen.h"

#include <fmt/format.h>

#include <string_view>

#include "engine/scene/scene_graph.h"
#include "engine/text/label.h"
#include "engine/text/rich_text.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

/// Whether the path's names are found, from the last to the first, on the way from the object to its root.
bool IsInsidePath(const SceneObject* object, std::string_view path) {
  // Levels may be skipped: "Menu/Play" also fits a Play in a Panel in a Menu. The object itself
  // counts as the first step, and an empty path always fits.
  for (; object && !path.empty(); object = object->Parent()) {
    const size_t slash = path.rfind('/');
    // Without a slash, npos + 1 wraps to 0, so the whole path is the name.
    if (object->Name() == path.substr(slash + 1)) path = slash == path.npos ? "" : path.substr(0, slash);
  }
  return path.empty();
}

}  // namespace

std::string ReadLabel(const Label& label) {
  ParsedText parsed;
  parsed.Parse(label.Text(), label.IsRichText());
  std::string text;
  // ReadCodePoint moves the offset on, so the loop has no step of its own.
  for (size_t offset = 0; offset < parsed.Units.size();) AppendUtf8(&text, ReadCodePoint(parsed.Units, &offset));
  return text;
}

OnScreen OnScreen::Text(std::string text) {
  OnScreen thing("");
  thing.text_ = std::move(text);
  return thing;
}

OnScreen OnScreen::Inside(const std::string& path) const {
  OnScreen thing = *this;
  // The new path goes in front as the outer one: Inside("List") and then Inside("Menu") give
  // "Menu/List".
  thing.insidePath_ = insidePath_.empty() ? path : path + "/" + insidePath_;
  return thing;
}

OnScreen OnScreen::At(size_t index) const {
  OnScreen thing = *this;
  thing.index_ = index;
  return thing;
}

std::vector<SceneObject*> OnScreen::FindAll() const {
  std::vector<SceneObject*> found;
  for (SceneObject* root : CurrentScene().Roots()) Collect(*root, &found);
  return found;
}

void OnScreen::Collect(SceneObject& object, std::vector<SceneObject*>* found) const {
  // Parents are added before their children, so the result is in depth-first order.
  if (Fits(object) && IsInsidePath(&object, insidePath_)) found->push_back(&object);
  for (SceneObject* child : object.Children()) Collect(*child, found);
}

bool OnScreen::Fits(const SceneObject& object) const {
  if (object_) return object_->Get() == &object;
  if (text_) {
    const Ref<Label> label = object.GetComponent<Label>();
    return label && ReadLabel(*label) == *text_;
  }
  // The name has to be compared as well, since IsInsidePath alone would also accept everything
  // below the named object.
  return object.Name() == std::string_view(path_).substr(path_.rfind('/') + 1) && IsInsidePath(&object, path_);
}

std::string OnScreen::ToString() const {
  std::string text = text_      ? fmt::format("the text \"{}\"", *text_)
                     : !object_ ? fmt::format("\"{}\"", path_)
                     : *object_ ? fmt::format("\"{}\"", (*object_)->Name())
                                : "a destroyed object";
  if (!insidePath_.empty()) text += fmt::format(" inside \"{}\"", insidePath_);
  if (index_) text += fmt::format(" at index {}", *index_);
  return text;
}

}  // namespace game
