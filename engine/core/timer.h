#pragma once

#include <algorithm>

#include "engine/core/clock.h"

namespace game {

/// Measures one duration, in seconds, from the moment when it is made.
struct Timer {
  /// With `useRealTime` it ignores the time scale. Either way it stands still while the application is paused.
  explicit Timer(double duration, bool useRealTime = false)
      : UseRealTime(useRealTime), StartTime(Now()), Duration(duration) {}

  double ElapsedTime() const { return Now() - StartTime; }
  bool Expired() const { return IsTimeReached(ElapsedTime(), Duration); }
  /// Goes on beyond 1 after it has expired.
  double Progress() const { return Duration <= 0 ? 1 : ElapsedTime() / Duration; }
  double Remaining() const { return std::max(Duration - ElapsedTime(), 0.0); }
  /// True until it has expired.
  explicit operator bool() const { return !Expired(); }

  bool UseRealTime;
  double StartTime;
  double Duration;

 private:
  double Now() const { return UseRealTime ? Time().UnscaledTime() : Time().GameTime(); }
};

}  // namespace game
