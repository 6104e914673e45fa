#pragma once

#include <cstdint>
#include <optional>

namespace game {

class AnimationClip;
class SceneObject;

/// A time in a clip, which fires the events that it passes, each once per pass and in either direction.
class Playhead {
 public:
  /// In seconds. It goes on beyond the end of the clip, also in a loop.
  double Time() const { return time_; }
  /// The time at which the clip is sampled: from 0 to its length.
  float TimeInClip(const AnimationClip& clip, bool isLooping) const;

  /// Jumps without events. One that lies exactly there fires with the next `Advance`.
  void Seek(double time);
  /// Fires the events on the receiver, unless that is null. Returns false if one of them called `Seek`; then the events
  /// of later times don't fire.
  bool Advance(const AnimationClip& clip, bool isLooping, double seconds, const SceneObject* receiver);

 private:
  double time_ = 0;
  /// The first event ahead, counting the events of all passes. Unknown after a jump.
  std::optional<int64_t> nextEvent_;
  bool wasLooping_ = false;
  uint32_t seekCount_ = 0;
};

}  // namespace game
