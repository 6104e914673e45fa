#pragma once

#include <concepts>

#include "engine/math/vectors.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/tree_copier.h"

namespace game {

/// Copies a template or a live object, with all that is below it, into the current `App`'s scene. Only described
/// fields are copied. References into the copied tree point into the copy; all others stay as they are.
///
/// The copy has the original's name. If it is active, `OnCreated` and `OnEnabled` run inside this call, parents first.
/// They may even destroy it, and then the result is empty.
Ref<SceneObject> Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
/// Puts the copy at a place in the world before its callbacks run.
Ref<SceneObject> Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                             SceneObject* parent = nullptr);

/// Copies the object of a component, and returns the copy of that component.
template <std::derived_from<SceneComponent> T>
Ref<T> Instantiate(const T& original, SceneObject* parent = nullptr) {
  TreeCopier copier(original.Owner(), parent);
  const Ref<T> copy = static_cast<T*>(copier.FindCopy(&original));
  copier.Activate();
  return copy;
}

}  // namespace game
