#include "simulation/math/fixed.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

namespace game {
namespace {

constexpr Fixed Raw(int64_t raw) { return Fixed::FromRaw(raw); }

constexpr Fixed MAX = Fixed::MaxValue;
constexpr Fixed MIN = Fixed::MinValue;

TEST(FixedTest, SumsAndDifferencesWrap) {
  EXPECT_EQ(MAX + Fixed::Epsilon, MIN);
  EXPECT_EQ(MIN - Fixed::Epsilon, MAX);
  EXPECT_EQ(-MIN, MAX);
  EXPECT_EQ(Fixed::Abs(MIN), MIN);
}

TEST(FixedTest, ProductsAreFlooredAndWrap) {
  const struct {
    Fixed x, y, product;
  } cases[] = {
      {1, 1, 1},
      {Fixed(1.5), Fixed(-1.5), Raw(-9663676416)},
      {Fixed::Epsilon, Fixed::Half, 0},
      {-Fixed::Epsilon, Fixed::Half, -Fixed::Epsilon},
      {MIN, 2, 0},
      {MAX, MAX, -1},
      {MIN, MIN, 0},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.x * c.y, c.product);
    EXPECT_EQ(c.y * c.x, c.product);
  }
  EXPECT_EQ(MAX * 2, Raw(-2));
}

TEST(FixedTest, QuotientsAreRoundedAwayFromZeroAndSaturate) {
  const struct {
    Fixed x, y, quotient;
  } cases[] = {
      {1, 3, Raw(0x55555555)},
      {-1, 3, Raw(-0x55555555)},
      {2, 3, Raw(0xAAAAAAAB)},
      {Fixed::Epsilon, 2, Fixed::Epsilon},
      {-Fixed::Epsilon, 2, -Fixed::Epsilon},
      {Fixed::Epsilon, 3, 0},
      {1, Fixed::Epsilon, MAX},
      {-1, Fixed::Epsilon, MIN},
      {MIN, -1, MAX},
      {MIN, 1, MIN},
      {MAX, 1, MAX},
      {MAX, Raw(Fixed::ONE - 1), MAX},
      {MIN, MIN, 1},
      {0, MIN, 0},
  };
  for (const auto& c : cases) EXPECT_EQ(c.x / c.y, c.quotient) << c.x.RawValue << " / " << c.y.RawValue;
}

TEST(FixedTest, RemaindersHaveTheSignOfTheDividend) {
  EXPECT_EQ(Fixed(7) % 3, 1);
  EXPECT_EQ(Fixed(-7) % 3, -1);
  EXPECT_EQ(Fixed(7) % -3, 1);
  EXPECT_EQ(MIN % -Fixed::Epsilon, 0);
}

TEST(FixedTest, DividingByZeroIsAnError) {
  EXPECT_THROW(Fixed(1) / 0, DivideByZeroError);
  EXPECT_THROW(Fixed(1) % 0, DivideByZeroError);
  EXPECT_THROW(Fixed::Repeat(1, 0), DivideByZeroError);
}

TEST(FixedTest, Rounds) {
  const struct {
    Fixed value;
    int32_t floor, round, ceiling;
  } cases[] = {
      {Fixed(2.5), 2, 2, 3},     {Fixed(3.5), 3, 4, 4},      {Fixed(-2.5), -3, -2, -2},
      {Fixed(-1.5), -2, -2, -1}, {Fixed(-0.5), -1, 0, 0},    {2, 2, 2, 2},
      {Fixed(2.75), 2, 3, 3},    {Fixed(-2.25), -3, -2, -2}, {MAX, INT32_MAX, INT32_MIN, INT32_MIN},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Fixed::FloorToInt(c.value), c.floor) << c.value.ToString();
    EXPECT_EQ(Fixed::RoundToInt(c.value), c.round) << c.value.ToString();
    EXPECT_EQ(Fixed::CeilToInt(c.value), c.ceiling) << c.value.ToString();
  }
  EXPECT_EQ(static_cast<int32_t>(Fixed(-0.5)), -1);
  EXPECT_EQ(Fixed::RoundToByte(300), 44);
  EXPECT_EQ(Fixed::RoundToByte(-1), 255);
}

