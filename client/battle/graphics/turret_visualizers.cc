/*
 * Poses a turret from a yaw and a pitch in degrees, and shows its shots by particles or by a clip.
 * `UpdateVisuals` sets the pose first and calls `Fired` after it, so an effect starts from the new
 * aim. References that aren't set are skipped.
 */
#include "client/battle/graphics/turret_visualizers.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"

namespace game {

void TurretVisualizer::Describe(Fields& fields) {
  fields.Add("invertYaw", invertYaw_);
  fields.Add("invertPitch", invertPitch_);
  fields.Add("rotationAnchor", rotationAnchor_);
  fields.Add("pitchAnchor", pitchAnchor_);
}

void TurretVisualizer::UpdateVisuals(float yaw, float pitch, bool fired) {
  // Inverting takes half a turn off: a yaw of 30 becomes -150.
  const Quaternion turn = glm::angleAxis(glm::radians(invertYaw_ ? yaw - 180 : yaw), WORLD_UP);
  const Quaternion tilt = glm::angleAxis(glm::radians(invertPitch_ ? -pitch : pitch), WORLD_RIGHT);
  // In `turn * tilt` the tilt applies first, so it stays about the turret's own right axis
  // whichever way it faces.
  if (rotationAnchor_) rotationAnchor_->SetRotation(pitchAnchor_ ? turn : turn * tilt);
  if (pitchAnchor_) pitchAnchor_->SetLocalRotation(tilt);

  if (!fired) return;
  for (const Ref<IFiredVisualizer>& visualizer : firedVisualizers_) {
    if (visualizer) visualizer->Fired();
  }
}

void ParticleFiredVisualizer::Describe(Fields& fields) { fields.Add("particleSystem", particleSystem_); }

void ParticleFiredVisualizer::Fired() {
  if (particleSystem_) particleSystem_->Play();
}

void AnimatedFiredVisualizer::Describe(Fields& fields) { fields.Add("fireAnimation", fireAnimation_); }

void AnimatedFiredVisualizer::OnCreated() { animator_ = GetComponentInChildren<ClipPlayer>(); }

void AnimatedFiredVisualizer::Fired() {
  if (!animator_ || !animator_->HasClip(fireAnimation_)) return;
  // A shot during a running clip starts it over from the beginning.
  animator_->Rewind(fireAnimation_);
  animator_->Play(fireAnimation_);
}

}  // namespace game
