#include "client/battle/scene/camera_shake.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/math/noise.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/transform.h"

namespace game {

void CameraShake::ShakeProperties::Describe(Fields& fields) {
  fields.Add("duration", Duration);
  fields.Add("magnitude", Magnitude);
}

void CameraShake::Describe(Fields& fields) {
  fields.Add("shakeProperties", shakeProperties_);
  fields.Add("Play", &CameraShake::Play);
  fields.Add("Stop", &CameraShake::Stop);
}

void CameraShake::Shake(const ShakeProperties& properties) {
  Stop();
  shakeProperties_ = properties;
  Play();
}

void CameraShake::Stop() {
  if (IsPlaying()) GetTransform().SetLocalPosition(initialPosition_);
  remainingTime_ = 0;
}

void CameraShake::OnCreated() { initialPosition_ = GetTransform().LocalPosition(); }

void CameraShake::OnFrame() {
  if (!IsPlaying()) return;
  const float time = remainingTime_ = std::max(remainingTime_ - Time().DeltaTime(), 0.0f);
  const Vector3 noise(PerlinNoise(15 * time, 0), PerlinNoise(11.25f * time, 0), PerlinNoise(7.5f * time, 0));
  const float reach = shakeProperties_.Magnitude * time / shakeProperties_.Duration;
  GetTransform().SetLocalPosition(initialPosition_ + noise * reach);
}

void CameraShakeFX::Describe(Fields& fields) {
  fields.Add("useMainCamera", useMainCamera_);
  fields.Add("cameraTag", cameraTag_);
  fields.Add("shapeProperties", shapeProperties_);
  fields.Add("Play", &CameraShakeFX::Play);
  fields.Add("Stop", &CameraShakeFX::Stop);
}

void CameraShakeFX::Play() {
  if (!cameraShake_) {
    const Ref<SceneMember> camera =
        useMainCamera_ ? Ref<SceneMember>(Camera::Main()) : Ref<SceneMember>(CurrentScene().FindWithTag(cameraTag_));
    if (camera) cameraShake_ = camera->GetComponent<CameraShake>();
  }
  if (cameraShake_) cameraShake_->Shake(shapeProperties_);
}

void CameraShakeFX::Stop() {
  if (cameraShake_) cameraShake_->Stop();
}

}  // namespace game
