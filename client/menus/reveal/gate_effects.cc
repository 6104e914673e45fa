#include "client/menus/reveal/gate_effects.h"

#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/fx_controller.h"
#include "client/toolkit/displays/pass_on.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/graphic.h"
#include "engine/effects/particle_system.h"
#include "engine/models/model_renderer.h"
#include "schemas/reward_keys.pb.h"

namespace game {

namespace {

constexpr double SECONDS_UNTIL_GATE_OPENS = 0.55;
constexpr float LIGHT_FADE_SECONDS = 0.35f;

FXController* GetSpawnedEffect(const Ref<FXControllerSpawner>& spawner) {
  return spawner ? spawner->TemplateInstance() : nullptr;
}

bool IsEffectPlaying(const IBasicEffect* effect) { return effect && effect->IsPlaying(); }

Color WithAlpha(Color color, float alpha) { return {color.r, color.g, color.b, alpha}; }

}  // namespace

void ClipEffect::Play() {
  Stop();
  Owner().SetActive(true);
}

void ClipEffect::Stop() { Owner().SetActive(false); }

bool ClipEffect::IsPlaying() const {
  const Ref<ClipPlayer> player = GetComponent<ClipPlayer>();
  return Owner().IsActive() && player && player->IsPlaying();
}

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
  fields.Add("opening", opening_);
  fields.Add("Play", &GachaStartController::Play);
}

void GachaStartController::InitializeGachaEffect(const Shared<core::GachaKey>& key) {
  shouldPlayKeyEffect_ = key && (key->forgetime() != 0 || key->type() != core::Training);
  const FXController* effect = GetSpawnedEffect(gachaKeyRevealEffect_);
  if (!shouldPlayKeyEffect_ || !effect) return;
  PassOn(key, *effect);
}

void GachaStartController::Play() {
  if (FXController* effect = shouldPlayKeyEffect_ ? GetSpawnedEffect(gachaKeyRevealEffect_) : nullptr) effect->Play();
  if (doorDissolveEffect_) doorDissolveEffect_->Play();
  opening_.Raise();
  CallLater(SECONDS_UNTIL_GATE_OPENS, [this] {
    ShakeCamera();
    ExecuteHapticFeedback();
  });
}

bool GachaStartController::IsPlaying() const {
  return (shouldPlayKeyEffect_ && IsEffectPlaying(GetSpawnedEffect(gachaKeyRevealEffect_))) ||
         IsEffectPlaying(doorDissolveEffect_.Get()) || IsEffectPlaying(cameraShake_.Get());
}

void GachaStartController::SetKeyColor(Color color) {
  if (FXController* effect = GetSpawnedEffect(gachaKeyRevealEffect_)) effect->SetCurrentColor(color);
}

void GachaStartController::ShakeCamera() {
  if (cameraShake_) cameraShake_->Shake(0.075f, 0.25f);
}

void GateLight::Describe(Fields& fields) {
  fields.Add("houseStyles", houseStyles_);
  fields.Add("neutralColor", neutralColor_);
  fields.Add("doorway", doorway_);
  fields.Add("particles", particles_);
  fields.Add("graphics", graphics_);
}

void GateLight::Shine(core::House house) {
  const HouseStyle* style = houseStyles_->GetEntry(house);
  const Color target = style ? style->HouseColors.PrimaryColor : neutralColor_;
  fade_.Stop();
  fade_ = Start(TinyTween::Tween(LIGHT_FADE_SECONDS,
                                 [this, from = color_, target](float t) { SetColor(Lerp(from, target, t)); }));
}

void GateLight::SetColor(Color color) {
  color_ = color;
  // Bright enough to stay a light.
  doorway_->SetTint(Lerp(color, WHITE, 0.65f));
  for (const Ref<ParticleSystem>& system : particles_) {
    system->SetStartColor(WithAlpha(color, system->StartColor().a));
    for (Particle& particle : system->Particles()) particle.StartColor = system->StartColor();
  }
  for (const Ref<Graphic>& graphic : graphics_) graphic->SetColor(WithAlpha(color, graphic->GetColor().a));
}

}  // namespace game
