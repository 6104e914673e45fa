#include "engine/math/bezier.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "tests/engine/math/matchers.h"

namespace game {
namespace {

constexpr Bezier2D STRAIGHT{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
constexpr Bezier2D ARCH{{0, 0}, {0, 4}, {4, 4}, {4, 0}};

TEST(Bezier, IsSampledAndMeasured) {
  EXPECT_EQ(ARCH.Sample(0), ARCH.start);
  EXPECT_EQ(ARCH.Sample(0.25f), Vector2(0.625f, 2.25f));
  EXPECT_EQ(ARCH.Sample(1), ARCH.end);
  EXPECT_NEAR(ARCH.AproxLenght(100), 8, 1e-3f);
  EXPECT_EQ(ARCH.AproxLenght(1), 4);
  EXPECT_EQ(ARCH.AproxLenght(-1), 0);
}

TEST(Bezier, FindsTheParameterAtADistance) {
  EXPECT_EQ(STRAIGHT.AproxT(0), 0);
  EXPECT_NEAR(STRAIGHT.AproxT(1), 1 / 3.0f, 1e-4f);
  EXPECT_NEAR(STRAIGHT.AproxT(4), 4 / 3.0f, 1e-4f);
  const Bezier2D speedingUp{{0, 0}, {0, 0}, {0, 0}, {8, 0}};
  EXPECT_NEAR(speedingUp.Reparametrize(0.125f), 0.5f, 1e-4f);
  EXPECT_EQ(Bezier2D().AproxT(1), 1);  // a curve without a length
  EXPECT_THROW(STRAIGHT.AproxT(1, 0), std::logic_error);
}

TEST(Bezier, FindsTheClosestPoint) {
  EXPECT_THAT(STRAIGHT.ClosestPoint({1.234f, 0.1f}), IsNear(Vector2(1.234f, 0)));
  EXPECT_THAT(STRAIGHT.ClosestPoint({5, 0}), IsNear(STRAIGHT.end));
  EXPECT_THAT(STRAIGHT.ClosestPoint({-1, 0}), IsNear(STRAIGHT.start));
  EXPECT_EQ(STRAIGHT.ClosestFrac({0, 0}, 0.5f, 0.5f), 0.5f);  // the search ends even in an empty range
}

}  // namespace
}  // namespace game
