// Components beside a camera that make a texture for other shaders to read.
#pragma once

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/render_target.h"

namespace game {

/// A target that is made at its first use.
///
///     {width: 256, height: 256, depth: 24}
///     {resolutionType: Relative, width: 0.5, height: 0.5}   # shares of the screen, and at most all of it
///     {width: 256, deviceScreenRatio: true}                 # with the screen's shape
class RenderTextureHandler {
 public:
  enum class EResolutionType { Absolute, Relative };
  friend constexpr const char* EnumNames(EResolutionType) { return "Absolute Relative"; }

  struct Settings {
    void Describe(Fields& fields);

    EResolutionType ResolutionType = EResolutionType::Absolute;
    bool DeviceScreenRatio = false;
    float Width = 256;
    float Height = 256;
    int Depth = 0;
  };

  /// Null if the width or the height is 0.
  RenderTarget* RT();
  void Clear() { renderTexture_.reset(); }

  Settings Wanted;

 private:
  Owned<RenderTarget> renderTexture_;
};

/// Makes a camera draw the global texture of that name. The keyword tells shaders whether there is one.
void DrawIntoGlobalTexture(Camera& camera, RenderTarget* target, Color background, PropertyId name, PropertyId keyword);

/// Its camera draws the global texture `_DistortMask`, whose red and green push the pixels of `PostProcessing` aside.
///
///     DistortController: {renderTextureHandler: {width: 256, deviceScreenRatio: true}, replacementShader: ~}
class DistortController final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

  void SetActive(bool activate);

 private:
  void OnStart() override;
  void OnDestroyed() override;

  Ref<Shader> replacementShader_;
  RenderTextureHandler renderTextureHandler_;

  Owned<Material> replacement_;
};

/// Beside a camera, hides the layer of distorting objects from it. Anywhere else, puts its object on that layer.
///
///     DistortCullingMask: {}
class DistortCullingMask final : public SceneBehaviourCached {
 public:
  static constexpr int DISTORT_MASK_LAYER = 30;

 private:
  void OnCreated() override;
};

}  // namespace game
