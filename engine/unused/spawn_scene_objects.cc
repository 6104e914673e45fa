#include "engine/unused/spawn_scene_objects.h"

#include "engine/assets/codecs.h"
#include "engine/scene/tree_copier.h"

namespace game {
namespace {

/// None only if callbacks have destroyed the root meanwhile.
Ref<SceneObject> FindSpawnParent(SceneObject& root, const std::string& bone) {
  if (bone.empty()) return &root;
  if (const Ref<SceneObject> byPath = root.FindChild(bone)) return byPath;
  if (const Ref<SceneObject> byName = root.FindDescendant(bone)) return byName;
  return &root;
}

}  // namespace

void SpawnSceneObjects::ObjectData::Describe(Fields& fields) {
  fields.Add("sceneObject", Template);
  fields.Add("positionOffset", PositionOffset);
  fields.Add("rotationOffset", RotationOffset);
  fields.Add("scale", Scale);
  fields.Add("rootBone", RootBone);
}

void SpawnSceneObjects::ObjectData::Spawn(Transform& root) const {
  if (!Template) return;
  const Ref<SceneObject> parent = FindSpawnParent(root.Owner(), RootBone);
  if (!parent) return;
  // The copy is in its place before its callbacks run.
  TreeCopier copier(*Template, parent.Get());
  Transform& transform = copier.Root().GetTransform();
  transform.SetLocalPosition(PositionOffset);
  transform.SetLocalRotation(RotationOffset);
  transform.SetLocalScale(Scale);
  copier.Activate();
}

void SpawnSceneObjects::Describe(Fields& fields) {
  fields.Add("objects", objects_);
  fields.Add("root", root_);
}

void SpawnSceneObjects::OnCreated() {
  if (!root_) root_ = &GetTransform();
  for (const ObjectData& object : objects_) {
    if (root_) object.Spawn(*root_);  // a copy's callbacks may destroy it
  }
}

}  // namespace game
