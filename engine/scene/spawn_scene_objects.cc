#include "engine/scene/spawn_scene_objects.h"

#include "engine/assets/codecs.h"
#include "engine/scene/tree_copier.h"

namespace game {

void SpawnSceneObjects::ObjectData::Describe(Fields& fields) {
  fields.Add("sceneObject", Template);
  fields.Add("positionOffset", PositionOffset);
  fields.Add("rotationOffset", RotationOffset);
  fields.Add("scale", Scale);
  fields.Add("rootBone", RootBone);
}

void SpawnSceneObjects::ObjectData::Spawn(Transform& root) const {
  if (!Template) return;
  Ref<SceneObject> bone;
  if (!RootBone.empty()) {
    bone = root.Owner().FindChild(RootBone);
    if (!bone) bone = root.Owner().FindDescendant(RootBone);
  }
  // The copy is in its place before its callbacks run.
  TreeCopier copier(*Template, bone ? bone.Get() : &root.Owner(), Keep::Local);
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