TEST(FixedTest, ClampsAndInterpolates) {
  EXPECT_EQ(Fixed::Clamp(5, 10, 0), 10);
  Fixed value = 5;
  EXPECT_FALSE(Fixed::Clamp(&value, 0, 5));
  EXPECT_TRUE(Fixed::Clamp(&value, 0, 3));
  EXPECT_EQ(value, 3);

  EXPECT_EQ(Fixed::Lerp(2, 4, 3), 4);
  EXPECT_EQ(Fixed::LerpUnclamped(2, 4, 3), 8);
  EXPECT_EQ(Fixed::InverseLerp(3, 2, 6), Fixed(0.25));
  EXPECT_EQ(Fixed::InverseLerp(9, 2, 2), 0);
  EXPECT_EQ(Fixed::Repeat(-1, 3), 2);

  EXPECT_FALSE(Fixed::MoveTowards(&value, -3, 5));
  EXPECT_EQ(value, -2);
  EXPECT_TRUE(Fixed::MoveTowards(&value, -3, 5));
  EXPECT_EQ(value, -3);

  EXPECT_FALSE(Fixed::Aprox(1, 1 + Fixed::SmallNumber));
  EXPECT_TRUE(Fixed::Aprox(1, 1 + Fixed::SmallNumber - Fixed::Epsilon));
}

TEST(FixedTest, ConvertsFloatingPoint) {
  EXPECT_EQ(Fixed(0.1F).RawValue, 429496736);
  EXPECT_EQ(Fixed(-0.1).RawValue, -429496729);
  EXPECT_EQ(static_cast<float>(Fixed::Epsilon), 0x1p-32F);
  EXPECT_EQ(static_cast<double>(Fixed(-2.25)), -2.25);
  EXPECT_EQ(Fixed(1e300), MAX);
  EXPECT_EQ(Fixed(-std::numeric_limits<double>::infinity()), MIN);
  EXPECT_EQ(Fixed(std::numeric_limits<float>::quiet_NaN()), 0);
  EXPECT_EQ(Fixed(int64_t{0x700000003}), 3);
}

TEST(FixedTest, HashesAllBits) {
  EXPECT_EQ(std::hash<Fixed>()(Raw(0x1200000034)), 0x12U ^ 0x34U);
  EXPECT_EQ(std::hash<Fixed>()(Raw(-1)), 0U);
}

