#include "client/battle/effects/special_effect_emitters.h"

#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/math/scalars.h"

namespace game {

int EmissionCounter::TakeDue(float seconds) {
  const float owed = Count * seconds + Remainder;
  const int due = RoundToInt(owed);
  Remainder = owed - static_cast<float>(due);
  return due;
}

void SpecialEffectDensify::Describe(Fields& fields) {
  fields.Add("rotationMin", rotationMin_);
  fields.Add("rotationMax", rotationMax_);
  fields.Add("emissionRate", emissionRate_);
}

void SpecialEffectDensify::OnFixedStep() {
  const double length = emissionRate_.EndTime();
  counter_.Count =
      emissionRate_.Evaluate(length > 0 ? static_cast<float>(std::fmod(Time().TimeSinceSceneLoad(), length)) : 0);
}

void SpecialEffectDensify::OnFrame() {
  if (!GetParticleSystem()) return;
  for (int due = counter_.TakeDue(Time().DeltaTime()); due > 0; --due) {
    GetParticleSystem()->EmitWith(1, {.AxisOfRotation = glm::mix(rotationMin_, rotationMax_, Random().Value())});
  }
}

void SpecialEffectMine::Describe(Fields& fields) {
  fields.Add("spark", spark_);
  fields.Add("blink", blink_);
  fields.Add("Exploding", &SpecialEffectMine::Exploding);
  fields.Add("Triggered", &SpecialEffectMine::Triggered);
}

void SpecialEffectMine::Exploding() {
  if (spark_) spark_->Play();
}

void SpecialEffectMine::Triggered() {
  if (!blink_) return;
  blink_->Settings().Lifetime = 0.5f;
  blink_->Settings().Rate = 2;
}

void SpecialEffectProgressSpawner::Describe(Fields& fields) {
  fields.Add("emissionRate", emissionRate_);
  fields.Add("normalizedTime", normalizedTime_);
  fields.Add("normalizationValue", normalizationValue_);
}

void SpecialEffectProgressSpawner::OnFixedStep() {
  counter_.Count =
      emissionRate_.Evaluate(Progress() * (normalizedTime_ ? normalizationValue_ : emissionRate_.EndTime()));
}

void SpecialEffectProgressSpawner::OnFrame() {
  const int due = counter_.TakeDue(Time().DeltaTime());
  if (due > 0 && GetParticleSystem()) GetParticleSystem()->Emit(due);
}

}  // namespace game
