/*
 * Converts between clock times and seconds since 1970.
 */
#include "base/utc_time.h"

#include <algorithm>
#include <cmath>

namespace game {

int64_t ToEpochSeconds(UtcTime time) {
  return std::chrono::floor<std::chrono::seconds>(time.time_since_epoch()).count();
}

UtcTime FromEpochSeconds(double totalSeconds) {
  constexpr double LIMIT = 0x1p32;
  if (std::isnan(totalSeconds)) return {};
  // Clamped while still a floating-point number, because the conversion to the clock's whole ticks
  // could overflow.
  const std::chrono::duration<double> seconds(std::clamp(totalSeconds, -LIMIT, LIMIT));
  return UtcTime(std::chrono::round<UtcTime::duration>(seconds));
}

}  // namespace game
