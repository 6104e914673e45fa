#pragma once

#include "schemas/combat.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"

namespace game {

/// How long a clip takes at the speed 1, in seconds.
Fixed GetDuration(const core::AnimationData& clip);
/// The speed at which a clip takes so many seconds.
Fixed GetSpeedMultiplierToPlayAnimationIn(const core::AnimationData& clip, Fixed seconds);

/// An error in game data unless the unit has the clip.
void RequireAnimation(DataCheck* check, const std::string& field, const std::string& animation);

/// Plays the clips by which a unit's actions are timed. The view shows the clip of the same name; here it is a clock
/// with triggers, and the hits of attacks wait for them.
///
/// Each update moves the clip on to the end of the frame, and each trigger on the way becomes an action of the timeline
/// at its exact time. When a looping clip starts again, the triggers in the part of the new round that belongs to the
/// same frame are left out, and a trigger at 0 never fires: matches rely on both.
class AnimationComponent final : public ComponentOf<AnimationComponent, core::AnimationComponent>,
                                 public IObservable,
                                 public IRecordable,
                                 public IViewComponent {
 public:
  /// Gets the clip that was current before, or none.
  Event<AnimationComponent*, const core::AnimationData*> AnimationChanged;
  /// Also comes if the clip was replaced after the trigger had been found.
  Event<AnimationComponent*, const core::AnimationData*, const core::AnimationTrigger*> TriggerFired;

  /// None when nothing plays.
  const core::AnimationData* CurrentAnimation() const {
    return current_ < 0 ? nullptr : &Stored().animations(current_);
  }
  bool IsLooping() const { return current_ >= 0 && CurrentAnimation()->looping(); }
  bool IsPlaying(const std::string& animationId) const;
  Fixed StartTime() const { return startTime_; }
  /// From 0 at the clip's start to 1 at its end, and on from there if the clip is clamped.
  Fixed NormalizedTime() const { return normalizedTime_; }
  Fixed AlternativeBlend() const { return alternativeBlend_; }
  /// With the entity's time scale.
  Fixed FinalSpeed() const { return finalSpeed_; }

  bool HasAnimation(const std::string& name) const { return Find(name) >= 0; }
  /// Throws if there is no such clip.
  const core::AnimationData* GetAnimation(const std::string& name) const { return &Stored().animations(Require(name)); }

  /// Starts the clip, unless it loops and plays already, and moves it on to the end of the frame. The blend is for the
  /// view: how much it shows of another form of the clip, from 0 to 1.
  const core::AnimationData* PlayAnimation(const std::string& animationId, Fixed alternativeBlend = 0,
                                           Fixed clipSpeed = 1);
  /// At the speed that makes it last so long.
  const core::AnimationData* PlayAnimationIn(Fixed duration, const std::string& animationId, Fixed alternativeBlend);
  void Stop();
  void Stop(const std::string& animationId);

  void Update() override;
  void AdvanceTime(Fixed deltaTime);

 private:
  int Find(const std::string& name) const;  // -1
  int Require(const std::string& name) const;
  void SetCurrentAnimation(int index);
  void ProcessTriggers(const core::AnimationData* clip, Fixed start, Fixed end);
  void CopyRuntime(const AnimationComponent& from) override;

  int current_ = -1;  // its place in the list, which is the same in a clone with a list of its own
  Fixed startTime_, normalizedTime_, alternativeBlend_, clipSpeed_, finalSpeed_;
};

}  // namespace game
