#include "engine/animation/playhead.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/animation/animation_clip.h"

namespace game {
namespace {

/// Covers the rounding errors in sums of frame times.
constexpr double EVENT_TOLERANCE = 1e-6;
/// These keep absurd speeds, such as those from a division by 0, from hanging the client.
constexpr double MAX_PLAYHEAD_TIME = 1e9;
constexpr double MAX_PASSES_WITH_EVENTS = 100'000;

double LimitTime(double time) { return std::isnan(time) ? 0 : std::clamp(time, -MAX_PLAYHEAD_TIME, MAX_PLAYHEAD_TIME); }

/// The events of all passes of a clip in one row. Those of the first pass have the numbers from 0.
class EventSequence {
 public:
  EventSequence(const AnimationClip& clip, bool isLooping)
      : events_(clip.Events()), count_(std::ssize(events_)), length_(clip.Length()), isLooping_(isLooping) {}

  const AnimationEvent& operator[](int64_t number) const {
    return events_[static_cast<size_t>(number - PassOf(number) * count_)];
  }
  /// Infinitely early or late if there is no such event.
  double TimeOf(int64_t number) const {
    const auto pass = static_cast<double>(PassOf(number));
    if (!isLooping_ && pass != 0) return pass * std::numeric_limits<double>::infinity();
    return pass * length_ + double{(*this)[number].Time};
  }
  /// The first event ahead of a playhead that sets out from there. Events at that very time are still to be passed.
  int64_t FindNext(double time, bool isForward) const {
    const double pass = !isLooping_ ? 0 : isForward ? std::floor(time / length_) : std::ceil(time / length_) - 1;
    const double inPass = time - pass * length_ + (isForward ? -EVENT_TOLERANCE : EVENT_TOLERANCE);
    const auto next = std::ranges::lower_bound(events_, inPass, {}, [](auto& event) { return double{event.Time}; });
    return static_cast<int64_t>(pass) * count_ + (next - events_.begin());
  }
  /// Whether a playhead has got to the event on its way from one time to another.
  bool IsReached(int64_t number, double from, double to) const {
    const double direction = to >= from ? 1 : -1;
    // An event that opens a later pass waits until that pass has really begun.
    const bool opensPass =
        isLooping_ && double{(*this)[number].Time} == (direction > 0 ? 0 : length_) && PassOf(number) != 0;
    return (to - TimeOf(number)) * direction >= (opensPass ? EVENT_TOLERANCE : -EVENT_TOLERANCE);
  }

 private:
  int64_t PassOf(int64_t number) const { return (number >= 0 ? number : number - count_ + 1) / count_; }

  const std::vector<AnimationEvent>& events_;
  int64_t count_;
  double length_;
  bool isLooping_;
};

}  // namespace

float Playhead::TimeInClip(const AnimationClip& clip, bool isLooping) const {
  const double length = clip.Length();
  if (isLooping && length > 0) return static_cast<float>(time_ - std::floor(time_ / length) * length);
  return static_cast<float>(std::clamp(time_, 0.0, length));
}

void Playhead::Seek(double time) {
  time_ = LimitTime(time);
  nextEvent_.reset();
  ++seekCount_;
}

bool Playhead::Advance(const AnimationClip& clip, bool isLooping, double seconds, const SceneObject* receiver) {
  const double length = clip.Length();
  isLooping = isLooping && length > 0;
  // After waiting at one end of the clip, it turns back from that end.
  if (!isLooping) time_ = seconds < 0 ? std::min(time_, length) : std::max(time_, 0.0);
  const double from = time_;
  const double to = LimitTime(from + LimitTime(seconds));
  if (!receiver || clip.Events().empty() || (isLooping && std::abs(to - from) > MAX_PASSES_WITH_EVENTS * length)) {
    time_ = to;
    nextEvent_.reset();
    return true;
  }

  const EventSequence events(clip, isLooping);
  const int step = to >= from ? 1 : -1;
  int64_t next = nextEvent_ && wasLooping_ == isLooping ? *nextEvent_ : events.FindNext(from, step > 0);
  const uint32_t seekCount = seekCount_;
  for (int64_t number = step > 0 ? next : next - 1; events.IsReached(number, from, to); number += step) {
    if (seekCount_ == seekCount) time_ = events.TimeOf(number);
    events[number].Fire(*receiver);
    next += step;
    if (seekCount_ != seekCount && events.TimeOf(number + step) != events.TimeOf(number)) break;
  }
  if (seekCount_ != seekCount) return false;
  time_ = to;
  nextEvent_ = next;
  wasLooping_ = isLooping;
  return true;
}

}  // namespace game
