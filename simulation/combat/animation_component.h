#pragma once

#include "schemas/combat.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// The clip's length in seconds at speed 1.
Fixed GetDuration(const core::AnimationData& clip);
/// The speed at which the clip lasts `seconds`.
Fixed GetSpeedMultiplierToPlayAnimationIn(const core::AnimationData& clip, Fixed seconds);

/// Reports a data error if the unit lacks the clip.
void RequireAnimation(DataCheck* check, const std::string& field, const std::string& animation);

/// Plays the clips that time a unit's actions. The view shows the clip of the same name; in the simulation a clip is
/// only a timer with triggers, at which attacks hit.
///
/// Each update advances the clip to the end of the frame, and schedules every trigger that it passes as a timeline
/// action. Recorded matches depend on two quirks: when a looping clip wraps, triggers after the wrap in the same frame
/// are skipped, and a trigger at time 0 never fires.
class AnimationComponent final : public ComponentOf<AnimationComponent, core::AnimationComponent>,
                                 public IObservable,
                                 public IRecordable,
                                 public IViewComponent {
 public:
  /// Handlers get the previous clip, or null.
  Event<AnimationComponent*, const core::AnimationData*> AnimationChanged;
  /// Raised even if the clip was replaced after the trigger was scheduled.
  Event<AnimationComponent*, const core::AnimationData*, const core::AnimationTrigger*> TriggerFired;

  /// Null if no clip is playing.
  const core::AnimationData* CurrentAnimation() const {
    return current_ < 0 ? nullptr : &Stored().animations(current_);
  }
  bool IsLooping() const { return current_ >= 0 && CurrentAnimation()->looping(); }
  bool IsPlaying(const std::string& animationId) const;
  Fixed StartTime() const { return startTime_; }
  /// From 0 at the clip's start to 1 at its end. Keeps growing past 1 if the clip is clamped.
  Fixed NormalizedTime() const { return normalizedTime_; }
  Fixed AlternativeBlend() const { return alternativeBlend_; }
  Fixed ClipSpeed() const { return clipSpeed_; }
  /// The clip speed multiplied by the entity's time scale.
  Fixed FinalSpeed() const { return finalSpeed_; }

  bool HasAnimation(const std::string& name) const { return Find(name) >= 0; }
  /// Throws if there is no such clip.
  const core::AnimationData* GetAnimation(const std::string& name) const { return &Stored().animations(Require(name)); }

  /// Starts the clip, unless it is a looping clip that is already playing, and advances it to the end of the frame. The
  /// blend, from 0 to 1, is for the view: the weight of the clip's alternative version.
  const core::AnimationData* PlayAnimation(const std::string& animationId, Fixed alternativeBlend = 0,
                                           Fixed clipSpeed = 1);
  /// Plays the clip at the speed that makes it last `duration`.
  const core::AnimationData* PlayAnimationIn(Fixed duration, const std::string& animationId, Fixed alternativeBlend);
  void Stop();
  void Stop(const std::string& animationId);

  void Update() override;
  void AdvanceTime(Fixed deltaTime);

 private:
  int Find(const std::string& name) const;  // -1 if there is no such clip
  int Require(const std::string& name) const;
  void SetCurrentAnimation(int index);
  void ProcessTriggers(const core::AnimationData* clip, Fixed start, Fixed end);
  void CopyRuntime(const AnimationComponent& from) override;

  int current_ = -1;  // an index rather than a pointer, so that it stays valid in a clone
  Fixed startTime_, normalizedTime_, alternativeBlend_, clipSpeed_, finalSpeed_;
};

}  // namespace game
