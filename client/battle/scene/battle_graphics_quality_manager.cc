/*
 * Measures how long drawn frames take and moves along the list of render scales to suit.
 * `OnFrameBeginning` notes whether a frame is drawn, `OnFrame` puts its time into a ring, and once
 * that is full, `Evaluate` checks the rules at intervals. A change of level starts the ring anew
 * and is saved in the device's settings.
 */
#include "client/battle/scene/battle_graphics_quality_manager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "client/battle/scene/render_scale.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/device/device.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/graphics/screen.h"
#include "engine/math/scalars.h"

namespace game {

namespace {

/// A single long frame, as after loading, counts as this.
constexpr float LONGEST_SAMPLE = 0.1f;
constexpr int DEFAULT_TARGET_FRAME_RATE = 60;

}  // namespace

void RenderScaleSetting::Describe(Fields& fields) {
  fields.Add("scale", Scale);
  fields.Add("antiAliasing", AntiAliasing);
}

void ChangeQualityRule::Describe(Fields& fields) {
  fields.Add("slowerOrFaster", SlowerOrFaster);
  fields.Add("percentageOfTargetFramerate", PercentageOfTargetFramerate);
  fields.Add("framesPercentage", FramesPercentage);
  fields.Add("qualityStepDelta", QualityStepDelta);
}

bool ChangeQualityRule::MeetsRequirements(std::span<const float> frameTimes) const {
  const int target = CurrentScreen().TargetFrameRate();
  const auto rate = static_cast<float>(target < 1 ? DEFAULT_TARGET_FRAME_RATE : target);
  // With a target of 60 and a share of 0.9, frames are compared with 1/54 of a second, about 18.5
  // ms. The lower limit of 1 avoids a division by zero for a tiny share.
  const float threshold = 1 / static_cast<float>(std::max(RoundToInt(PercentageOfTargetFramerate * rate), 1));

  const auto count = std::ranges::count_if(frameTimes, [&](float seconds) {
    return SlowerOrFaster == SlowerOrFasterEnum::Slower ? seconds > threshold : seconds < threshold;
  });
  // With 30 samples and a share of 0.5, 15 matching frames are enough. `OnStart` gives the ring at
  // least one element, so the divisor isn't zero.
  return static_cast<float>(count) / static_cast<float>(frameTimes.size()) >= FramesPercentage;
}

void BattleGraphicsQualityManager::Describe(Fields& fields) {
  fields.Add("sampleCount", sampleCount_);
  fields.Add("changeQualityRules", changeQualityRules_);
  fields.Add("checkPerformanceFrameInterval", checkPerformanceFrameInterval_);
  fields.Add("renderScales", renderScales_);
  fields.Add("currentRenderScaleIndex", currentRenderScaleIndex_);
}

void BattleGraphicsQualityManager::OnStart() {
  const Ref<Camera> camera = Camera::Main();
  handler_ = camera ? camera->GetComponent<GameCameraRenderTextureHandler>() : nullptr;
  if (!handler_ || renderScales_.empty()) return SetEnabled(false);

  frameTimes_.resize(static_cast<size_t>(std::max(sampleCount_, 1)));
  highestIndex_ = static_cast<int>(renderScales_.size()) - 1;
  Rendering::Current().FrameBeginning.Subscribe<&BattleGraphicsQualityManager::OnFrameBeginning>(this);

  const int stored = App::Current().GetDevice().Settings().GetInt(RENDER_SCALING_INDEX_PREFS_KEY, -1);
  // A saved index may lie beyond the present list: with three levels, 5 becomes 2.
  currentRenderScaleIndex_ = std::clamp(stored == -1 ? currentRenderScaleIndex_ : stored, 0, highestIndex_);
  if (stored != -1) UpdateRenderScale();
}

void BattleGraphicsQualityManager::UpdateRenderScale() {
  const RenderScaleSetting& level = renderScales_.at(static_cast<size_t>(currentRenderScaleIndex_));
  handler_->SetRenderScaling(level.Scale);
  handler_->SetAntiAlias(level.Samples());
  // The old times were measured at another level, so they mustn't count towards the next decision.
  samplesFilled_ = false;
  curSampleIndex_ = 0;
}

void BattleGraphicsQualityManager::OnFrameBeginning() { wasDrawn_ = Graphics::Current().IsDrawing(); }

void BattleGraphicsQualityManager::OnFrame() {
  // A skipped frame, as in a minimised window, says nothing about the device.
  if (!std::exchange(wasDrawn_, false)) return;

  frameTimes_[curSampleIndex_] = std::min(Time().UnscaledDeltaTime(), LONGEST_SAMPLE);
  curSampleIndex_ = (curSampleIndex_ + 1) % frameTimes_.size();
  // The index is back at 0 just after the last slot was written, so from then on each slot holds a
  // real time.
  samplesFilled_ |= curSampleIndex_ == 0;
  // The countdown stands still until the ring is full. With 30 samples and an interval of 30, the
  // first check comes at the 30th sample, but after a change of level it takes 59: the 30th fills
  // the ring and is also the first to count down.
  if (!samplesFilled_ || --framesDelay_ > 0) return;

  framesDelay_ = checkPerformanceFrameInterval_;
  Evaluate();
}

void BattleGraphicsQualityManager::Evaluate() {
  int delta = 0;
  for (const ChangeQualityRule& rule : changeQualityRules_) {
    // The largest step wins, whatever its direction, and the earlier rule wins among equals. A
    // rule with a step of 0 is never tested.
    if (std::abs(rule.QualityStepDelta) > std::abs(delta) && rule.MeetsRequirements(frameTimes_)) {
      delta = rule.QualityStepDelta;
    }
  }
  const int index = std::clamp(currentRenderScaleIndex_ + delta, 0, highestIndex_);
  // At the lowest level a step down ends here, which keeps `highestIndex_` from falling to -1.
  if (index == currentRenderScaleIndex_) return;

  // A level that was too slow isn't tried again. The device would otherwise switch back and forth for the whole battle.
  if (delta < 0) highestIndex_ = currentRenderScaleIndex_ - 1;
  currentRenderScaleIndex_ = index;
  UpdateRenderScale();
  App::Current().GetDevice().Settings().SetInt(RENDER_SCALING_INDEX_PREFS_KEY, index);
}

}  // namespace game
