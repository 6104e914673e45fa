// Fixed-point maths compared with the same work in floating point. Each result feeds the next step, as it does in the
// simulation.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "simulation/math/boxes.h"

namespace game {
namespace {

/// Measures a chain of 1000 steps.
template <class Value, class Step>
void Chain(benchmark::State& state, Value value, Step step) {
  for (auto _ : state) {
    // The value is carried over into the next iteration as well and is not reset. A step cannot
    // start before the last one has ended, so this measures latency rather than throughput.
    for (int i = 0; i < 1000; ++i) value = step(value);
    benchmark::DoNotOptimize(value);
  }
}

// The factors multiply to 1, so the value stays close to 3 however long the chain runs.
BENCHMARK_CAPTURE(Chain, two_products_double, 3.0, [](double x) { return x * 1.25 * 0.8; });
// The same factors as raw values with 32 fractional bits: 5 * 2^30 / 2^32 = 1.25, and 3435973837 /
// 2^32 is 0.8, rounded.
BENCHMARK_CAPTURE(Chain, two_products, Fixed(3),
                  [](Fixed x) { return x * Fixed::FromRaw(5LL << 30) * Fixed::FromRaw(3435973837); });
// The value swings between 3 and about 233.4, since dividing 700.25 by the quotient gives back the
// divisor.
BENCHMARK_CAPTURE(Chain, quotient_double, 3.0, [](double x) { return 700.25 / x; });
// The shifts bind more tightly than the bar: 700 in the whole part and 2^30 / 2^32 = 0.25 in the
// fraction.
BENCHMARK_CAPTURE(Chain, quotient, Fixed(3), [](Fixed x) { return Fixed::FromRaw(700LL << 32 | 1 << 30) / x; });
// Adding 100 keeps the value from shrinking towards 1. It goes from 3 to about 101.7 and settles
// near 110.5.
BENCHMARK_CAPTURE(Chain, root_double, 3.0, [](double x) { return std::sqrt(x) + 100; });
BENCHMARK_CAPTURE(Chain, root, Fixed(3), [](Fixed x) { return Fixed::Sqrt(x) + 100; });
// Adding 1 keeps the argument between 0 and 2.
BENCHMARK_CAPTURE(Chain, sine_double, 3.0, [](double x) { return std::sin(x) + 1; });
BENCHMARK_CAPTURE(Chain, sine, Fixed(3), [](Fixed x) { return Fixed::Sin(x) + 1; });
// Settles near 1.71, so the steps work on an ordinary angle and not on 0.
BENCHMARK_CAPTURE(Chain, arc_tangent_double, 3.0, [](double x) { return std::atan2(x, 2) + 1; });
BENCHMARK_CAPTURE(Chain, arc_tangent, Fixed(3), [](Fixed x) { return Fixed::Atan2(x, 2) + 1; });

struct Double3 {
  double x, y, z;
};
Double3 operator+(const Double3& a, const Double3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
Double3 operator*(const Double3& v, double scale) { return {v.x * scale, v.y * scale, v.z * scale}; }
double Dot(const Double3& a, const Double3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Double3 Cross(const Double3& a, const Double3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// Adding the same vector again makes each input longer than 1, so there is real work to do. The
// first step turns (2, 4, 6), of length 7.48, into about (0.27, 0.53, 0.80).
BENCHMARK_CAPTURE(Chain, normalise_double, Double3{1, 2, 3}, [](const Double3& v) {
  const Double3 longer = v + Double3{1, 2, 3};
  const double length = std::sqrt(Dot(longer, longer));
  return Double3{longer.x / length, longer.y / length, longer.z / length};
});
BENCHMARK_CAPTURE(Chain, normalise, Fixed3(1, 2, 3),
                  [](const Fixed3& v) { return (v + Fixed3(1, 2, 3)).Normalized(); });

/// The time at which a ray enters the box from -1 to 1, or 0 on a miss.
double Raycast(const Double3& origin, const Double3& directionFrac) {
  // The second parameter holds the reciprocals of the direction, so the times at which the ray
  // meets the two planes of an axis need a product and no division.
  const Double3 a = {(-1 - origin.x) * directionFrac.x, (-1 - origin.y) * directionFrac.y,
                     (-1 - origin.z) * directionFrac.z};
  const Double3 b = {(1 - origin.x) * directionFrac.x, (1 - origin.y) * directionFrac.y,
                     (1 - origin.z) * directionFrac.z};
  // The ray is inside once it has entered the slabs of all three axes, hence the largest of the
  // entries, and until it leaves the first of them, hence the smallest of the exits.
  const double entry = std::max({std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)});
  const double exit = std::min({std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)});
  // A negative exit means that the box lies behind the origin. From an origin inside the box, the
  // entry that is returned is negative.
  return exit < 0 || entry > exit ? 0 : entry;
}

// The result moves the next origin. From time 0 the ray starts at x = -10 and enters at 9; from 9
// it starts at x = -1, on the face, and enters at 0. Both are hits, and they take turns.
BENCHMARK_CAPTURE(Chain, ray_against_box_double, 0.0, [](double time) {
  return Raycast({time - 10, 0.5, 0.5}, {1, 100, 100});
});
BENCHMARK_CAPTURE(Chain, ray_against_box, Fixed(0),
                  [box = AABox(Fixed3::Zero, {2, 2, 2}),
                   ray = Ray3D({}, {1, Fixed(0.01), Fixed(0.01)})](Fixed time) mutable {
                    // Only the origin changes between steps. The lambda has to be mutable because
                    // it writes to its own copy of the ray.
                    ray.Origin = {time - 10, Fixed::Half, Fixed::Half};
                    return box.Raycast(ray).time;
                  });

// The axes carry the full edge lengths, not unit length, so a corner lies half of each axis away
// from the position.
struct DoubleBox {
  Double3 position;
  std::array<Double3, 3> axes;

  std::array<Double3, 8> Corners() const {
    std::array<Double3, 8> corners;
    for (size_t i = 0; i < 8; ++i) {
      // The three low bits of the index choose the signs. Corner 5 is binary 101: plus on the
      // first axis, minus on the second, plus on the third.
      corners[i] = position + axes[0] * ((i & 1) != 0 ? 0.5 : -0.5) + axes[1] * ((i & 2) != 0 ? 0.5 : -0.5) +
                   axes[2] * ((i & 4) != 0 ? 0.5 : -0.5);
    }
    return corners;
  }
};

bool AreOverlapping(const DoubleBox& a, const DoubleBox& b) {
  const auto cornersA = a.Corners();
  const auto cornersB = b.Corners();
  const auto overlapOn = [&](const Double3& axis) {
    const auto project = [&axis](const std::array<Double3, 8>& corners) {
      // Starts inverted, so that the first corner replaces both ends.
      std::array<double, 2> interval = {1e300, -1e300};
      for (const Double3& corner : corners) {
        const double distance = Dot(corner, axis);
        interval = {std::min(interval[0], distance), std::max(interval[1], distance)};
      }
      return interval;
    };
    const auto [minA, maxA] = project(cornersA);
    const auto [minB, maxB] = project(cornersB);
    // Intervals that just touch count as overlapping.
    return minA <= maxB && minB <= maxA;
  };
  // The separating axis test: two boxes are apart exactly if their projections on one of 15 axes
  // are. The three axes of each box come first, then the nine cross products, and the first gap
  // ends the test.
  if (!std::ranges::all_of(a.axes, overlapOn) || !std::ranges::all_of(b.axes, overlapOn)) return false;
  for (const Double3& axisA : a.axes) {
    for (const Double3& axisB : b.axes) {
      // Parallel axes have a zero cross product. Both boxes then project to the single value 0,
      // which counts as overlap, so such a pair cannot separate them.
      if (!overlapOn(Cross(axisA, axisB))) return false;
    }
  }
  return true;
}

// Each overlap switches to the other box, so that every step depends on the previous result. Both boxes overlap.
BENCHMARK_CAPTURE(Chain, overlap_of_boxes_double, size_t{0},
                  [box = DoubleBox{{0, 0, 0}, {{{2, 0, 0}, {0, 2, 0}, {0, 0, 2}}}},
                   others = std::array<DoubleBox, 2>{
                       DoubleBox{{1, 1, 0}, {{{0, 1, 1}, {0, -1, 1}, {2, 0, 0}}}},
                       DoubleBox{{1, 0, 1}, {{{0, 1, 1}, {0, -1, 1}, {2, 0, 0}}}}}](size_t i) {
                    // While both boxes overlap, the index goes 0, 1, 0 and so on. A miss would
                    // leave it where it is.
                    return AreOverlapping(box, others[i]) ? 1 - i : i;
                  });
BENCHMARK_CAPTURE(Chain, overlap_of_boxes, size_t{0},
                  [box = Box({0, 0, 0}, {0, 0, 0}, {2, 2, 2}),
                   others = std::array<Box, 2>{Box({1, 1, 0}, {1, 1, 0}, {2, 2, 2}),
                                               Box({1, 0, 1}, {1, 1, 0}, {2, 2, 2})}](size_t i) {
                    return box.IsOverlapping(others[i]) ? 1 - i : i;
                  });

}  // namespace
}  // namespace game
