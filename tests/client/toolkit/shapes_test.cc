/*
 * Checks the way from transforms to fixed-point shapes and from shapes to debug lines. Floats are
 * converted to fixed numbers, builders make shapes from a transform, and outlines are drawn into a
 * list of lines that the tests compare with points worked out by hand. The order of the lines
 * counts where ElementsAre is used.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <stdexcept>
#include <vector>

#include "client/toolkit/fixed_conversions.h"
#include "client/toolkit/shape_builders.h"
#include "client/toolkit/shape_outlines.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using Lines = std::vector<DebugLines::Line>;

template <class... Args>
Lines Outline(const Args&... args) {
  DebugLines lines;
  DrawDebugLines(lines, args...);
  return lines.Lines();
}

// The color is ignored; the test for arcs checks it separately.
auto IsLine(Vector3 from, Vector3 to) { return testing::FieldsAre(IsNear(from), IsNear(to), testing::_); }

TEST(FixedConversions, TruncateAndSurviveAnyFloat) {
  // Raw values count steps of 2^-32, so 1.5 is 6442450944. The last number is half a step below
  // zero: truncation gives 0, where rounding down would give -1 step.
  const Fixed3 exact = ToFixed3({1.5f, -0.75f, -0x1p-33f});
  EXPECT_EQ(exact, Fixed3(Fixed::FromRaw(6442450944), Fixed::FromRaw(-3221225472), 0));
  EXPECT_EQ(ToVector3(exact), Vector3(1.5f, -0.75f, 0));
  EXPECT_EQ(ToVector2(Fixed2(Fixed::One + Fixed::Epsilon, 2)), Vector2(1, 2));
  // NaN becomes 0, and 2^31, which is just out of range, becomes the largest value instead of
  // overflowing.
  EXPECT_EQ(ToFixed2({NAN, 0x1p31f}), Fixed2(0, Fixed::MaxValue));
}

TEST(ShapeBuilders, TakeTheWorldPlacementAndTheLocalScale) {
  TestApp app({{"Root.yaml", R"(
Transform: {position: [2, 0, 4], scale: 10}
/Shape: {Transform: {rotation: [20, 250, 70], scale: [2, 4, 4]}}
)"}});
  const Transform& transform = app.Spawn("Root")->FindChild("Shape")->GetTransform();
  const Vector3 center(2, 0, 4);
  // Position comes from the world, but size from the local scale alone: the parent's scale of 10
  // doesn't count. The axis-aligned box also ignores the rotation.
  EXPECT_EQ(CreateAABox(transform), AABox({2, 0, 4}, {2, 4, 4}));
  // The simulation and the engine must agree on what Euler angles mean.
  EXPECT_THAT(ToVector3(CreateBox(transform).TransformPoint({1, 1, 1})),
              IsNear(center + transform.Rotation() * Vector3(2, 4, 4)));
  // The scale of 4 turns the radius 0.5 into 2 and the height 3 into 12, half of which puts Top 6
  // units from the center.
  const Capsule capsule = CreateCapsule(transform, 0.5f, 3);
  EXPECT_THAT(ToVector3(capsule.Top()), IsNear(center + transform.Up() * 6.0f));
  EXPECT_NEAR(static_cast<float>(capsule.Radius()), 2, 1e-3f);
  // A sphere grows with the length of the scale vector: the root of 4 + 16 + 16 is 6, and 0.5
  // times 6 is 3.
  EXPECT_EQ(CreateSphere(transform, 0.5f).Radius(), Fixed(3));
}

TEST(DebugLines, DrawArcsInTheirColorAndUnderTheirMatrix) {
  DebugLines lines;
  lines.Tint = {1, 0, 0, 1};
  lines.Matrix = glm::translate(Matrix4(1), {10, 0, 0});
  lines.CircleStep = 90;
  // Angle 0 points along +Y and -90 along +X. With a radius of 2 and the matrix moving x by 10,
  // the arc starts at 12 and ends at 8.
  lines.DrawCircle({0, 0, 1}, NO_ROTATION, 2, -90, 90);
  const Lines& arc = lines.Lines();
  ASSERT_THAT(arc, testing::ElementsAre(IsLine({12, 0, 1}, {10, 2, 1}), IsLine({10, 2, 1}, {8, 0, 1})));
  EXPECT_EQ(arc[0].Tint, lines.Tint);
}

TEST(DebugLines, RoundTheNumberOfSegmentsAndLimitIt) {
  // The default step is 5 degrees, so 13 degrees are 2.6 steps and give 3 segments, while 2
  // degrees give none. Negative and NaN angles draw nothing, and a huge one stops at 3600.
  const struct {
    float EndAngle;
    size_t Segments;
  } rows[] = {{360, 72}, {12.5f, 2}, {13, 3}, {2, 0}, {-90, 0}, {NAN, 0}, {1e30f, 3600}};
  DebugLines lines;
  for (const auto& row : rows) {
    lines.Clear();
    lines.DrawCircle(Vector3(0), WORLD_UP, 1, 0, row.EndAngle);
    EXPECT_EQ(lines.Lines().size(), row.Segments) << row.EndAngle;
  }
  lines.CircleStep = 0;
  EXPECT_THROW(lines.DrawCircle(Vector3(0), WORLD_UP, 1), std::invalid_argument);
}

TEST(ShapeOutlines, OfBoxesAreTheTopTheBottomAndTheSides) {
  // Corners 0 to 3 are the top and 4 to 7 the bottom, in the same order around. Flat rectangles
  // lie at height 0, with their second coordinate as z.
  const Vector3 c[] = {{0, 4, 6}, {2, 4, 6}, {2, 4, 0}, {0, 4, 0}, {0, 0, 6}, {2, 0, 6}, {2, 0, 0}, {0, 0, 0}};
  const auto edge = [&](int from, int to) { return IsLine(c[from], c[to]); };
  const auto edges = testing::ElementsAre(edge(0, 1), edge(1, 2), edge(2, 3), edge(3, 0), edge(4, 5), edge(5, 6),
                                          edge(6, 7), edge(7, 4), edge(0, 4), edge(1, 5), edge(2, 6), edge(3, 7));
  EXPECT_THAT(Outline(AABox({1, 2, 3}, {2, 4, 6})), edges);
  EXPECT_THAT(Outline(Box({1, 2, 3}, Fixed3(), {2, 4, 6})), edges);

  const auto bottom = testing::ElementsAre(edge(4, 5), edge(5, 6), edge(6, 7), edge(7, 4));
  EXPECT_THAT(Outline(AARectangle({1, 3}, {2, 6})), bottom);
  EXPECT_THAT(Outline(Rectangle({1, 3}, 0, {2, 6})), bottom);
}

TEST(ShapeOutlines, OfRaysAndSegmentsAreOneLine) {
  const auto line = testing::ElementsAre(IsLine({1, 0, 2}, {1, 0, 5}));
  EXPECT_THAT(Outline(Ray2D({1, 2}, {0, 1}), 3.0f), line);
  // The direction isn't normalized: its length of 3 is the length of the line.
  EXPECT_THAT(Outline(Ray3D({1, 0, 2}, {0, 0, 3})), line);
  EXPECT_THAT(Outline(LineSegment3D({1, 0, 2}, {1, 0, 5})), line);
}

TEST(ShapeOutlines, OfASphereAreCirclesAroundEachAxis) {
  const Lines lines = Outline(Sphere({1, 2, 3}, 2));
  ASSERT_EQ(lines.size(), 216u);
  // Each circle has 72 segments, so i / 72 picks the axis whose offset must be zero: first z, then
  // x, then y.
  const glm::length_t axes[] = {2, 0, 1};
  for (size_t i = 0; i < lines.size(); ++i) {
    const Vector3 offset = lines[i].To - Vector3(1, 2, 3);
    ASSERT_NEAR(glm::length(offset), 2, 1e-4f);
    ASSERT_NEAR(offset[axes[i / 72]], 0, 1e-4f);
  }
}

TEST(ShapeOutlines, OfATiltedCapsuleLieOnItsSurface) {
  const Capsule capsule({1, 2, 3}, {1, 2, 0}, Fixed3::One, 1, 4);
  const LineSegment3D axis(capsule.Top(), capsule.Bottom());
  const Lines lines = Outline(capsule);
  ASSERT_EQ(lines.size(), 292u);
  // The distance is measured to the segment between Top and Bottom, so it equals the radius on the
  // round ends too.
  for (const DebugLines::Line& line : lines) {
    ASSERT_NEAR(static_cast<float>(axis.GetDistance(ToFixed3(line.To))), 1, 1e-3f);
  }
}

}  // namespace
}  // namespace game
