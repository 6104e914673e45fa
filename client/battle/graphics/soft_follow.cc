#include "client/battle/graphics/soft_follow.h"

#include <algorithm>
#include <cmath>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

float GetYaw(const Transform& transform) {
  const Vector3 forward = transform.Forward();
  return glm::degrees(std::atan2(forward.x, forward.z));
}

}  // namespace

void SoftFollow::Describe(Fields& fields) {
  fields.Add("delay", delay_);
  fields.Add("turnDelay", turnDelay_);
}

void SoftFollow::OnStart() {
  // A graphic can also be shown outside a match.
  if (!Owner().Parent()) return SetEnabled(false);
  shown_ = Owner().Parent()->GetTransform().Position();
  shownYaw_ = GetYaw(Owner().Parent()->GetTransform());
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
  FollowTurn(entity);
}

void SoftFollow::FollowTurn(const Transform& entity) {
  const float yaw = GetYaw(entity);
  float offset = std::remainder(shownYaw_ - yaw, 360.0f) * std::exp(-Time().DeltaTime() / turnDelay_);
  if (std::abs(offset) < 0.5f) offset = 0;
  if (offset != 0 || shownYaw_ != yaw) GetTransform().SetLocalEulerAngles({0, offset, 0});
  shownYaw_ = yaw + offset;
}

}  // namespace game
