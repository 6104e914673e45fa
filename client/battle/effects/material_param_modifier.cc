#include "client/battle/effects/material_param_modifier.h"

#include <cmath>

#include "base/log.h"
#include "client/battle/effects/material_uniforms.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/graphics/renderer.h"
#include "engine/math/scalars.h"
#include "engine/models/lighting.h"

namespace game {

void MaterialParamModifier::Describe(Fields& fields) {
  fields.Add("curve", curve_);
  fields.Add("playOnAwake", playOnAwake_);
  fields.Add("progressVisualiser", progressVisualiser_);
  fields.Add("resetInstantly", resetInstantly_);
  fields.Add("resetAfterOne", resetAfterOne_);
  fields.Add("keepLastValue", keepLastValue_);
  fields.Add("paramName", paramName_);
  fields.Add("overWriteRender", overWriteRender_);
  fields.Add("cull", state_.Culls);
  fields.Add("sourceBlend", state_.Source);
  fields.Add("destinationBlend", state_.Destination);
  fields.Add("zTest", state_.DepthTest);
  fields.Add("zWrite", state_.WritesDepth);
  fields.Add("renderQueue", renderQueue_);
  fields.Add("keywords", keywords_);
  fields.Add("Play", static_cast<void (MaterialParamModifier::*)()>(&MaterialParamModifier::Play));
}

void MaterialParamModifier::OnCreated() {
  const Ref<Renderer> renderer = GetComponent<Renderer>();
  UpdateMaterial(renderer && renderer->SharedMaterial() ? &renderer->OwnMaterial() : nullptr);
}

void MaterialParamModifier::OnDisabled() {
  // Deactivation stops the routine, whose colour would otherwise stay for good.
  if (isAnimating_ && !Owner().IsActive()) EndAnimation();
}

void MaterialParamModifier::UpdateMaterial(Ref<Material> material) {
  mat_ = std::move(material);
  if (!mat_) {
    Log::Error("Missing material");
    return SetEnabled(false);
  }
  originalVal_ = mat_->GetColor(MaterialUniforms::UnitHighlight);
  if (overWriteRender_) OverwriteRenderState();

  if (progressVisualiser_) {
    if (const Ref<Renderer> renderer = GetComponent<Renderer>()) renderer->SetSharedMaterial(mat_);
    SetProgress(0);
  } else if (playOnAwake_) {
    Play();
  }
}

void MaterialParamModifier::OverwriteRenderState() {
  mat_->SetState(state_);
  mat_->SetQueue(renderQueue_);
  for (const std::string& keyword : keywords_) mat_->Values().SetKeyword(keyword, true);
}

void MaterialParamModifier::SetProgress(float progress) {
  if (!progressVisualiser_) return;
  IProgressVisualizer::SetProgress(progress >= 1 && resetAfterOne_ ? 0 : progress);
  if (mat_ && mat_->HasProperty(paramName_)) mat_->Values().SetFloat(paramName_, curve_.Evaluate(Progress()));
}

void MaterialParamModifier::Play(Highlight::Type type) {
  color_ = Highlight::GetHilightColor(type);
  Play(false);
}

void MaterialParamModifier::Play(bool reversed) {
  if (!Owner().IsActive()) return;
  if (!mat_) return Log::Warning("[MaterialParamModifier] No material on renderer: {}", Owner().Name());
  if (progressVisualiser_ || (isAnimating_ && !resetInstantly_)) return;
  StopAllRoutines();
  isAnimating_ = true;
  Start(Animate(reversed));
}

Routine MaterialParamModifier::Animate(bool reversed) {
  // The step follows from the clock, so that slow frames don't stretch the highlight.
  const double start = Time().GameTime();
  const auto countSteps = [](double seconds) { return std::floor(static_cast<float>(seconds) / STEP + 1e-3f); };
  const float length = curve_.EndTime();
  for (float step = 0; step < countSteps(length); step = countSteps(Time().GameTime() - start)) {
    color_.a = Clamp01(curve_.Evaluate(step * STEP - (reversed ? length : 0)));
    if (mat_) mat_->Values().SetColor(MaterialUniforms::UnitHighlight, color_);
    co_await NextFrame();
  }
  EndAnimation();
}

void MaterialParamModifier::EndAnimation() {
  if (mat_ && !keepLastValue_) mat_->Values().SetColor(MaterialUniforms::UnitHighlight, originalVal_);
  isAnimating_ = false;
}

void LightModifier::Describe(Fields& fields) {
  fields.Add("timeline", timeline_);
  fields.Add("looping", looping_);
  fields.Add("useProgress", useProgress_);
  fields.Add("Play", &LightModifier::Play);
}

void LightModifier::OnStart() {
  light_ = GetComponent<Lighting>();
  if (light_) fullSun_ = light_->Settings().Sun;
  Play();
}

void LightModifier::Play() { startTime_ = Time().TimeSinceSceneLoad(); }

void LightModifier::OnFrame() {
  if (!light_) return;
  const double now = Time().TimeSinceSceneLoad();
  const double time = looping_ && timeline_.EndTime() > 0 ? std::fmod(now, timeline_.EndTime()) : now - startTime_;
  LightSettings settings = light_->Settings();
  settings.Sun = fullSun_ * timeline_.Evaluate(static_cast<float>(time)) * (useProgress_ ? Progress() : 1);
  light_->SetSettings(settings);
}

}  // namespace game
