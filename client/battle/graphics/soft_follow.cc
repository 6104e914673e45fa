#include "client/battle/graphics/soft_follow.h"

#include <algorithm>
#include <cmath>

#include "engine/app/app.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

void SoftFollow::Describe(Fields& fields) { fields.Add("delay", delay_); }

void SoftFollow::OnStart() {
  // A graphic can also be shown outside a match.
  if (!Owner().Parent()) return SetEnabled(false);
  shown_ = Owner().Parent()->GetTransform().Position();
}

void SoftFollow::OnLateFrame() {
  const Transform& entity = Owner().Parent()->GetTransform();
  const Vector3 place = entity.Position();
  Vector3 offset = (shown_ - place) * std::exp(-Time().DeltaTime() / delay_);
  offset.y = 0;
  offset *= std::min(1.0f, LARGEST_DISTANCE / std::max(glm::length(offset), LARGEST_DISTANCE));
  if (glm::length(offset) < 0.001f) offset = Vector3(0);
  shown_ = place + offset;
  if (offset != Vector3(0) || GetTransform().LocalPosition() != Vector3(0)) {
    GetTransform().SetLocalPosition(entity.InverseTransformPoint(shown_));
  }
}

}  // namespace game
