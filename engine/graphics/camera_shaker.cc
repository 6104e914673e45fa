#include "engine/graphics/camera_shaker.h"

#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/noise.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

/// The noise repeats after this distance. Wrapping keeps the shake smooth after hours, when a float would be too
/// coarse.
constexpr double NOISE_PERIOD = 289;

}  // namespace

void CameraShaker::Describe(Fields& fields) {
  fields.Add("shakeTransform", shakeTransform_);
  fields.Add("shakeSpeed", shakeSpeed_);
  fields.Add("shakeRampdownSpeed", shakeRampdownSpeed_);
  fields.Add("shakeAxisMultiplier", shakeAxisMultiplier_);
  fields.Add("shakeIntensity", shakeIntensity_);
  fields.Add("Shake", &CameraShaker::Shake);
}

void CameraShaker::Shake(float intensity) { shakeIntensity_ = Clamp01(shakeIntensity_ + intensity); }

void CameraShaker::OnCreated() {
  if (!shakeTransform_) shakeTransform_ = &GetTransform();
}

void CameraShaker::OnLateFrame() {
  Vector3 offset(0);
  if (shakeIntensity_ > 0) {
    const auto x = static_cast<float>(std::fmod(Time().GameTime() * shakeSpeed_, NOISE_PERIOD));
    const Vector2 noise(PerlinNoise(x, 0), PerlinNoise(x, 0.5f));
    offset = {(noise * 2.0f - 1.0f) * shakeAxisMultiplier_ * shakeIntensity_, 0};
    shakeIntensity_ = MoveTowards(shakeIntensity_, 0, shakeRampdownSpeed_ * Time().DeltaTime());
  }
  if (shakeTransform_ && shakeTransform_->LocalPosition() != offset) shakeTransform_->SetLocalPosition(offset);
}

}  // namespace game
