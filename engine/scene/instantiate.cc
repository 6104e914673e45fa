#include "engine/scene/instantiate.h"

#include "engine/scene/transform.h"

namespace game {

Ref<SceneObject> Instantiate(const SceneObject& original, SceneObject* parent, Keep keep) {
  return TreeCopier(original, parent, keep).Activate();
}

Ref<SceneObject> Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
  TreeCopier copier(original, parent, Keep::Local);
  copier.Root().GetTransform().SetPosition(position);
  copier.Root().GetTransform().SetRotation(rotation);
  return copier.Activate();
}

}  // namespace game
