#include "base/utc_time.h"

#include <gtest/gtest.h>

#include <cmath>

namespace game {
namespace {

using namespace std::chrono_literals;

TEST(EpochSeconds, AreRoundedDownAlsoBeforeTheEpoch) {
  EXPECT_EQ(ToEpochSeconds(UtcTime(999ms)), 0);
  EXPECT_EQ(ToEpochSeconds(UtcTime(-1ms)), -1);
}

TEST(EpochSeconds, KeepTheirFractionAndNeverOverflowTheClock) {
  EXPECT_EQ(FromEpochSeconds(1.25), UtcTime(1250ms));
  EXPECT_EQ(FromEpochSeconds(4'000'000'001), UtcTime(4'000'000'001s));
  EXPECT_EQ(FromEpochSeconds(NAN), UtcTime());
  EXPECT_GT(FromEpochSeconds(1e300) - FromEpochSeconds(-1e300), std::chrono::years(270));
}

}  // namespace
}  // namespace game
