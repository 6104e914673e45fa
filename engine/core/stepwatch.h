#pragma once

#include <optional>

#include "engine/core/clock.h"

namespace game {

/// A stopwatch on the current `App`'s real time, in seconds, that can be paused and shifted.
class Stepwatch {
 public:
  bool IsRunning() const { return startTime_.has_value(); }
  double Elapsed() const { return counted_ + (startTime_ ? Time().RealTime() - *startTime_ : 0); }

  /// The first start counts from zero. A later one goes on from where it was stopped.
  void Start() {
    if (!wasStarted_) Reset();
    if (!startTime_) startTime_ = Time().RealTime();
  }
  void Stop() {
    counted_ = Elapsed();
    startTime_.reset();
  }
  /// Back to zero. If it is running, it keeps running.
  void Reset() {
    wasStarted_ = true;
    counted_ = 0;
    if (startTime_) startTime_ = Time().RealTime();
  }
  void AddTime(double seconds) { counted_ += seconds; }

 private:
  std::optional<double> startTime_;  // of the present run
  double counted_ = 0;               // apart from that run
  bool wasStarted_ = false;
};

}  // namespace game
