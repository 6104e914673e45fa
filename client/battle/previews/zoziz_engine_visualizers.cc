/*
 * Poses the parts of an engine's graphic from the angle, power, reload progress and shot flag that
 * each update brings. The base class does the shared work, and the two kinds of engine call it
 * before they move their own part. The catapult eases its beam, so its pose depends on earlier
 * updates, while the direct engine sets its barrel straight from the power.
 */
#include "client/battle/previews/zoziz_engine_visualizers.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

void BaseZozizEngineVisualizer::Describe(Fields& fields) {
  fields.Add("rotationAnchor", rotationAnchor_);
  fields.Add("invertRotationDirection", invertRotationDirection_);
  fields.Add("fireAnimation", fireAnimation_);
}

void BaseZozizEngineVisualizer::UpdateVisuals(const Visuals& visuals) {
  for (const auto& visualizer : reloadProgressVisualizers_) {
    if (visualizer) visualizer->SetProgress(visuals.ReloadProgress);
  }
  if (rotationAnchor_) {
    const Vector3 axis = invertRotationDirection_ ? -WORLD_UP : WORLD_UP;
    // The angle is taken in degrees. The flipped axis turns the engine just as far the other way.
    rotationAnchor_->SetLocalRotation(glm::angleAxis(glm::radians(visuals.Angle), axis));
  }
  if (ClipState* fire = visuals.Fired && fireAnimation_ ? fireAnimation_->FindState("fire") : nullptr) {
    fire->Layer = 1;  // so that the idle clip goes on below it
    // Makes a new volley start the clip from its beginning, even if the last one is still playing.
    fireAnimation_->Rewind("fire");
    fireAnimation_->Play("fire");
  }
}

void CatapultVisualizer::Describe(Fields& fields) {
  BaseZozizEngineVisualizer::Describe(fields);
  fields.Add("beamAnchor", beamAnchor_);
  fields.Add("minBeamAngle", minBeamAngle_);
  fields.Add("maxBeamAngle", maxBeamAngle_);
  fields.Add("beamEaseSpeed", beamEaseSpeed_);
}

void CatapultVisualizer::UpdateVisuals(const Visuals& visuals) {
  BaseZozizEngineVisualizer::UpdateVisuals(visuals);
  if (!beamAnchor_) return;
  const float angle = Lerp(minBeamAngle_, maxBeamAngle_, visuals.ReloadProgress);
  const Quaternion target = glm::angleAxis(glm::radians(angle), WORLD_RIGHT);
  // A frame of 0.02 s at speed 10 gives a factor of 0.2, so the beam swings towards its target
  // instead of jumping when the progress drops after a shot.
  beamAnchor_->SetLocalRotation(Lerp(beamAnchor_->LocalRotation(), target, Time().DeltaTime() * beamEaseSpeed_));
}

void DirectZozizEngineVisualizer::Describe(Fields& fields) {
  BaseZozizEngineVisualizer::Describe(fields);
  fields.Add("verticalRotationAnchor", verticalRotationAnchor_);
  fields.Add("invertVerticalRotationDirection", invertVerticalRotationDirection_);
  fields.Add("minPowerVertialRotation", minPowerVertialRotation_);
  fields.Add("maxPowerVertialRotation", maxPowerVertialRotation_);
  fields.Add("chargeEffect", chargeEffect_);
}

void DirectZozizEngineVisualizer::UpdateVisuals(const Visuals& visuals) {
  BaseZozizEngineVisualizer::UpdateVisuals(visuals);
  if (verticalRotationAnchor_) {
    // With the defaults 0 and -30, a power of 0.5 gives -15 degrees.
    const float angle = Lerp(minPowerVertialRotation_, maxPowerVertialRotation_, visuals.Power);
    const Vector3 axis = invertVerticalRotationDirection_ ? -WORLD_RIGHT : WORLD_RIGHT;
    verticalRotationAnchor_->SetLocalRotation(glm::angleAxis(glm::radians(angle), axis));
  }
  // Because the limit is 0.99, a progress that ends slightly short of 1 still turns the effect
  // off.
  if (chargeEffect_) chargeEffect_->SetActive(visuals.ReloadProgress < 0.99f);
}

}  // namespace game
