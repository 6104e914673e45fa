#include "client/menus/tutorial/scene_object_finders.h"

#include "base/log.h"
#include "engine/autoplay/on_screen.h"

namespace game {

const Ref<SceneObject>& SceneObjectTarget::Target() {
  if (!found_) found_ = FindTarget();
  return found_;
}

Ref<SceneObject> SceneObjectTarget::FindTarget() const {
  if (object_) return object_;
  if (finder_) return finder_->FindSceneObject();
  if (path_.empty()) {
    Log::Warning("SceneObjectTarget::FindTarget had neither targetSceneObject or sceneObjectFinder");
    return nullptr;
  }
  for (SceneObject* object : OnScreen(path_).FindAll()) {
    if (object->IsActive()) return object;
  }
  return nullptr;
}

void Codec<SceneObjectTarget>::Read(const YamlNode& node, SceneObjectTarget& target, AssetReader& reader) {
  if (node.IsScalar()) {
    target.path_ = node.AsText();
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
