#include "client/battle/scene/scene_description.h"

#include <algorithm>
#include <utility>

#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/texture.h"

namespace game {

namespace {

constexpr PropertyId CLOUD_SHADOWS = "CLOUD_SHADOWS";
constexpr PropertyId CLOUD_TEXTURE = "_LightTextureClouds";
/// Most scenes tint nothing, and then the shaders save the work.
constexpr PropertyId TINTED_AMBIENT = "TINTED_AMBIENT";

struct FillSide {
  const char* Field;
  PropertyId Global;
};
constexpr FillSide FILL_SIDES[] = {{"front", "ZozizSSH_Front"}, {"back", "ZozizSSH_Back"}, {"left", "ZozizSSH_Left"},
                                   {"right", "ZozizSSH_Right"}, {"up", "ZozizSSH_Up"},     {"down", "ZozizSSH_Down"}};

struct DescriptionInForce {
  static Ref<SceneDescription>& Current() { return App::Current().Global<DescriptionInForce>().Description; }

  Ref<SceneDescription> Description;
};

}  // namespace

void SceneDescription::Describe(Fields& fields) {
  fields.Add("ambientColor", ambientColor_);
  fields.Add("cloudShadow", cloudShadow_);
  fields.Add("cloudParams", cloudParams_);
  fields.Add("bloomSettings", bloomSettings_);
  for (size_t i = 0; i < fillColors_.size(); ++i) fields.Add(FILL_SIDES[i].Field, fillColors_[i]);
}

void SceneDescription::UpdateSettings() {
  Properties& globals = Graphics::Current().Globals();
  globals.SetKeyword(CLOUD_SHADOWS, static_cast<bool>(cloudShadow_));
  globals.SetTexture(CLOUD_TEXTURE, cloudShadow_);
  globals.SetVector("_CloudParams", cloudParams_);

  globals.SetKeyword(TINTED_AMBIENT, ambientColor_ != WHITE || std::ranges::count(fillColors_, WHITE) < 6);
  globals.SetColor("ZozizAmbientColor", ambientColor_);
  for (size_t i = 0; i < fillColors_.size(); ++i) globals.SetColor(FILL_SIDES[i].Global, fillColors_[i]);
  UpdateBloom();
  DescriptionInForce::Current() = this;
}

void SceneDescription::UpdateBloom() const {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Ref<Bloom> bloom = camera->GetComponent<Bloom>();
  if (bloomSettings_.Shader && GameSettings::Get<PostEffectsSetting>().PostEffectsEnabled()) {
    (bloom ? bloom : camera->Owner().AddComponent<Bloom>())->SetSettings(bloomSettings_);
  } else if (bloom) {
    bloom->DestroyImmediate();
  }
}

void SceneDescription::OnCreated() {
  previous_ = DescriptionInForce::Current();
  UpdateSettings();
}

void SceneDescription::OnDestroyed() {
  if (DescriptionInForce::Current().Get() != this) return;
  if (previous_) return previous_->UpdateSettings();

  Properties& globals = Graphics::Current().Globals();
  globals.SetKeyword(CLOUD_SHADOWS, false);
  globals.SetKeyword(TINTED_AMBIENT, false);
  globals.Remove(CLOUD_TEXTURE);
}

}  // namespace game
