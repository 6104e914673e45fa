#include "simulation/sieges/siege_behaviours.h"

namespace game {
namespace {

TEST(SiegeBehaviours, QuantumRushTakesPartOfACooldownAndGivesItBack) {
  QuantumRushBehaviour rush;
  EXPECT_EQ(rush.AddModifier(1024), 1023);
  *rush.MutableStored()->mutable_sdeploymentmultiplier() = ToStored(Fixed::Half);
  EXPECT_EQ(rush.AddModifier(10), 5);
  EXPECT_EQ(rush.RemoveModifier(5), 10);
}

}  // namespace
}  // namespace game
