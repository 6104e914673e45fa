#pragma once

#include <cstdint>

#include "base/utc_time.h"

namespace game {

/// All time of one client, in seconds. It moves only between frames, by what `App::Frame` is told. Nothing in the
/// client reads the system's clock, so a test can let hours pass in one frame.
class Clock {
 public:
  /// The game time between two fixed steps.
  static constexpr double FIXED_STEP = 0.02;

  explicit Clock(UtcTime start) : start_(start) {}

  /// The number of the current frame. The first is 1.
  int64_t FrameCount() const { return frameCount_; }

  /// Game time follows the time scale.
  double GameTime() const { return gameTime_; }
  float DeltaTime() const { return deltaTime_; }
  double TimeSinceSceneLoad() const { return gameTime_ - sceneLoadTime_; }

  /// Unscaled time ignores the time scale. Like game time, it stands still while the application is paused.
  double UnscaledTime() const { return unscaledTime_; }
  float UnscaledDeltaTime() const { return unscaledDeltaTime_; }

  /// Real time counts from the client's start and never stands still.
  double RealTime() const { return realTime_; }
  UtcTime UtcNow() const;

  float TimeScale() const { return timeScale_; }
  /// From 0 to 100. It takes effect in the next frame.
  void SetTimeScale(float scale);

 private:
  friend class App;
  friend class SceneGraph;

  void PassRealTime(double seconds) { realTime_ += seconds; }
  /// Returns how many fixed steps are due in the new frame.
  int BeginFrame(double seconds);
  void BeginScene() { sceneLoadTime_ = gameTime_; }

  UtcTime start_;
  int64_t frameCount_ = 0;
  double gameTime_ = 0;
  double unscaledTime_ = 0;
  double realTime_ = 0;
  double sceneLoadTime_ = 0;
  double sinceFixedStep_ = 0;
  float deltaTime_ = 0;
  float unscaledDeltaTime_ = 0;
  float timeScale_ = 1;
};

/// The clock of the current `App`.
Clock& Time();

/// The current `App`'s date and time as whole seconds since 1970.
inline int64_t SecondsSinceEpoch() { return ToEpochSeconds(Time().UtcNow()); }

/// Sums of frame times carry rounding errors: sixty frames of 1/60 s may be just short of a second.
inline bool IsTimeReached(double now, double time) { return now >= time - 1e-6; }

}  // namespace game
