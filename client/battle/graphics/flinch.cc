#include "client/battle/graphics/flinch.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

constexpr float RECOIL_SECONDS = 0.05f;
constexpr float RECOVERY_SECONDS = 0.2f;
/// Among many enemies, it would never stand upright otherwise.
constexpr float REST_SECONDS = 0.35f;
/// At full strength: metres backwards, and degrees.
constexpr float WAY = 0.4f;
constexpr float TILT = 20;
/// The share of its health that throws a unit back as far as it goes. A scratch still shows.
constexpr float HEAVY_LOSS = 0.15f;
constexpr float LEAST_STRENGTH = 0.3f;

}  // namespace

void Flinch::Describe(Fields& fields) { fields.Add("model", model_); }

void Flinch::SetHealth(Fixed health, bool hide) {
  const float loss = std::exchange(health_, static_cast<float>(health)) - health_;
  const double now = Time().GameTime();
  if (loss <= 0 || hide || now < nextTime_) return;
  nextTime_ = now + RECOIL_SECONDS + RECOVERY_SECONDS + REST_SECONDS;
  strength_ = std::clamp(loss / HEAVY_LOSS, LEAST_STRENGTH, 1.0f);
  age_ = 0;
  SetEnabled(true);
  OnFrame();  // the engine calls it only from the next frame on
}

void Flinch::DestroyStarted() {
  Pose(0);
  SetEnabled(false);
  nextTime_ = std::numeric_limits<double>::infinity();  // its last loss of health is still to come
}

void Flinch::OnFrame() {
  if (strength_ <= 0 || !model_) return SetEnabled(false);  // until it is hit
  age_ += Time().DeltaTime();
  const float recovery = std::clamp((age_ - RECOIL_SECONDS) / RECOVERY_SECONDS, 0.0f, 1.0f);
  const float amount = std::min(age_ / RECOIL_SECONDS, 1.0f) * (1 - recovery * recovery * (3 - 2 * recovery));
  Pose(amount * strength_);
  if (recovery >= 1) strength_ = 0;
}

void Flinch::Pose(float amount) {
  if (!model_) return;
  Transform& transform = model_->GetTransform();
  transform.SetLocalPosition({0, 0, -WAY * amount});
  transform.SetLocalEulerAngles({-TILT * amount, 0, 0});
}

}  // namespace game
