/*
 * Scales all children evenly by how far the object's height exceeds `height_`, between 1 and
 * `max_`: 790 over 632 gives 1.25.
 */
#include "client/toolkit/layout/scale_children.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void ScaleChildren::Describe(Fields& fields) {
  fields.Add("height", height_);
  fields.Add("max", max_);
}

void ScaleChildren::Arrange(Axis axis) {
  // The height alone decides, so one pass is enough. A `height_` of 0 can't be divided by.
  if (axis != VERTICAL || height_ <= 0) return;
  const float scale = std::clamp(GetRectTransform(*this).Size().y / height_, 1.0f, std::max(max_, 1.0f));
  for (const SceneObject* child : Owner().Children()) child->GetTransform().SetLocalScale(Vector3(scale));
}

}  // namespace game
