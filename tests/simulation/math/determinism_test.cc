#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/math/capsule.h"
#include "simulation/math/fixed_hash.h"
#include "simulation/math/rng.h"

namespace game {
namespace {

// Recorded matches are replayed on other devices and on the server, so these results must never change: not with the
// compiler, its options, or an optimisation.
TEST(DeterminismTest, GivesTheSameBitsEverywhere) {
  RNG rng(2026);
  const auto draw = [&rng](int32_t range) { return RNGUtils::RandomBetween(rng, Fixed(-range), Fixed(range)); };
  const auto drawPoint = [&draw](int32_t range) {
    const Fixed x = draw(range);
    const Fixed y = draw(range);
    const Fixed z = draw(range);
    return Fixed3(x, y, z);
  };

  FixedHash hash;
  const auto addHit = [&](const RayHit3D& hit) {
    hash.Add(hit.isHit ? 1 : 0);
    hash.Add(hit.time);
    hash.Add(hit.surfaceNormal);
  };
  for (int i = 0; i < 1000; ++i) {
    const Fixed a = draw(1000);
    const Fixed b = draw(10);
    for (const Fixed result : {a * b, a / b, a % b, Fixed::Sqrt(Fixed::Abs(a)), Fixed::Sin(a), Fixed::Cos(a),
                               Fixed::Tan(a), Fixed::Atan2(a, b), Fixed::Acos(b / 10)}) {
      hash.Add(result);
    }

    const Fixed3 position = drawPoint(10);
    const Fixed3 angles = drawPoint(4);
    const Fixed3 size = drawPoint(3) + Fixed3::One * 4;
    const Fixed3 origin = drawPoint(20);
    const Ray3D ray(origin, (position - origin + drawPoint(3)).Normalized());
    const Box box(position, angles, size);
    const Capsule capsule(position, angles, size, 1, 2);
    addHit(box.Raycast(ray));
    hash.Add(box.FindClosestPoint(origin));
    hash.Add(box.GetBoundingAABox().Size());
    addHit(box.GetBoundingAABox().Raycast(ray));
    hash.Add(box.IsOverlapping(Box(origin / 2, size, angles)) ? 1 : 0);
    addHit(capsule.Raycast(ray));
    hash.Add(capsule.FindClosestPoint(origin));
    hash.Add(Fixed3::RotateTowards(position, origin, Fixed::Half));
  }
  EXPECT_EQ(hash.Value(), 13272888730732405067U);
}

}  // namespace
}  // namespace game
