/*
 * Plays an effect's timelines at a chosen attachment point when an animation clip calls for it.
 * The chosen index is kept between calls, and the single effect object is created on first use and
 * then reparented from point to point.
 */
#include "client/battle/unused/animation_event_effect.h"

#include <utility>

#include "base/log.h"
#include "client/battle/effects/special_effect_timelines.h"
#include "engine/assets/codecs.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void AnimationEventEffect::Describe(Fields& fields) {
  fields.Add("effectTemplate", effectTemplate_);
  fields.Add("targetParents", targetParents_);
  fields.Add("PlayEffect", &AnimationEventEffect::PlayEffect);
  fields.Add("PlayEffectCustomTarget", &AnimationEventEffect::PlayEffectCustomTarget);
}

// A negative index becomes a huge size_t, so the range check in PlayEffect rejects it like one
// past the end.
void AnimationEventEffect::PlayEffectCustomTarget(int index) {
  index_ = static_cast<size_t>(index);
  PlayEffect();
}

void AnimationEventEffect::PlayEffect() {
  if (index_ >= targetParents_.size() || !targetParents_[index_]) {
    if (std::exchange(warningLogged_, true)) return;
    return Log::Warning("[AnimationEventEffect] Unit '{0}' has incorrectly setup 'targetParents'", Owner().Name());
  }

  const Transform& point = *targetParents_[index_];
  if (!effect_) {
    effect_ = Instantiate(*effectTemplate_, point.Position(), point.Rotation(), Owner().Parent());
    allTimelines_ = effect_->GetComponents<SpecialEffectsTimeline>();
  }
  // Once attached, the effect follows its point, so playing there again needs no move. For a new
  // point the pose is set first, and Keep::World preserves it through the change of parent.
  if (effect_->Parent() != &point.Owner()) {
    effect_->GetTransform().SetPosition(point.Position());
    effect_->GetTransform().SetRotation(point.Rotation());
    effect_->SetParent(&point.Owner(), Keep::World);
  }
  for (const Ref<SpecialEffectsTimeline>& timeline : allTimelines_) {
    if (timeline) timeline->PlayOnce();
  }
}

}  // namespace game
