// Lowers the battle's resolution on a device that misses its frame rate, and raises it on one that keeps it. The next
// battle starts at the same level.
//
//     BattleGraphicsQualityManager:
//       sampleCount: 30
//       checkPerformanceFrameInterval: 30
//       currentRenderScaleIndex: 1         # the level that the camera has before any is applied
//       renderScales: [{scale: 0.7}, {scale: 1}, {scale: 1, antiAliasing: x4}]
//       changeQualityRules:
//       - {slowerOrFaster: Slower, percentageOfTargetFramerate: 0.9, framesPercentage: 0.5, qualityStepDelta: -1}
#pragma once

#include <limits>
#include <span>
#include <vector>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameCameraRenderTextureHandler;

struct RenderScaleSetting {
  enum class AntiAliasEnum { off, x2, x4, x8 };
  friend constexpr const char* EnumNames(AntiAliasEnum) { return "off x2 x4 x8"; }

  void Describe(Fields& fields);
  int Samples() const { return 1 << static_cast<int>(AntiAliasing); }

  Vector2 Scale{1};
  AntiAliasEnum AntiAliasing = AntiAliasEnum::off;
};

struct ChangeQualityRule {
  enum class SlowerOrFasterEnum { Slower, Faster };
  friend constexpr const char* EnumNames(SlowerOrFasterEnum) { return "Slower Faster"; }

  void Describe(Fields& fields);
  /// Whether enough of the frames are slower, or faster, than its share of the target frame rate.
  bool MeetsRequirements(std::span<const float> frameTimes) const;

  SlowerOrFasterEnum SlowerOrFaster = SlowerOrFasterEnum::Slower;
  float PercentageOfTargetFramerate = 1;
  float FramesPercentage = 0.5f;
  int QualityStepDelta = 0;
};

class BattleGraphicsQualityManager final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Applies the current level, and starts to measure anew.
  void UpdateRenderScale();

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnFrameBeginning();
  void Evaluate();

  int sampleCount_ = 30;
  std::vector<ChangeQualityRule> changeQualityRules_;
  int checkPerformanceFrameInterval_ = 30;
  std::vector<RenderScaleSetting> renderScales_;
  int currentRenderScaleIndex_ = 0;

  Ref<GameCameraRenderTextureHandler> handler_;
  std::vector<float> frameTimes_;
  size_t curSampleIndex_ = 0;
  bool samplesFilled_ = false;
  int framesDelay_ = 0;
  bool wasDrawn_ = false;  // the last frame
  int highestIndex_ = 0;   // that may still be tried in this battle
};

}  // namespace game
