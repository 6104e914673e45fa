#include "simulation/math/rng.h"

#include <gmock/gmock.h>

#include <numeric>
#include <vector>

namespace game {
namespace {

using testing::ElementsAre;

TEST(RNGTest, DrawsTheSequenceOfItsSeed) {
  const struct {
    int32_t seed;
    std::array<int32_t, 3> samples;
  } cases[] = {
      {0, {1559595546, 1755192844, 1649316166}},
      {1, {534011718, 237820880, 1002897798}},
      {-1, {534011718, 237820880, 1002897798}},
      {42, {1434747710, 302596119, 269548474}},
  };
  for (const auto& c : cases) {
    RNG rng(c.seed);
    for (const int32_t sample : c.samples) EXPECT_EQ(rng.InternalSample(), sample) << c.seed;
  }
  EXPECT_EQ(RNG(0).Value().RawValue, 3119191092);
  EXPECT_EQ(RNG(INT32_MIN).Value(), RNG(INT32_MAX).Value());
}

TEST(RNGTest, DrawsFromRanges) {
  RNG rng(42);
  std::vector<int32_t> draws(10);
  for (int32_t& draw : draws) draw = RNGUtils::RandomBetween(rng, 0, 10);
  EXPECT_THAT(draws, ElementsAre(6, 1, 1, 5, 1, 2, 7, 5, 1, 7));

  EXPECT_EQ(RNGUtils::RandomBetween(rng, Fixed(3), Fixed(3)), 3);
}

TEST(RNGTest, ShufflesFromTheEnd) {
  RNG rng(42);
  std::vector<int> list(10);
  std::iota(list.begin(), list.end(), 0);
  RNGUtils::Shuffle(rng, list);
  EXPECT_THAT(list, ElementsAre(9, 0, 4, 2, 5, 7, 3, 8, 1, 6));
}

TEST(RNGTest, DrawsNothingForAnEmptyList) {
  RNG rng(0);
  EXPECT_EQ(RNGUtils::PickRandom(rng, std::vector<int*>()), nullptr);
  EXPECT_EQ(rng.InternalSample(), 1559595546);
}

}  // namespace
}  // namespace game
