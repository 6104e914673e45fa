/*
 * Pins down the arithmetic of countdowns that arrive as a number of seconds and run from the
 * moment of receipt. Every test passes the current time in as START plus an offset, so results
 * never depend on the clock. Events and leagues cover end times and extreme values, forges cover
 * states, and the last test covers the price of skipping the wait.
 */
#include "protocol/countdowns.h"

#include <gmock/gmock.h>

#include <limits>

namespace game {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr UtcTime START{std::chrono::hours(500'000)};

TEST(Countdowns, EndAtTheirMoment) {
  Received<dtos::inventory::Event> event{{}, START};
  event.Message.set_timeout(3600);
  EXPECT_EQ(EndsAt(event), START + seconds(3600));
  EXPECT_EQ(TimeRemaining(event, START + milliseconds(500)), milliseconds(3'599'500));
  EXPECT_FALSE(HasEnded(event, START + milliseconds(3'599'999)));
  // The end itself already counts as ended; a millisecond earlier doesn't.
  EXPECT_TRUE(HasEnded(event, START + seconds(3600)));
  // The remaining time isn't cut off at zero but goes on below it.
  EXPECT_EQ(TimeRemaining(event, START + seconds(3610)), seconds(-10));

  // Whole seconds are kept by cutting towards zero: 10.7 becomes 10 and -2.5 becomes -2.
  for (const auto& [end, timeout] : {std::pair(10'700, 10), std::pair(-2'500, -2)}) {
    SetEndsAt(&event, START + milliseconds(end));
    EXPECT_EQ(event.Message.timeout(), timeout);
  }

  Received<dtos::league::League> league{{}, START};
  // Adding this many seconds to START would overflow, so the end has to be limited yet still lie
  // far ahead.
  league.Message.set_secondsuntilend(std::numeric_limits<int64_t>::max());
  EXPECT_GT(EndsAt(league), START + std::chrono::years(60));
  league.Message.set_secondsuntilend(std::numeric_limits<int64_t>::min());
  EXPECT_TRUE(HasEnded(league, START));
}

// Without a key a forge is in no state, whatever its timeout. With one, -1 means ready to craft, a
// positive timeout means crafting until it runs out, and 0 or -2 means ready to use. A moment
// before the receipt adds time: 120 seconds at -5 leaves 125.
TEST(Countdowns, TellWhatAForgeIsDoing) {
  const struct {
    const char* Key;
    int32_t Timeout;
    int32_t Milliseconds;  // since it was received
    float Remaining;
    const char* States;  // ready to craft, crafting, ready to use
  } FORGES[] = {
      {"", -1, 0, 0, "---"},           {"", 120, 0, 120, "---"},
      {"key", -1, 0, 0, "+--"},        {"key", 0, 0, 0, "--+"},
      {"key", -2, 0, 0, "--+"},        {"key", 120, 30'250, 89.75, "-+-"},
      {"key", 1, 999, 0.001f, "-+-"},  {"key", 120, 120'000, 0, "--+"},
      {"key", 120, 500'000, 0, "--+"}, {"key", 120, -5'000, 125, "-+-"},
  };
  for (const auto& row : FORGES) {
    Received<dtos::inventory::Forge> forge{{}, START};
    forge.Message.set_keyid(row.Key);
    forge.Message.set_timeout(row.Timeout);
    const UtcTime now = START + milliseconds(row.Milliseconds);
    EXPECT_NEAR(TimeRemaining(forge, now), row.Remaining, 1e-6);
    std::string states;
    // The order must match the three signs in States.
    for (const bool state : {IsReadyToCraft(forge.Message), IsCrafting(forge, now), IsReadyToUse(forge, now)}) {
      states += state ? '+' : '-';
    }
    EXPECT_EQ(states, row.States) << row.Key << row.Timeout;
  }
}

TEST(Countdowns, HaveAPriceForThoseWhoDontWait) {
  const struct {
    float Rate;
    int32_t Seconds;
    int32_t Price;
  } PRICES[] = {
      {1, 0, 0},
      {1, 1, 1},
      {1, 60, 1},
      {1, 61, 2},
      {0.5f, 60, 0},
      {0.5f, 180, 2},
      {0.5f, 300, 2},
      {2.5f, 180, 8},
      {0.1f, 300, 1},
      {0.7f, 300, 3},
      {-1, 600, 0},
      {1, -61, 0},
      {1e30f, 60, std::numeric_limits<int32_t>::max()},
      {std::numeric_limits<float>::quiet_NaN(), 60, 0},
  };
  for (const auto& [rate, time, price] : PRICES) EXPECT_EQ(RushHardCurrencyCost(rate, time), price) << rate << time;

  Received<dtos::inventory::Forge> forge{{}, START};
  forge.Message.set_timeout(120);
  EXPECT_EQ(RushHardCurrencyCost(forge, 1, START + milliseconds(59'900)), 2);  // 60.1 seconds round up to 61
  EXPECT_EQ(RushHardCurrencyCost(forge, 1, START + milliseconds(60'000)), 1);
}

}  // namespace
}  // namespace game
