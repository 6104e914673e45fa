#pragma once

#include <optional>
#include <string>

#include "engine/animation/animation_clip.h"
#include "engine/animation/playhead.h"

namespace game {

enum class WrapMode {
  Once,  // stops at the end and leaves the last pose
  Loop,
  ClampForever,  // goes on playing, and holds the last pose
};

/// One clip of a `ClipPlayer`, under its name. It lives as long as the player.
class ClipState {
 public:
  const std::string& Name() const { return name_; }
  /// Null if the clip was unloaded.
  const AnimationClip* Clip() const { return clip_.Get(); }
  float Length() const { return clip_ ? clip_->Length() : 0; }

  /// In seconds. It goes on beyond the length, also in a loop. Setting it fires none of the events in between.
  float Time() const { return static_cast<float>(playhead_.Time()); }
  void SetTime(float seconds) { playhead_.Seek(seconds); }
  /// 1 is the end of the first pass. A clip without a length counts as one second long.
  float NormalizedTime() const { return Time() / (Length() > 0 ? Length() : 1); }
  void SetNormalizedTime(float time) { SetTime(time * (Length() > 0 ? Length() : 1)); }

  float Speed = 1;
  float Weight = 0;
  /// Whether it is playing.
  bool IsEnabled = false;
  /// False for a clip that is blended with another of the same course, whose events would else come twice.
  bool SendsEvents = true;
  int Layer = 0;
  /// At first `Loop` for a looping clip, and else `Once`.
  WrapMode Wrap = WrapMode::Once;

 private:
  friend class ClipPlayer;

  struct Fade {
    float TargetWeight;
    float SecondsLeft;
  };

  bool IsAtEnd() const { return Speed > 0 ? Time() >= Length() - 1e-6f : Speed < 0 && Time() <= 0; }
  bool IsFadedOut() const { return fade_ && fade_->TargetWeight == 0 && Weight == 0; }

  std::string name_;
  Ref<AnimationClip> clip_;
  Playhead playhead_;
  std::optional<Fade> fade_;
  float share_ = 0;           // of the whole pose
  bool hasLeftPose_ = false;  // it was stopped, and its fields are not at rest
};

}  // namespace game
