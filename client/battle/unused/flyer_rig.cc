#include "client/battle/unused/flyer_rig.h"

#include <utility>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/rotations.h"
#include "engine/scene/transform.h"

namespace game {

void FlyerThruster::BoneTransform::Describe(Fields& fields) {
  fields.Add("weight", Weight);
  fields.Add("transform", Bone);
}

void FlyerThruster::Describe(Fields& fields) {
  fields.Add("targetBones", targetBones_);
  fields.Add("positionLink", positionLink_);
  fields.Add("rotationLink", rotationLink_);
  fields.Add("positionOffset", positionOffset_);
  fields.Add("rotationOffset", rotationOffset_);
}

void FlyerThruster::OnCreated() {
  if (!targetBones_.empty()) return;
  SetEnabled(false);
  Log::Warning("Missing target bones, this is unlikely intended.");
}

void FlyerThruster::OnLateFrame() {
  Vector3 position(0);
  Quaternion rotation = NO_ROTATION;
  if (targetBones_.size() == 2) {
    const Transform& from = *targetBones_[0].Bone;
    const Transform& to = *targetBones_[1].Bone;
    position = glm::mix(from.Position(), to.Position(), targetBones_[1].Weight);
    rotation = Lerp(from.Rotation(), to.Rotation(), targetBones_[1].Weight);
  } else {
    for (const BoneTransform& bone : targetBones_) position += bone.Bone->Position() * bone.Weight;
  }
  if (positionLink_) GetTransform().SetPosition(position + positionOffset_);
  if (rotationLink_) GetTransform().SetRotation(rotation * FromEulerAngles(rotationOffset_));
}

void FlyerWingExtender::Describe(Fields& fields) {
  fields.Add("target", target_);
  fields.Add("targetPosition", targetPosition_);
  fields.Add("maxSpeed", maxSpeed_);
}

void FlyerWingExtender::OnCreated() {
  previousPosition_ = GetTransform().Position();
  startPosition_ = target_->LocalPosition();
}

void FlyerWingExtender::OnLateFrame() {
  constexpr float SMOOTHING = 0.1f;
  const float longestWay = Time().DeltaTime() * maxSpeed_;
  if (longestWay <= 0) return;  // the match is paused

  const Vector3 position = GetTransform().Position();
  const float speedShare = glm::distance(position, std::exchange(previousPosition_, position)) / longestWay;
  frameVelocity_ = glm::mix(frameVelocity_, targetPosition_ * speedShare, SMOOTHING);
  target_->SetLocalPosition(startPosition_ + glm::min(targetPosition_, frameVelocity_));
}

}  // namespace game
