/*
 * Bundles several optional effects so that they can be started, queried and coloured as one. Play
 * starts the parts that are set, and IsPlaying is true while at least one of them runs.
 * SpawnEffectController starts its burst and camera shakes together, while GachaStartController
 * lets the shake and the haptic pulse follow after a delay.
 */
#include "client/menus/keys/key_reveal_effects.h"

#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/fx_controller.h"
#include "engine/assets/codecs.h"
#include "schemas/reward_keys.pb.h"

namespace game {

namespace {

constexpr double SECONDS_UNTIL_GATE_OPENS = 0.55;

// Null if the field isn't set, otherwise whatever instance the spawner has at the moment. Callers
// test the result before they use it.
FXController* GetSpawnedEffect(const Ref<FXControllerSpawner>& spawner) {
  return spawner ? spawner->TemplateInstance() : nullptr;
}

bool IsEffectPlaying(const IBasicEffect* effect) { return effect && effect->IsPlaying(); }

}  // namespace

void SpawnEffectController::Describe(Fields& fields) {
  fields.Add("spawnEffect", spawnEffect_);
  fields.Add("unitCameraShake", unit_.Shaker);
  fields.Add("unitCameraShake_prop", unit_.Properties);
  fields.Add("gateCameraShake", gate_.Shaker);
  fields.Add("gateCameraShake_prop", gate_.Properties);
  fields.Add("spawnCameraShake", spawn_.Shaker);
  fields.Add("spawnCameraShake_prop", spawn_.Properties);
  fields.Add("Play", &SpawnEffectController::Play);
}

void SpawnEffectController::Play() {
  if (FXController* effect = GetSpawnedEffect(spawnEffect_)) effect->Play();
  // A shake whose Shaker isn't set is skipped, even if its Properties are filled in.
  for (const Shake* shake : {&unit_, &gate_, &spawn_}) {
    if (shake->Shaker) shake->Shaker->Shake(shake->Properties);
  }
}

bool SpawnEffectController::IsPlaying() const {
  return IsEffectPlaying(GetSpawnedEffect(spawnEffect_)) || IsEffectPlaying(unit_.Shaker.Get()) ||
         IsEffectPlaying(gate_.Shaker.Get()) || IsEffectPlaying(spawn_.Shaker.Get());
}

void SpawnEffectController::SetEffectColor(Color color) {
  if (FXController* effect = GetSpawnedEffect(spawnEffect_)) effect->SetCurrentColor(color);
}

void GachaStartController::Describe(Fields& fields) {
  fields.Add("gachaKeyRevealEffect", gachaKeyRevealEffect_);
  fields.Add("doorDissolveEffect", doorDissolveEffect_);
  fields.Add("cameraShake", cameraShake_);
  fields.Add("intensity", intensity_);
  fields.Add("Play", &GachaStartController::Play);
}

void GachaStartController::InitializeGachaEffect(const core::GachaKey& key) {
  // Has to run before Play, which otherwise goes by the default and plays the key's effect. A
  // training key with a forge time of 0 gives false; one with a forge time of 60, or a key of
  // another type, gives true.
  shouldPlayKeyEffect_ = key.forgetime() != 0 || key.type() != core::Training;
}

void GachaStartController::Play() {
  if (FXController* effect = shouldPlayKeyEffect_ ? GetSpawnedEffect(gachaKeyRevealEffect_) : nullptr) effect->Play();
  if (doorDissolveEffect_) doorDissolveEffect_->Play();
  // The callback reads cameraShake_ and intensity_ when it runs, 0.55 seconds later, not when Play
  // is called.
  CallLater(SECONDS_UNTIL_GATE_OPENS, [this] {
    ShakeCamera();
    ExecuteHapticFeedback();
  });
}

bool GachaStartController::IsPlaying() const {
  // A key effect that Play leaves out doesn't count here either.
  return (shouldPlayKeyEffect_ && IsEffectPlaying(GetSpawnedEffect(gachaKeyRevealEffect_))) ||
         IsEffectPlaying(doorDissolveEffect_.Get()) || IsEffectPlaying(cameraShake_.Get());
}

void GachaStartController::SetKeyColor(Color color) {
  if (FXController* effect = GetSpawnedEffect(gachaKeyRevealEffect_)) effect->SetCurrentColor(color);
}

void GachaStartController::ShakeCamera() {
  if (cameraShake_) cameraShake_->Shake(0.075f, 0.25f);
}

}  // namespace game
