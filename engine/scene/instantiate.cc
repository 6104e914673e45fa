/*
 * Builds copies in two steps, first the tree and then its activation, so that a position and
 * rotation can be set before callbacks see them.
 */
#include "engine/scene/instantiate.h"

#include "engine/scene/transform.h"

namespace game {

Ref<SceneObject> Instantiate(const SceneObject& original, SceneObject* parent) {
  return TreeCopier(original, parent).Activate();
}

Ref<SceneObject> Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
  TreeCopier copier(original, parent);
  copier.Root().GetTransform().SetPosition(position);
  copier.Root().GetTransform().SetRotation(rotation);
  return copier.Activate();
}

}  // namespace game
