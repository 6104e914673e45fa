/*
 * Flies an object from a start pose to its local origin, and sets off such an effect for players
 * who are still in combat training. Playing, stopping and each frame all go through `Place`, which
 * turns a time into a pose. Once the time reaches `duration_`, frames no longer move the object.
 */
#include "client/battle/scene/camera_intro.h"

#include <algorithm>

#include "base/log.h"
#include "client/player/tutorial/tutorial_service.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "engine/math/rotations.h"
#include "engine/scene/transform.h"

namespace game {

void CameraIntro::Describe(Fields& fields) {
  fields.Add("startPosition", startPosition_);
  fields.Add("startRotation", startRotation_);
  fields.Add("duration", duration_);
  fields.Add("path", path_);
}

void CameraIntro::Play() { Place(0); }

void CameraIntro::OnFrame() {
  if (IsPlaying()) Place(std::min(elapsedTime_ + Time().DeltaTime(), duration_));
}

void CameraIntro::Place(float time) {
  elapsedTime_ = time;
  // Halfway along a linear path, half of the start pose is left. The end is exactly 0 whatever the
  // curve's last value, and a duration of 0 is never divided by.
  const float wayLeft = time < duration_ ? 1 - path_.Evaluate(time / duration_) : 0;
  GetTransform().SetLocalPosition(startPosition_ * wayLeft);
  GetTransform().SetLocalEulerAngles(startRotation_ * wayLeft);
}

void TutorialGameCameraEffectStarter::OnStart() {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  if (!tutorial.IsInitialized() || !tutorial.TutorialsActive || tutorial.IsCombatTrainingDone()) return;
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return Log::Error("[GameCameraAnimationStarter] Unable to find game camera.");
  const Ref<IBasicEffect> effect = camera->GetComponentInParents<IBasicEffect>();
  if (!effect) return Log::Error("[GameCameraAnimationStarter] Game camera did not contain any IBasicEffect.");
  effect->Play();
}

}  // namespace game
