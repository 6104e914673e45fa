#include <gmock/gmock.h>

#include <algorithm>
#include <optional>

#include "engine/assets/codecs.h"
#include "engine/math/noise.h"
#include "engine/math/rect.h"
#include "engine/math/screen_space.h"
#include "engine/math/world_ray.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

TEST(Rects, GrowOnlyForPointsOutside) {
  EXPECT_EQ(Encapsulate(Rect{10, 20, 100, 50}, {0, 80}), (Rect{0, 20, 110, 60}));
  const Rect inexact{1000.1f, 0, 0.3f, 1};
  EXPECT_EQ(Encapsulate(inexact, {1000.2f, 1}), inexact);
}

TEST(Rects, GiveCoordinatesWithoutDividingByZero) {
  EXPECT_EQ(GetCoordinate({10, 20, 100, 50}, {60, 120}), Vector2(0.5f, 2));
  EXPECT_EQ(GetCoordinate({10, 20, 0, 50}, {60, 45}), Vector2(0, 0.5f));
}

struct Cutout final : Asset {
  void Describe(Fields& fields) override { fields.Add("area", Area); }
  Rect Area;
};

TEST(Rects, AreReadFromAssets) {
  TestApp app({{"Good.yaml", "Cutout: {area: [1, 2, 3, 4]}"}},
              [](AppOptions& options) { options.Classes.Register<Cutout>(); });
  EXPECT_EQ(app->GetAssets().Load<Cutout>("Good")->Area, (Rect{1, 2, 3, 4}));
}

TEST(ScreenSpace, RescalesEachAxisAndKeepsTheDepth) {
  EXPECT_EQ(RescalePixels({100, 50, 7}, {1080, 720}, {2160, 1080}), Vector3(200, 75, 7));
  EXPECT_EQ(RescalePixels({100, 50, 7}, {0, 0}, {2160, 1080}), Vector3(100, 50, 7));
  EXPECT_EQ(InvertScreenY({5, 100}, 1080), Vector2(5, 980));
}

TEST(WorldRays, MeetOnlyPlanesThatLieAhead) {
  const auto onFloor = [](WorldRay ray) { return ray.IntersectPlane({0, 1, 0}, WORLD_UP); };
  EXPECT_THAT(onFloor({{1, 5, 0}, {0, -2, 1}}), testing::Optional(IsNear(Vector3(1, 1, 2))));
  EXPECT_THAT(onFloor({{1, -5, 0}, WORLD_UP}), testing::Optional(IsNear(Vector3(1, 1, 0))));
  EXPECT_EQ(onFloor({{1, 5, 0}, WORLD_UP}), std::nullopt);
  EXPECT_EQ(onFloor({{1, 5, 0}, WORLD_RIGHT}), std::nullopt);
}

// Camera shakes sample the noise along one axis only.
TEST(Noise, IsSmoothAndSwingsAroundTheMiddleAlongAnAxis) {
  float lowest = 1, highest = 0, previous = PerlinNoise(0, 0);
  for (int i = 1; i < 1500; ++i) {
    const float value = PerlinNoise(static_cast<float>(i) / 100, 0);
    ASSERT_NEAR(value, previous, 0.03f);
    lowest = std::min(lowest, value);
    highest = std::max(highest, value);
    previous = value;
  }
  EXPECT_THAT(lowest, testing::AllOf(testing::Gt(0), testing::Lt(0.3f)));
  EXPECT_THAT(highest, testing::AllOf(testing::Gt(0.7f), testing::Lt(1)));
}

}  // namespace
}  // namespace game
