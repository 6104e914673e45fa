/*
 * Checks the sizes, containment, overlaps, ray hits and projections of axis-aligned and turned
 * rectangles and boxes. Expected values are exact fixed-point numbers, so most edges are probed
 * one Epsilon to either side. The two families treat touching differently: axis-aligned shapes
 * that share only an edge are apart, while turned ones overlap, even at an angle of zero.
 */
#include "simulation/math/boxes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>
#include <vector>

namespace game {
namespace {

// A quarter turn halved in raw units, which makes 45 degrees.
constexpr Fixed EIGHTH_TURN = Fixed::FromRaw(Fixed::PI_OVER_2 / 2);

TEST(AxisAlignedTest, RoundsOddSizesDown) {
  // Half of 3 raw steps is rounded down to 1, so the full size comes back as 2.
  const AARectangle rectangle({0, 0}, {3 * Fixed::Epsilon, 2});
  EXPECT_EQ(rectangle.Size(), Fixed2(2 * Fixed::Epsilon, 2));
}

TEST(AxisAlignedTest, GrowsAroundPoints) {
  AABox box(Fixed3::Zero, {2, 2, 2});
  box.Encapsulate({5, 0, 0});
  EXPECT_EQ(box.Min(), Fixed3(-1, -1, -1));
  EXPECT_EQ(box.Max(), Fixed3(5, 1, 1));
  // Grow adds to the whole size, not to each side: x goes from 6 to 8.
  box.Grow({2, 0, 0});
  EXPECT_EQ(box.Size(), Fixed3(8, 2, 2));
  // Each setter leaves the opposite corner alone, so the two together define the box from (-4, -3,
  // -1) to (4, 1, 1).
  box.SetMin({-4, -3, -1});
  box.SetMax({4, 1, 1});
  EXPECT_EQ(box, AABox({0, -1, 0}, {8, 4, 2}));
}

TEST(AxisAlignedTest, EndsBeforeItsEdge) {
  const AABox box(Fixed3::Zero, {2, 2, 2});
  // The upper edge at 1 is outside, yet a box contains another with the very same edges.
  // FindClosestPoint may return a point on that edge.
  EXPECT_FALSE(box.Contains(Fixed3::Right));
  EXPECT_TRUE(box.Contains(Fixed3::Right - Fixed3(Fixed::Epsilon, 0, 0)));
  EXPECT_TRUE(box.Contains(box));
  EXPECT_FALSE(box.Contains(AABox({Fixed::Epsilon, 0, 0}, {2, 2, 2})));
  EXPECT_FALSE(box.IsOverlapping(AABox({2, 0, 0}, {2, 2, 2})));
  EXPECT_TRUE(box.IsOverlapping(AABox({2 - Fixed::Epsilon, 0, 0}, {2, 2, 2})));
  EXPECT_EQ(box.FindClosestPoint({5, Fixed::Half, -5}), Fixed3(1, Fixed::Half, -1));
}

TEST(BoxesTest, RaysHitTheFaceThatTheyEnterLast) {
  // Times count in lengths of the direction, which needn't be 1: from y = 3 down to the face at 1
  // takes one step of 2. When several faces are entered at once, x wins over y and y over z. A ray
  // from inside hits at time 0 with a normal against its direction. On a miss the time is the
  // earliest exit: -2 for the ray that points away, -3 for the one that starts above.
  const struct {
    Fixed3 origin, direction;
    bool isHit;
    Fixed time;
    Fixed3 normal;
  } cases[] = {
      {{-3, 0, 0}, {1, 0, 0}, true, 2, Fixed3::Left},
      {{0, 3, 0}, {0, -2, 0}, true, 1, Fixed3::Up},
      {{0, 0, -2}, {0, 0, 1}, true, 1, Fixed3::Back},
      {{-3, -3, -3}, {1, 1, 1}, true, 2, Fixed3::Left},         // through a corner
      {{0, -3, -3}, {0, 1, 1}, true, 2, Fixed3::Down},          // through an edge
      {{-1, 0, 0}, {1, 0, 0}, true, 0, Fixed3::Left},           // from the surface
      {{Fixed::Half, 0, 0}, {0, 1, 0}, true, 0, Fixed3::Down},  // from inside
      {{-3, 0, 0}, {-1, 0, 0}, false, -2, Fixed3::Zero},
      {{-3, 4, 0}, {1, 1, 0}, false, -3, Fixed3::Zero},
  };
  const AABox aligned(Fixed3::Zero, {2, 2, 2});
  // Half a turn maps the cube onto itself, so both boxes share one table, provided that normals
  // are turned back into world space.
  const Box turned(Fixed3::Zero, {0, Fixed::Pi, 0}, {2, 2, 2});
  for (const auto& c : cases) {
    for (const RayHit3D& hit : {aligned.Raycast({c.origin, c.direction}), turned.Raycast({c.origin, c.direction})}) {
      EXPECT_EQ(hit.isHit, c.isHit) << c.origin.ToString();
      EXPECT_EQ(hit.time, c.time) << c.origin.ToString();
      EXPECT_EQ(hit.surfaceNormal, c.normal) << c.origin.ToString();
    }
  }
}

TEST(BoxesTest, RaysHitRectanglesTheSameWay) {
  // The quarter turn swaps the sides, so the rectangle covers x from 8 to 12 and y from -1 to 1.
  const Rectangle rectangle({10, 0}, Fixed::PiOver2, {2, 4});
  const RayHit2D hit = rectangle.Raycast({Fixed2::Zero, Fixed2::Right});
  EXPECT_TRUE(hit);
  EXPECT_EQ(hit.time, 8);
  EXPECT_EQ(hit.surfaceNormal, Fixed2::Left);
  EXPECT_FALSE(rectangle.Raycast({Fixed2::Zero, Fixed2::Up}));
  EXPECT_EQ(rectangle.ToAxisAligned(), AARectangle({10, 0}, {4, 2}));
  EXPECT_EQ(rectangle.FindClosestPoint({0, 9}), Fixed2(8, 1));
}

TEST(BoxesTest, TurnedShapesOverlapWhatTheyTouch) {
  const Rectangle rectangle({0, 0}, 0, {2, 2});
  EXPECT_TRUE(rectangle.IsOverlapping(Rectangle({2, 0}, 0, {2, 2})));
  EXPECT_TRUE(rectangle.IsOverlapping(AARectangle({2, 0}, {2, 2})));
  EXPECT_FALSE(rectangle.IsOverlapping(AARectangle({2 + Fixed::Epsilon, 0}, {2, 2})));

  const Box box(Fixed3::Zero, Fixed3::Zero, {2, 2, 2});
  EXPECT_TRUE(box.IsOverlapping(Box({2, 0, 0}, Fixed3::Zero, {2, 2, 2})));
  EXPECT_TRUE(box.IsOverlapping(AABox({2, 0, 0}, {2, 2, 2})));
  EXPECT_FALSE(box.IsOverlapping(AABox({2 + Fixed::Epsilon, 0, 0}, {2, 2, 2})));
}

TEST(BoxesTest, TurnedShapesMayFitWhereTheirBoundsDoNot) {
  // The diamond's corners reach 1.41 from its center, so its bounds begin at 0.59 and overlap the
  // square, which ends at 1. Along the diagonal its side begins 1.83 from the origin, beyond the
  // square's corner at 1.41.
  const Rectangle diamond({2, 2}, EIGHTH_TURN, {2, 2});
  const AARectangle square({0, 0}, {2, 2});
  EXPECT_TRUE(diamond.ToAxisAligned().IsOverlapping(square));
  EXPECT_FALSE(diamond.IsOverlapping(square));

  // These two are separated only along the cross product of one edge from each.
  const Box upright({0, 0, 0}, {0, 0, EIGHTH_TURN}, {2, 2, 8});
  // Both boxes turn an edge towards the other, each 1.41 from its center. They part at a distance
  // of 2.83, between the 2.9 here and the 2.8 below.
  const Box across({0, Fixed(2.9), 0}, {EIGHTH_TURN, 0, 0}, {8, 2, 2});
  EXPECT_FALSE(upright.IsOverlapping(across));
  EXPECT_TRUE(upright.IsOverlapping(Box({0, Fixed(2.8), 0}, {EIGHTH_TURN, 0, 0}, {8, 2, 2})));
}

TEST(BoxesTest, BoxesCastShadows) {
  const Box box({1, 2, 3}, {0, Fixed::PiOver2, 0}, {4, 2, 2});
  EXPECT_EQ(box.GetBoundingAABox(), AABox({1, 2, 3}, {2, 2, 4}));
  EXPECT_EQ(box.ProjectOnXZPlaneAxisAligned(), AARectangle({1, 3}, {2, 4}));

  // The ground projection of a rotated box covers its corners and little more.
  const Box turned(Fixed3::Zero, {0, EIGHTH_TURN, 0}, {8, 1, 2});
  const Rectangle shadow = turned.ProjectOnXZPlane();
  // Local points are fractions of the size, with the faces at 0.5. So 0.52 of the length 8 is
  // 4.16, just past the end at 4, and 0.55 of the width 2 is 1.1, just past the side at 1.
  EXPECT_TRUE(shadow.Contains(turned.TransformPoint({Fixed(0.49), 0, Fixed(0.49)}).XZ()));
  EXPECT_TRUE(shadow.Contains(turned.TransformPoint({Fixed(-0.49), 0, Fixed(0.49)}).XZ()));
  EXPECT_FALSE(shadow.Contains(turned.TransformPoint({Fixed(0.52), 0, 0}).XZ()));
  EXPECT_FALSE(shadow.Contains(turned.TransformPoint({0, 0, Fixed(0.55)}).XZ()));
}

// One size of zero is enough to be refused.
TEST(BoxesTest, RefusesFlatBoxes) { EXPECT_THROW(Box({0, 0, 0}, {0, 0, 0}, {1, 0, 1}), std::runtime_error); }

TEST(BoxesThreadsTest, OverlapsDoNotDependOnEachOther) {
  const auto countOverlaps = [](int32_t size) {
    int count = 0;
    for (int32_t i = 0; i < 200; ++i) {
      const Box box({i, 0, 0}, {0, i, 0}, {size, 1, 1});
      count += box.IsOverlapping(Box({100, 0, 0}, {i, 0, 0}, {1, 1, size})) ? 1 : 0;
    }
    return count;
  };
  std::array<int, 4> counts{};
  std::vector<std::thread> threads;
  for (size_t i = 0; i < counts.size(); ++i) {
    threads.emplace_back(
        [&counts, &countOverlaps, i] { counts[i] = countOverlaps(static_cast<int32_t>(10 * i + 10)); });
  }
  for (std::thread& thread : threads) thread.join();
  for (size_t i = 0; i < counts.size(); ++i) EXPECT_EQ(counts[i], countOverlaps(static_cast<int32_t>(10 * i + 10)));
}

}  // namespace
}  // namespace game
