#include "engine/input/velocity_tracker.h"

#include <algorithm>

namespace game {
namespace {

constexpr double TRACKED_SECONDS = 0.08;

}  // namespace

void VelocityTracker::Add(double time, Vector2 position) {
  if (!samples_.empty() && samples_.back().Time >= time) samples_.pop_back();
  samples_.push_back({time, position});
  // One older sample stays, to tell where the finger was at the start of the tracked time.
  while (samples_.size() > 2 && samples_[1].Time <= time - TRACKED_SECONDS) samples_.erase(samples_.begin());
}

Vector2 VelocityTracker::Velocity() const {
  if (samples_.size() < 2) return Vector2(0);
  const Sample &first = samples_[0], &second = samples_[1], &last = samples_.back();
  const double start = std::max(first.Time, last.Time - TRACKED_SECONDS);
  const auto share = static_cast<float>((start - first.Time) / (second.Time - first.Time));
  return (last.Position - glm::mix(first.Position, second.Position, share)) / static_cast<float>(last.Time - start);
}

}  // namespace game
