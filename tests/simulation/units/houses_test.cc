#include "simulation/units/houses.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ThrowsMessage;

TEST(Houses, HaveOneOpponent) {
  EXPECT_EQ(GetOpposingHouse(core::NoHouse), core::NoHouse);
  for (const auto& [house, opponent] : {std::pair(core::Rage, core::Will), {core::Spirit, core::Entropy}}) {
    EXPECT_EQ(GetOpposingHouse(house), opponent);
    EXPECT_EQ(GetOpposingHouse(opponent), house);
  }
  EXPECT_THAT([] { GetOpposingHouse(static_cast<core::House>(3)); },
              ThrowsMessage<std::invalid_argument>("House 3 has no definition for opposing house."));
}

TEST(Houses, PickAFriendWithOneDraw) {
  struct Case {
    core::House house, aboveHalf, otherwise;
  };
  RNG random(7);
  RNG same(7);
  for (int i = 0; i < 20; ++i) {
    for (const Case& each : {Case{core::Rage, core::Entropy, core::Spirit},
                             {core::Will, core::Entropy, core::Spirit},
                             {core::Spirit, core::Will, core::Rage},
                             {core::Entropy, core::Will, core::Rage}}) {
      const bool isAboveHalf = same.Value() > Fixed::Half;
      EXPECT_EQ(GetRandomFriendlyHouse(each.house, random), isAboveHalf ? each.aboveHalf : each.otherwise);
    }
    EXPECT_EQ(GetRandomFriendlyHouse(core::NoHouse, random), core::NoHouse);
  }
}

}  // namespace
}  // namespace game
