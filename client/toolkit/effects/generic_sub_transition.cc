/*
 * Applies a preset's scale, rotation and position to its object as the panel reports progress.
 * Scale and rotation build on the values stored at creation, so repeated calls don't add up.
 */
#include "client/toolkit/effects/generic_sub_transition.h"

#include "engine/assets/codecs.h"
#include "engine/scene/transform.h"

namespace game {

void GenericSubTransition::Describe(Fields& fields) { fields.Add("transitionPreset", transitionPreset_); }

void GenericSubTransition::OnCreated() {
  initialScale_ = GetTransform().LocalScale();
  initialRotation_ = GetTransform().LocalEulerAngles();
}

void GenericSubTransition::OnPlayingUITransition(float progress, OpenState state) {
  const bool isOpening = state == OpenState::Opening;
  if (!transitionPreset_ || (!isOpening && state != OpenState::Closing)) return;
  const TransitionData& data = isOpening ? transitionPreset_->Begin : transitionPreset_->End;
  // Closing reads its data backwards: progress 0.25 takes the values at 0.75.
  const TransitionData::Values values = data.GetValuesAtTime(isOpening ? progress : 1 - progress);

  Transform& transform = GetTransform();
  transform.SetLocalScale(initialScale_ * values.Scale * data.Speed);
  transform.SetLocalEulerAngles(initialRotation_ + values.Rotation * data.Speed);
  // Anchors move the object when the screen changes its size, so its first position can't be kept.
  const Vector3 restPosition = transform.LocalPosition() - offset_;
  // The former offset was removed above: at x = 110 with offset 10, the rest is 100, and a new
  // offset of 4 gives 104.
  offset_ = values.Position * data.Speed;
  transform.SetLocalPosition(restPosition + offset_);
}

}  // namespace game
