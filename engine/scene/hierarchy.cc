/*
 * Resets, copies, lists, destroys and measures parts of the scene tree. Functions that only read
 * walk the live children, while immediate destruction works on a snapshot.
 */
#include "engine/scene/hierarchy.h"

namespace game {
namespace {

void AppendDescendants(const SceneObject& parent, std::vector<Ref<SceneObject>>* descendants) {
  for (SceneObject* child : parent.Children()) {
    descendants->push_back(child);
    AppendDescendants(*child, descendants);
  }
}

}  // namespace

void Reset(Transform& transform) {
  transform.SetLocalPosition(Vector3(0));
  transform.SetLocalScale(Vector3(1));
  transform.SetLocalRotation(NO_ROTATION);
}

void CopyTransform(const Transform& source, Transform& target) {
  // The parent comes first, so that the local values set below are the last word, whatever the
  // change of parent does to them.
  target.Owner().SetParent(source.Owner().Parent());
  target.SetLocalScale(source.LocalScale());
  target.SetLocalRotation(source.LocalRotation());
  target.SetLocalPosition(source.LocalPosition());
}

std::vector<Ref<SceneObject>> GetChildren(const SceneObject* parent) {
  if (!parent) return {};
  return {parent->Children().begin(), parent->Children().end()};
}

std::vector<Ref<SceneObject>> GetAllChildren(const SceneObject* parent) {
  std::vector<Ref<SceneObject>> descendants;
  if (parent) AppendDescendants(*parent, &descendants);
  return descendants;
}

void DestroyChildren(SceneObject& parent) {
  const std::vector<SceneObject*>& children = parent.Children();
  // The live list can be walked here, because the destruction waits for the end of the frame.
  for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->Destroy();
}

void DestroyChildrenImmediate(SceneObject& parent) {
  // Destroying at once changes the live list, which would break a loop over it. The references in
  // the copy also show which children are already gone.
  const std::vector<Ref<SceneObject>> children = GetChildren(&parent);
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    // The callbacks of one child may destroy another, or move it away.
    if (*child && (*child)->Parent() == &parent) (*child)->DestroyImmediate();
  }
}

Bounds GetBounds(const SceneObject& object) {
  const Vector3 position = object.GetTransform().Position();
  // Starts as a single point, so without meshes below the result has no size but still the right
  // place.
  Bounds bounds{position, position};
  for (const SceneObject* child : object.Children()) {
    for (const Ref<IMeshBounds>& mesh : child->GetComponentsInChildren<IMeshBounds>(Inactive::Include)) {
      bounds = Encapsulate(bounds, mesh->WorldBounds());
    }
  }
  return bounds;
}

}  // namespace game
