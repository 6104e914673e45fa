#include "engine/unused/attach_to_scene_object.h"

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void AttachToSceneObject::Describe(Fields& fields) { fields.Add("parent", parent_); }

void AttachToSceneObject::OnCreated() {
  if (!parent_) return;
  Owner().SetParent(&parent_->Owner(), Keep::World);
  GetTransform().SetLocalPosition(Vector3(0));
  GetTransform().SetLocalRotation(NO_ROTATION);
}

}  // namespace game
