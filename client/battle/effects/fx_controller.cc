#include "client/battle/effects/fx_controller.h"

#include <algorithm>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_source.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void FXProperties::Describe(Fields& fields) {
  fields.Add("playOnAwake", PlayOnAwake);
  fields.Add("destroyOnEnd", DestroyOnEnd);
  fields.Add("destroyDelay", DestroyDelay);
  fields.Add("playDelay", PlayDelay);
  fields.Add("color", Color);
}

void FXController::Describe(Fields& fields) {
  fields.Add("endEffect", endEffect_);
  fields.Add("properties", properties_);
  fields.Add("Play", &FXController::Play);
  fields.Add("Stop", &FXController::Stop);
  fields.Add("StopAllEmitters", &FXController::StopAllEmitters);
  fields.Add("SetCurrentColor", &FXController::SetCurrentColor);
}

const std::vector<Ref<IBasicEffect>>& FXController::BasicEffects() const {
  if (!basicEffects_) {
    basicEffects_ = GetComponentsInChildren<IBasicEffect>(Inactive::Include);
    std::erase_if(*basicEffects_, [this](const Ref<IBasicEffect>& effect) { return effect.Get() == this; });
  }
  return *basicEffects_;
}

const std::vector<Ref<ParticleSystem>>& FXController::Emitters() const {
  if (!emitters_) emitters_ = GetComponentsInChildren<ParticleSystem>(Inactive::Include);
  return *emitters_;
}

void FXController::OnEnabled() {
  for (const Ref<ParticleSystem>& emitter : Emitters()) {
    if (emitter) emitter->Settings().StartDelay += properties_.PlayDelay;
  }
  if (endEffect_) {
    endEffect_->Settings().IsLooping = false;
    endEffect_->Stop();  // it would play as soon as it is enabled
  }
  audioSource_ = GetComponent<AudioSource>();
  UpdateColor();
  properties_.PlayOnAwake ? Play() : StopAllEmitters();
}

void FXController::SetCurrentColor(Color color) {
  properties_.Color = color;
  UpdateColor();
}

void FXController::UpdateColor() {
  for (const Ref<ParticleSystem>& emitter : Emitters()) {
    const Ref<ColorizableFX> colorizable = emitter ? emitter->GetComponent<ColorizableFX>() : nullptr;
    if (colorizable) colorizable->SetCurrentColor(properties_.Color);
  }
}

void FXController::Play() {
  if (audioSource_) audioSource_->Play();
  for (const Ref<ParticleSystem>& emitter : Emitters()) {
    if (!emitter || emitter.Get() == endEffect_.Get()) continue;
    emitter->Play();
    // A system plays those below it too.
    if (endEffect_ && endEffect_->Owner().IsInside(emitter->Owner())) endEffect_->Stop();
  }
  for (const Ref<IBasicEffect>& effect : BasicEffects()) {
    if (effect) effect->Play();
  }
}

void FXController::StopAllEmitters() {
  for (const Ref<ParticleSystem>& emitter : Emitters()) {
    if (emitter && emitter.Get() != endEffect_.Get()) emitter->Stop();
  }
  for (const Ref<IBasicEffect>& effect : BasicEffects()) {
    if (effect) effect->Stop();
  }
}

void FXController::Stop() {
  if (!IsEnabled()) return;
  StopAllEmitters();
  if (endEffect_) endEffect_->Play();
  if (!properties_.DestroyOnEnd) return;

  const float endSeconds = endEffect_ ? endEffect_->Settings().StartDelay + endEffect_->Settings().Duration : 0;
  Owner().Destroy(std::max(properties_.DestroyDelay, endSeconds));
}

bool FXController::IsPlaying() const {
  const auto plays = [](const auto& part) { return part && part->IsPlaying(); };
  return IsEnabled() && (std::ranges::any_of(Emitters(), plays) || std::ranges::any_of(BasicEffects(), plays));
}

void FXController::SetSkinnedMesh(const Ref<IMeshSurface>& renderer) {
  if (!renderer) return;
  for (const Ref<ParticleSystem>& emitter : Emitters()) {
    if (emitter && emitter->Settings().Shape.Form == EmitterShape::Kind::Mesh)
      emitter->Settings().Shape.Surface = renderer;
  }
}

void ColorizableFX::Describe(Fields& fields) { fields.Add("SetCurrentColor", &ColorizableFX::SetCurrentColor); }

Color ColorizableFX::CurrentColor() const { return GetParticleSystem()->StartColor(); }

void ColorizableFX::SetCurrentColor(Color color) { GetParticleSystem()->SetStartColor(color); }

void FXControllerSpawner::Describe(Fields& fields) {
  fields.Add("template", template_);
  fields.Add("templateInstance", templateInstance_);
}

FXController* FXControllerSpawner::TemplateInstance() {
  UpdateInstance();
  return templateInstance_.Get();
}

void FXControllerSpawner::UpdateInstance() {
  if (templateInstance_) return;
  if (!template_) return Log::Error("[FXControllerSpawner] m_Template is null");
  if (!template_->GetComponent<FXController>()) {
    return Log::Error("[FXControllerSpawner] m_Template has no FXController component");
  }

  const Ref<SceneObject> instance = Instantiate(*std::exchange(template_, {}), &Owner());
  templateInstance_ = instance->GetComponent<FXController>();
  for (const Ref<Transform>& part : instance->GetComponentsInChildren<Transform>(Inactive::Include)) {
    part->Owner().SetLayer(Owner().Layer());
  }
  instance->GetTransform().SetLocalPosition(Vector3(0));
  if (!ViewItem()) return;
  for (const auto& part : instance->GetComponentsInChildren<IViewItemInteractor>(Inactive::Include)) {
    part->SetViewItem(ViewItem());
  }
}

void FXGraphicsDestructor::Describe(Fields& fields) { fields.Add("onDestructEvent", onDestructEvent_); }

void FXGraphicsDestructor::DestroyGraphic() {
  // First, so that an error in a handler doesn't leave the graphic behind.
  const Ref<IDelayedDeath> delayed = GetComponent<IDelayedDeath>();
  DestroyEffectHolder(*this, delayed ? std::max(delayed->GetDelay(), 0.0f) : 0);
  onDestructEvent_.Raise();
}

void FXGraphicsDestructor::DestroyGraphicImmediate() { DestroyEffectHolder(*this); }

void DestroyEffectHolder(const SceneComponent& component, double delay) {
  SceneObject& object = component.Owner();
  (object.Parent() ? *object.Parent() : object).Destroy(delay);
}

}  // namespace game
