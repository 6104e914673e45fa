#include "client/menus/tutorial/scene_object_finders.h"

#include "base/log.h"
#include "base/text.h"
#include "engine/autoplay/on_screen.h"

namespace game {

const Ref<SceneObject>& SceneObjectTarget::Target() {
  if (!found_) found_ = FindTarget();
  return found_;
}

bool SceneObjectTarget::HasMoved() const {
  return found_ && found_ != object_ && finder_ && finder_->FindSceneObject() != found_;
}

Ref<SceneObject> SceneObjectTarget::FindTarget() const {
  if (object_) return object_;
  if (finder_) return finder_->FindSceneObject();
  if (path_.empty()) {
    Log::Warning("SceneObjectTarget::FindTarget had neither targetSceneObject or sceneObjectFinder");
    return nullptr;
  }
  const size_t mark = path_.rfind('#');
  const std::string path = path_.substr(0, mark);
  size_t rank = mark == path_.npos ? 1 : ParseNumber<size_t>(std::string_view(path_).substr(mark + 1)).value();
  Ref<SceneObject> found;
  for (SceneObject* object : OnScreen(path).FindAll()) {
    if (!object->IsActive()) continue;
    // Of two things named "Back" on the screen "army", "army/Back" is the one right below it.
    if (object->Path() == path) return object;
    if (--rank == 0) found = object;
  }
  return found;
}

void Codec<SceneObjectTarget>::Read(const YamlNode& node, SceneObjectTarget& target, AssetReader& reader) {
  if (node.IsScalar()) {
    target.path_ = node.AsText();
    const size_t mark = target.path_.rfind('#');
    const bool isValid =
        mark == target.path_.npos || ParseNumber<size_t>(target.path_.substr(mark + 1)).value_or(0) > 0;
    if (!isValid) node.FailExpecting("a number after the '#'");
    return;
  }
  for (const YamlNode& entry : node.AsMap()) {
    if (entry.Key == "object") {
      Codec<Ref<SceneObject>>::Read(entry, target.object_, reader);
    } else if (entry.Key == "finder") {
      Codec<Ref<SceneObjectFinderBase>>::Read(entry, target.finder_, reader);
    } else {
      entry.FailExpecting("\"object\" or \"finder\"");
    }
  }
}

void Codec<SceneObjectTarget>::Copy(const SceneObjectTarget& from, SceneObjectTarget& to) {
  to.path_ = from.path_;
  to.object_ = from.object_;
  to.finder_ = from.finder_;
}

void Codec<SceneObjectTarget>::VisitRefs(SceneObjectTarget& target, const RefVisitor& visit) {
  visit(target.object_);
  visit(target.finder_);
}

Ref<SceneObject> SceneObjectFinderBase::FindSceneObject() {
  const Ref<SceneObject>& start = target_.Target();
  if (start) return FindSceneObjectInternal(*start);
  Log::Warning("Couldn't find target");
  return nullptr;
}

}  // namespace game
