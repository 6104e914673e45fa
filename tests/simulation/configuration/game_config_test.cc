#include "simulation/configuration/game_config.h"

#include <gmock/gmock.h>

namespace game {
namespace {

TEST(GameConfig, IntervalsAndSpeedsStayPositive) {
  const GameConfig empty{core::GameConfig()};
  EXPECT_EQ(empty.FrameDuration(), Fixed::Zero);
  EXPECT_EQ(empty.EffectOverTimeInterval(), Fixed::SmallNumber);
  EXPECT_EQ(empty.BurningSpeedScale(), Fixed::SmallNumber);

  const Fixed quarter = Fixed::Half * Fixed::Half;
  for (const auto& [value, expected] :
       {std::pair(Fixed(-1), Fixed::SmallNumber), {Fixed::Epsilon, Fixed::SmallNumber}, {quarter, quarter}}) {
    core::GameConfig stored;
    *stored.mutable_seffectovertimeinterval() = ToStored(value);
    *stored.mutable_sburningspeedscale() = ToStored(value);
    const GameConfig config(stored);
    EXPECT_EQ(config.EffectOverTimeInterval(), expected);
    EXPECT_EQ(config.BurningSpeedScale(), expected);
  }
}

TEST(GameConfig, MatchesDontShareTheFactorOfCriticalHits) {
  core::GameConfig stored;
  *stored.mutable_scriticalhitmultiplier() = ToStored(Fixed(3));
  const GameConfig loaded(stored);
  GameConfig ofMatch = loaded;
  ofMatch.SetCriticalHitMultiplier(2);
  EXPECT_EQ(ofMatch.CriticalHitMultiplier(), Fixed(2));
  EXPECT_EQ(loaded.CriticalHitMultiplier(), Fixed(3));
}

}  // namespace
}  // namespace game
