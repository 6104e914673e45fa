#pragma once

#include <chrono>
#include <cstdint>

namespace game {

/// A date and time in UTC.
using UtcTime = std::chrono::system_clock::time_point;

/// Whole seconds since 1 January 1970, rounded down.
int64_t ToEpochSeconds(UtcTime time);

/// Keeps fractions of a second. The result is limited to 136 years on either side of 1970, so that the difference of
/// two such times can't overflow. NaN counts as 0.
UtcTime FromEpochSeconds(double totalSeconds);

}  // namespace game
