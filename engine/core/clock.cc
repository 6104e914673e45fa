#include "engine/core/clock.h"

#include <algorithm>
#include <cmath>

#include "engine/app/app.h"

namespace game {
namespace {

/// After a long frame the other steps are dropped. Catching up with all would make the next frame long as well.
constexpr double MAX_FIXED_STEPS = 16;

}  // namespace

UtcTime Clock::UtcNow() const {
  return start_ + std::chrono::round<UtcTime::duration>(std::chrono::duration<double>(realTime_));
}

void Clock::SetTimeScale(float scale) { timeScale_ = scale > 0 ? std::min(scale, 100.0f) : 0; }

int Clock::BeginFrame(double seconds) {
  const double scaled = seconds * timeScale_;
  ++frameCount_;
  unscaledTime_ += seconds;
  gameTime_ += scaled;
  unscaledDeltaTime_ = static_cast<float>(seconds);
  deltaTime_ = static_cast<float>(scaled);

  sinceFixedStep_ += scaled;
  const double steps = std::floor(sinceFixedStep_ / FIXED_STEP + 1e-6);
  sinceFixedStep_ -= steps * FIXED_STEP;
  return static_cast<int>(std::min(steps, MAX_FIXED_STEPS));
}

Clock& Time() { return App::Current().GetClock(); }

}  // namespace game
