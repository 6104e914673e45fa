// Small operations on scene objects and their children.
#pragma once

#include <vector>

#include "engine/math/bounds.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

/// The object's component of that class. One is added if it has none.
template <class T>
Ref<T> RequireComponent(SceneObject& object) {
  const Ref<T> existing = object.GetComponent<T>();
  return existing ? existing : object.AddComponent<T>();
}

/// Puts it at its parent's origin, neither turned nor scaled.
void Reset(Transform& transform);
/// Gives the target the parent of the source, and the same local position, rotation and scale.
void CopyTransform(const Transform& source, Transform& target);

/// A snapshot of the children, active or not. Empty for null.
std::vector<Ref<SceneObject>> GetChildren(const SceneObject* parent);
/// A snapshot of all descendants, active or not, depth first. Empty for null.
std::vector<Ref<SceneObject>> GetAllChildren(const SceneObject* parent);

/// Destroys the present children at the end of the frame, from the last to the first.
void DestroyChildren(SceneObject& parent);
/// The same at once. Children that callbacks add meanwhile stay.
void DestroyChildrenImmediate(SceneObject& parent);

/// A component that draws a mesh.
class IMeshBounds {
 public:
  /// The box around the mesh, in the world.
  virtual Bounds WorldBounds() const = 0;

 protected:
  ~IMeshBounds() = default;
};

/// The box in the world around the object's position and the meshes of all its descendants, active or not. The
/// object's own meshes don't count.
Bounds GetBounds(const SceneObject& object);

}  // namespace game
