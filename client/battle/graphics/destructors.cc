#include "client/battle/graphics/destructors.h"

#include <utility>

#include "client/battle/audio/voice_player.h"
#include "client/battle/view/visualizers.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// Above all other clips.
constexpr int DEATH_LAYER = 100;

void AnnounceDestruction(const SceneComponent& destructor) {
  for (const Ref<IDestroyInteractor>& interactor : destructor.GetComponentsInChildren<IDestroyInteractor>()) {
    if (interactor) interactor->DestroyStarted();
  }
}

}  // namespace

void KeepAliveDestructor::Describe(Fields& fields) {
  fields.Add("onDestructEvent", onDestructEvent_);
  fields.Add("keepAliveTime", keepAliveTime_);
  fields.Add("killImmediate", killImmediate_);
}

void KeepAliveDestructor::DestroyGraphic() {
  // First, so that an error in a handler doesn't leave the graphic behind.
  Owner().Destroy(keepAliveTime_);
  AnnounceDestruction(*this);
  for (const Ref<SceneObject>& object : killImmediate_) {
    if (object) object->Destroy();
  }
  onDestructEvent_.Raise();
}

void AnimatedDeathDestructor::Describe(Fields& fields) { fields.Add("destructionDelay", destructionDelay_); }

void AnimatedDeathDestructor::DestroyGraphic() {
  AnnounceDestruction(*this);
  Start(AnimateAndDestroy());
}

void AnimatedDeathDestructor::DestroyGraphicImmediate() {
  StopAllRoutines();
  Owner().Destroy();
}

Routine AnimatedDeathDestructor::AnimateAndDestroy() {
  const Ref<ClipPlayer> player = GetComponentInChildren<ClipPlayer>();
  if (ClipState* death = player ? player->FindState(DEATH_ANIMATION) : nullptr) {
    death->Layer = DEATH_LAYER;
    death->Wrap = WrapMode::ClampForever;
    player->CrossFade(DEATH_ANIMATION);
    while (player && player->IsPlaying(DEATH_ANIMATION) && death->NormalizedTime() <= 1) co_await NextFrame();
  }
  const Ref<VoicePlayer> voice = GetComponentInChildren<VoicePlayer>();
  while (voice && voice->IsPlaying()) co_await NextFrame();
  if (destructionDelay_ > 0) co_await Seconds(destructionDelay_);
  Owner().Destroy();
}

void TriggerOnDestruction::Describe(Fields& fields) { fields.Add("invokeEvent", InvokeEvent); }

void SpawnOnDestruction::Describe(Fields& fields) {
  fields.Add("objects", objects_);
  fields.Add("targetTransform", targetTransform_);
  fields.Add("lifeTime", lifeTime_);
  fields.Add("isActive", isActive_);
}

void SpawnOnDestruction::BeforeDestroy() {
  if (!isActive_ || std::exchange(hasExecuted_, true)) return;
  const Transform& place = targetTransform_ ? *targetTransform_ : GetTransform();
  for (const Ref<SceneObject>& original : objects_) {
    if (!original || !Owner().Parent()) continue;
    const Ref<SceneObject> copy = Instantiate(*original, place.Position(), place.Rotation(), Owner().Parent());
    if (copy) copy->Destroy(lifeTime_);
  }
}

}  // namespace game
