// Components that make wired calls at set points. Entries stand in the order of their times; one that is out of order
// holds back those after it.
#pragma once

#include <optional>
#include <vector>

#include "client/battle/view/visualizers.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

///     {time: 0.5, invoke: [Sparks.Play]}
struct SpecialEffect {
  void Describe(Fields& fields);

  float Time = 0;
  WiredEvent<> Invoke;
};

/// Runs on real time. After its last entry and the `loopDelay` it starts again, or stops.
///
///     SpecialEffectsTimeline:
///       playOnAwake: true
///       looping: true
///       loopDelay: 1
///       delayOnFrameStall: true   # a long frame counts as one of 75 ms
///       timeline: [{time: 0, invoke: [Flash.Play]}, {time: 0.5, invoke: [Smoke.Play]}]
class SpecialEffectsTimeline final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Play() { shouldPlay_ = true; }
  /// Its time goes on, so `Play` catches up.
  void Pause() { shouldPlay_ = false; }
  /// From the start, without looping. Entries at 0 fire inside the call.
  void PlayOnce();
  void ResetTimeLine();

 private:
  void OnCreated() override { shouldPlay_ = playOnAwake_; }
  void OnStart() override;
  void OnLateFrame() override;
  void FireDueEntries();

  bool playOnAwake_ = false;
  bool looping_ = false;
  float loopDelay_ = 1;
  bool delayOnFrameStall_ = false;
  std::vector<SpecialEffect> timeline_;

  bool shouldPlay_ = false;
  bool fired_ = false;
  std::optional<double> currentStart_;
  size_t index_ = 0;
};

/// Runs on a progress from 0 to 1, and starts again when that drops by more than 0.1. Its children are active while the
/// owner attacks.
///
///     SpecialEffectsProgressTimeline:
///       timeline: [{time: 0.8, invoke: [Glow.Play]}]
///       onReset: {invoke: [Glow.Stop]}
class SpecialEffectsProgressTimeline final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;

  void SetIsAttacking(bool isAttacking) override;
  void SetProgress(float progress) override;
  void ResetTimeLine() { index_ = 0; }

 private:
  std::vector<SpecialEffect> timeline_;
  SpecialEffect onReset_;

  size_t index_ = 0;
  bool isArmed_ = true;
};

}  // namespace game
