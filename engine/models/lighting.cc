/*
 * Decides which light counts and writes it to the global shader properties. Enabled components
 * without a camera beside them go into a list that the whole app shares; its last entry lights the
 * scene, or the default day if it is empty. A component beside a camera stays out of the list. It
 * sets its own light before that camera renders, and the scene's light returns afterwards.
 */
#include "engine/models/lighting.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/rendering.h"
#include "engine/math/rotations.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

void SetLightGlobals(const LightSettings& light) {
  Properties& globals = Graphics::Current().Globals();
  globals.SetVector("_SunDirection", {light.SunDirection(), 0});
  globals.SetVector("_SunLight", {light.Sun, 0});
  globals.SetVector("_SkyLight", {light.Sky, 0});
  globals.SetVector("_BounceLight", {light.Bounce, 0});
  globals.SetVector("_RimLight", {light.Rim, 0});
  globals.SetColor("_FogColor", light.FogColor);
  // The second value is one over the depth of the fog: 74 to 174 gives 0.01. The lower limit keeps
  // it finite and positive if the end isn't beyond the start.
  globals.SetVector("_FogRange", {light.FogStart, 1 / std::max(light.FogEnd - light.FogStart, 0.01f), 0, 0});
  globals.SetFloat("_Vignette", light.Vignette);
}

/// The enabled components that light the whole scene.
struct SceneLights {
  static SceneLights& Current() { return App::Current().Global<SceneLights>(); }
  SceneLights() { SetLightGlobals(Day); }

  const LightSettings Day{};
  std::vector<const Lighting*> Enabled;
};

/// A camera may be in the middle of drawing with a light of its own.
void RefreshLightGlobals() { SetLightGlobals(Lighting::Current(Rendering::Current().CurrentCamera())); }

}  // namespace

// The turned forward axis is the way the rays go, so its opposite points to the sun. With both
// angles at 0 that is (0, 0, -1).
Vector3 LightSettings::SunDirection() const { return FromEulerAngles({SunAngles, 0}) * -WORLD_FORWARD; }

const LightSettings& Lighting::Current(const Camera* camera) {
  const SceneLights& lights = SceneLights::Current();
  const Ref<Lighting> own = camera ? camera->GetComponent<Lighting>() : nullptr;
  // A disabled component beside the camera falls through to the light of the scene.
  if (own && own->IsActiveAndEnabled()) return own->settings_;
  return lights.Enabled.empty() ? lights.Day : lights.Enabled.back()->settings_;
}

void Lighting::Describe(Fields& fields) {
  fields.Add("sunAngles", settings_.SunAngles);
  fields.Add("sun", settings_.Sun);
  fields.Add("sky", settings_.Sky);
  fields.Add("bounce", settings_.Bounce);
  fields.Add("rim", settings_.Rim);
  fields.Add("fogColor", settings_.FogColor);
  fields.Add("fogStart", settings_.FogStart);
  fields.Add("fogEnd", settings_.FogEnd);
  fields.Add("vignette", settings_.Vignette);
}

void Lighting::SetSettings(const LightSettings& settings) {
  settings_ = settings;
  OnFieldsAnimated();
}

void Lighting::OnFieldsAnimated() { RefreshLightGlobals(); }

void Lighting::OnBeforeRender(Camera&) { SetLightGlobals(settings_); }

void Lighting::OnAfterRender(Camera&) { SetLightGlobals(Current()); }

void Lighting::OnEnabled() {
  if (!GetComponent<Camera>()) SceneLights::Current().Enabled.push_back(this);
  RefreshLightGlobals();
}

void Lighting::OnDisabled() {
  // This finds nothing for a component beside a camera. Otherwise the last one still in the list
  // takes over.
  std::erase(SceneLights::Current().Enabled, this);
  RefreshLightGlobals();
}

}  // namespace game
