#include "client/battle/effects/special_effect_beam.h"

#include <algorithm>

#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/view/game_view_item.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"

namespace game {

void SpecialEffectBeam::Describe(Fields& fields) {
  fields.Add("beamTransform", beamTransform_);
  fields.Add("beamSceneObject", beamSceneObject_);
  fields.Add("systems", systems_);
  fields.Add("startColor", startColor_);
  fields.Add("endColor", endColor_);
  fields.Add("time", time_);
  fields.Add("minDist", minDist_);
  fields.Add("maxDist", maxDist_);
  fields.Add("fireAnimation", fireAnimation_);
  fields.Add("particleMaterial", particleMaterial_);
}

void SpecialEffectBeam::OnCreated() {
  for (const Ref<ParticleSystem>& system : systems_) {
    if (!system) continue;
    if (!particleMaterial_ && system->SharedMaterial()) particleMaterial_ = &system->OwnMaterial();
    system->SetSharedMaterial(particleMaterial_);
  }
}

void SpecialEffectBeam::OnFrame() {
  const auto* engine = ViewItem() ? ViewItem()->TryGetInterpolator<ZozizEngineInterpolator>() : nullptr;
  engine && engine->ImpactPoint() ? ReachTo(ToVector3(*engine->ImpactPoint())) : SetValue(false);
}

void SpecialEffectBeam::ReachTo(Vector3 impactPoint) {
  if (beamTransform_) {
    const float length = std::min(std::max(glm::distance(beamTransform_->Position(), impactPoint), minDist_), maxDist_);
    beamTransform_->SetLocalScale({1, 1 + length, 1});
  }
  SetValue(true);
  const auto share = static_cast<float>(Time().GameTime() - startTime_) / time_;
  if (particleMaterial_) particleMaterial_->Values().SetColor(MAIN_COLOR, Lerp(startColor_, endColor_, share));
}

void SpecialEffectBeam::SetValue(bool isOn) {
  if (std::exchange(isOn_, isOn) != isOn) {
    if (beamSceneObject_) beamSceneObject_->SetActive(isOn);
    startTime_ = Time().GameTime();
  }
  if (!fireAnimation_ || fireAnimation_->IsPlaying() == isOn) return;
  isOn ? fireAnimation_->PlayDefault() : fireAnimation_->Stop();
}

}  // namespace game