TEST(FixedTest, PrintsDecimals) {
  const struct {
    Fixed value;
    const char* format;
    const char* text;
  } cases[] = {
      {1, nullptr, "1"},
      {Fixed(-2.25), nullptr, "-2.25"},
      {Fixed::Epsilon, nullptr, "0.0000000002328306436538696289"},
      {MIN, nullptr, "-2147483648"},
      {Fixed(2.25), "0.0", "2.3"},
      {Fixed(-2.25), "0.0", "-2.3"},
      {Fixed(0.9996), "0.000", "1.000"},
      {-Fixed::Epsilon, "0.00", "0.00"},
      {Fixed(1.5), "0.##", "1.5"},
      {3, "0.#", "3"},
      {Fixed(0.125), "0.#%", "12.5%"},
      {1, "0.#%", "100%"},
      {1234567, "N0", "1,234,567"},
      {Fixed(-1000.5), "n1", "-1,000.5"},
      {999, "N2", "999.00"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.format != nullptr ? c.value.ToString(c.format) : c.value.ToString(), c.text);
  for (const char* format : {"", "X", "N", "0.0x", "0.#0"})
    EXPECT_THROW(Fixed(1).ToString(format), std::invalid_argument);
}

TEST(FixedTest, TakesTheNearestRoot) {
  const struct {
    Fixed square;
    int64_t root;
  } cases[] = {
      {0, 0},          {1, Fixed::ONE},       {Fixed(0.25), Fixed::ONE / 2}, {2, 6074001000}, {Fixed::Epsilon, 65536},
      {Raw(2), 92682}, {MAX, 199032864766430}};
  for (const auto& c : cases) EXPECT_EQ(Fixed::Sqrt(c.square).RawValue, c.root);

  // The result rounds up just above the midpoint between two representable roots.
  for (int64_t root = Fixed::ONE; root < int64_t{1} << 47; root += root / 3) {
    const Fixed middle = Raw(root) * Raw(root + 1);
    EXPECT_EQ(Fixed::Sqrt(middle).RawValue, root);
    EXPECT_EQ(Fixed::Sqrt(middle + Fixed::Epsilon).RawValue, root + 1);
  }

  try {
    Fixed::Sqrt(-Fixed::Epsilon);
    ADD_FAILURE();
  } catch (const std::out_of_range& error) {
    EXPECT_STREQ(error.what(), "Negative value passed to Sqrt");
  }
}

TEST(FixedTest, TurnsAnglesIntoRatios) {
  const struct {
    Fixed angle;
    int64_t sine, cosine, tangent;
  } cases[] = {
      {0, 0, Fixed::ONE, 0},
      {1, 3614084713, 2320577111, 6689087033},
      {-1, -3614084713, 2320577111, -6689087033},
      {Fixed::PiOver2, Fixed::ONE, 0, 9223372034707292414},
      {Fixed::Pi, 0, -Fixed::ONE, 0},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Fixed::Sin(c.angle).RawValue, c.sine) << c.angle.ToString();
    EXPECT_EQ(Fixed::Cos(c.angle).RawValue, c.cosine) << c.angle.ToString();
    EXPECT_EQ(Fixed::Tan(c.angle).RawValue, c.tangent) << c.angle.ToString();
  }
  EXPECT_EQ(Fixed::Sin(Fixed(0.5)).RawValue, 2059113381);
  EXPECT_EQ(Fixed::Sin(100).RawValue, -2174819734);
  EXPECT_EQ(Fixed::Sin(Fixed::PiTimes2), 0);
  EXPECT_EQ(Fixed::Sin(-Fixed::PiTimes2), 0);
  EXPECT_EQ(Fixed::Tan(Fixed(0.5)).RawValue, 2346362054);
}

TEST(FixedTest, TurnsRatiosIntoAngles) {
  const struct {
    Fixed y, x;
    int64_t angle;
  } cases[] = {
      {1, 1, 3391075651},
      {1, -1, 10101962053},
      {-1, -1, -10101962053},
      {0, -1, Fixed::PI},
      {2, 1, 4739524788},
      {1, 2, 2006994064},
      {0, 0, 0},
      {1, 0, Fixed::PI_OVER_2},
      {-1, 0, -Fixed::PI_OVER_2},
      // The only ratio whose denominator equals MaxValue, which Atan2 treats as an overflow.
      {Raw(7836423793080631693), 1, Fixed::PI_OVER_2},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Fixed::Atan2(c.y, c.x).RawValue, c.angle) << c.y.ToString() << ", " << c.x.ToString();
  }
  EXPECT_EQ(Fixed::Asin(Fixed(0.5)).RawValue, 2268018773);
  EXPECT_EQ(Fixed::Acos(Fixed(0.5)).RawValue, 4478500079);
  EXPECT_EQ(Fixed::Asin(7), Fixed::PiOver2);
  EXPECT_EQ(Fixed::Acos(7), 0);
  EXPECT_EQ(Fixed::Acos(-7), Fixed::Pi);
}

TEST(FixedTest, TakesTheShortWayRound) {
  EXPECT_EQ(Fixed::ToSignedAngle(3 * Fixed::PiOver2), -Fixed::PiOver2 - Fixed::Epsilon);
  EXPECT_EQ(Fixed::DeltaAngle(Fixed(0.1), Fixed(6.2)), Fixed(6.2) - Fixed(0.1) - Fixed::PiTimes2);
  EXPECT_EQ(Fixed::LerpAngle(1, 1 + Fixed::PiTimes2 - Fixed::Half, Fixed::Half), Fixed(0.75));

  Fixed angle = Fixed(0.1);
  EXPECT_FALSE(Fixed::MoveTowardsAngle(&angle, 6, Fixed(0.2)));
  EXPECT_EQ(angle, Fixed(0.1) - Fixed(0.2));
  EXPECT_TRUE(Fixed::MoveTowardsAngle(&angle, 6, 1));
  EXPECT_EQ(angle, 6 - Fixed::PiTimes2);
}

}  // namespace
}  // namespace game
