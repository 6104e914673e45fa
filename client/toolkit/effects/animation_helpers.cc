/*
 * Holds three independent animation components. Two of them recompute placements in every late
 * frame from their end points and an animated progress, so they follow ends that move. The third
 * holds a clip at its first frame until a delayed routine plays it.
 */
#include "client/toolkit/effects/animation_helpers.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/math/bezier.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/scene/hierarchy.h"

namespace game {

void LerpBetween::Describe(Fields& fields) {
  fields.Add("from", From);
  fields.Add("to", To);
  fields.Add("progress", Progress);
  fields.Add("rises", rises_);
}

void LerpBetween::OnLateFrame() {
  if (!From || !To) return;
  const float t = Clamp01(Progress);
  Transform& transform = GetTransform();
  // With rises_, y runs ahead and x lags behind: at t = 0.5 the object has covered 0.75 of the
  // height but 0.25 of the width. Both still meet the ends at 0 and 1.
  const Vector3 shares = rises_ ? Vector3(t * t, 1 - (1 - t) * (1 - t), t) : Vector3(t);
  transform.SetPosition(glm::mix(From->Position(), To->Position(), shares));
  transform.SetRotation(Lerp(From->Rotation(), To->Rotation(), t));
  transform.SetLocalScale(glm::mix(From->LocalScale(), To->LocalScale(), t));
}

void ArcBetween::Describe(Fields& fields) {
  fields.Add("from", from_);
  fields.Add("to", to_);
  fields.Add("height", height_);
  fields.Add("dots", dots_);
  fields.Add("traveller", traveller_);
  fields.Add("progress", progress_);
}

void ArcBetween::OnLateFrame() {
  if (!from_ || !to_) return;
  const Vector2 start = GetTransform().InverseTransformPoint(from_->Position());
  const Vector2 end = GetTransform().InverseTransformPoint(to_->Position());
  // Both inner control points lie at this height, but the curve stays below them. With level ends
  // at 0 and a height of 80, its middle reaches 60.
  const float top = std::max(start.y, end.y) + height_;
  const Bezier2D arc = {start, {start.x, top}, {end.x, top}, end};
  const auto place = [&](Transform& object, float t) {
    object.SetPosition(GetTransform().TransformPoint(Vector3(arc.Sample(t), 0)));
  };
  const std::vector<Ref<SceneObject>> dots = GetChildren(dots_.Get());
  for (size_t i = 0; i < dots.size(); ++i) {
    // Leaves both ends free: three dots sit at 0.25, 0.5 and 0.75.
    place(dots[i]->GetTransform(), static_cast<float>(i + 1) / static_cast<float>(dots.size() + 1));
  }
  if (traveller_) place(*traveller_, progress_);
}

void DelayedAnimationPlay::Describe(Fields& fields) {
  fields.Add("playAutomaticallyDelay", playAutomaticallyDelay_);
  fields.Add("anim", anim_);
  fields.Add("PlayAfterDelay", &DelayedAnimationPlay::PlayAfterDelay);
}

void DelayedAnimationPlay::OnEnabled() {
  if (!anim_) anim_ = GetComponent<ClipPlayer>();
  // Otherwise the player could start the clip by itself, without the delay.
  anim_->SetPlaysAutomatically(false);
  anim_->Rewind();
  // Rewinding only sets the time; sampling puts the first frame's values on the objects while the
  // delay runs.
  if (const AnimationClip* clip = anim_->DefaultClip()) anim_->SampleClip(*clip, 0);
  PlayAfterDelay(playAutomaticallyDelay_);
}

void DelayedAnimationPlay::PlayAfterDelay(float delay) {
  if (delay <= 0) return;
  // A newer delay replaces one that is still waiting, so the clip isn't started twice.
  routine_.Stop();
  routine_ = CallLater(delay, [this] { anim_->PlayDefault(); });
}

}  // namespace game
