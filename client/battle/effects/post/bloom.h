// Makes the bright parts of a camera's picture glow, by blurring them through ever smaller pictures. It glows wider and
// costs more than the bloom of `PostProcessing`.
//
//     Bloom:
//       data:
//         shader: shaders/bloom.shader
//         mode: Default              # or Exponential, Pow2: how the glow grows beyond the threshold
//         treshold: 0.8              # a brightness on the screen, from 0 to 1
//         radius: 4                  # each 1 doubles the width of the glow
//         intensity: 2
//         highQuality: false         # starts at the full resolution instead of half
//         antiFlicker: false
//         redShift: -80              # with greenShift and blueShift, tints the glow, in 255ths
//         tonemapIntensity: 1
//         sampleScaleMultiplier: 1
#pragma once

#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"

namespace game {

class Bloom final : public SceneComponent, public IImageEffect {
 public:
  static constexpr int MAX_ITERATIONS = 5;

  enum class Mode { Default, Exponential, Pow2 };
  friend constexpr const char* EnumNames(Mode) { return "Default Exponential Pow2"; }

  struct SettingsContainer {
    void Describe(Fields& fields);
    float ThresholdLinear() const;

    Bloom::Mode Mode = Bloom::Mode::Default;
    float Treshold = 1;
    float Radius = 4;
    float Intensity = 2;
    bool HighQuality = false;
    bool AntiFlicker = false;
    Vector3 Shift{-80, 40, 80};
    float TonemapIntensity = 1;
    float SampleScaleMultiplier = 1;
    Ref<game::Shader> Shader;
  };

  /// How a picture of some height is blurred.
  struct Pyramid {
    int IterationCount;
    /// Makes up for the rounding of the count, so that the glow grows smoothly with the radius.
    float SampleScale;
  };

  void Describe(Fields& fields) override;

  const SettingsContainer& Settings() const { return data_; }
  void SetSettings(const SettingsContainer& settings) { data_ = settings; }
  Pyramid PlanPyramid(int sourceHeight) const;

  /// Without a shader, the picture stays as it is.
  void OnImageFinished(RenderTarget& source, RenderTarget& destination) override;

 private:
  void OnDisabled() override { cachedMaterial_.reset(); }
  void PrepareMaterial(const Pyramid& pyramid);

  SettingsContainer data_;

  Owned<Material> cachedMaterial_;
};

}  // namespace game
