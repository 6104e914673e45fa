/*
 * Computes sine and tangent by folding the angle into the range of a lookup table and
 * interpolating, and the inverse functions from a rational approximation of the arctangent. Cos
 * goes through Sin, while Asin and Acos go through Atan2 and share its small error.
 * MoveTowardsAngle and LerpAngle rest on DeltaAngle, which picks the shorter way round.
 */
#include <array>

#include "simulation/math/fixed.h"
#include "simulation/math/fixed_lut.h"

namespace game {
namespace {

constexpr Fixed LutEntry(const std::array<int64_t, FixedLut::LUT_SIZE>& table, int32_t index) {
  return Fixed::FromRaw(table[static_cast<size_t>(index)]);
}

/// Interpolates from the nearest entry towards the second nearest.
struct LutPosition {
  int32_t nearest;
  int32_t second;
  Fixed error;

  explicit LutPosition(Fixed angle) {
    const Fixed position = angle * FixedLut::LutInterval;
    nearest = Fixed::RoundToInt(position);
    error = position - nearest;
    second = nearest + Fixed::Sign(error);
  }

  // The error carries the sign, so adding this to a rising table's nearest entry works on either
  // side of it. Sin subtracts it where it reads the table backwards.
  Fixed Delta(Fixed nearestValue, Fixed secondValue) const { return error * Fixed::Abs(nearestValue - secondValue); }
};

}  // namespace

Fixed Fixed::Sin(Fixed x) {
  int64_t angle = x.RawValue % PI_TIMES_2;
  if (x.RawValue < 0) angle += PI_TIMES_2;
  const bool isBelowAxis = angle >= PI;
  angle %= PI;
  const bool isFalling = angle >= PI_OVER_2;
  // For 2 Pi / 3 this leaves Pi / 6, which counted from the table's end gives the sine of Pi / 3.
  if (isFalling) angle -= PI_OVER_2;

  const LutPosition position(FromRaw(angle));
  Fixed value;
  if (isFalling) {
    const int32_t last = FixedLut::LUT_SIZE - 1;
    const Fixed nearest = LutEntry(FixedLut::SinLut, last - position.nearest);
    value = nearest - position.Delta(nearest, LutEntry(FixedLut::SinLut, last - position.second));
  } else {
    const Fixed nearest = LutEntry(FixedLut::SinLut, position.nearest);
    value = nearest + position.Delta(nearest, LutEntry(FixedLut::SinLut, position.second));
  }
  return isBelowAxis ? -value : value;
}

Fixed Fixed::Cos(Fixed x) {
  // Shift positive angles downwards, so that large ones can't overflow.
  return Sin(x > Zero ? x - FromRaw(PI + PI_OVER_2) : x + PiOver2);
}

Fixed Fixed::Tan(Fixed x) {
  int64_t angle = x.RawValue % PI;
  bool isNegative = angle < 0;
  if (isNegative) angle = -angle;
  // tan(Pi - a) is -tan(a), so 3 Pi / 4 becomes Pi / 4 with the sign flipped, giving -1.
  if (angle > PI_OVER_2) {
    isNegative = !isNegative;
    angle = PI - angle;
  }
  const LutPosition position(FromRaw(angle));
  const Fixed nearest = LutEntry(FixedLut::TanLut, position.nearest);
  const Fixed value = nearest + position.Delta(nearest, LutEntry(FixedLut::TanLut, position.second));
  return isNegative ? -value : value;
}

Fixed Fixed::Atan2(Fixed y, Fixed x) {
  constexpr Fixed c = FromRaw(1202590842);  // 0.28
  const Fixed rightAngle = y < Zero ? -PiOver2 : PiOver2;
  if (x == Zero) return y == Zero ? Zero : rightAngle;

  const Fixed z = y / x;
  const Fixed flatDenominator = One + (c * z) * z;
  if (flatDenominator == MaxValue) return rightAngle;
  if (Abs(z) < One) {
    const Fixed angle = z / flatDenominator;
    if (x > Zero) return angle;
    return y < Zero ? angle - Pi : angle + Pi;
  }
  // For y = x = 1, z is 1 and the result is Pi / 2 - 1 / 1.28, about 0.790 where the exact angle
  // is 0.785.
  const Fixed steepDenominator = z * z + c;
  if (steepDenominator == Zero) return rightAngle;
  const Fixed angle = PiOver2 - z / steepDenominator;
  return y < Zero ? angle - Pi : angle;
}

Fixed Fixed::Asin(Fixed x) {
  // Rounding can push a sine just past 1, which would make the square root's argument negative.
  const Fixed sine = Clamp(x, -One, One);
  return Atan2(sine, Sqrt((One - sine) * (One + sine)));
}

Fixed Fixed::Acos(Fixed x) {
  const Fixed cosine = Clamp(x, -One, One);
  return Atan2(Sqrt((One - cosine) * (One + cosine)), cosine);
}

Fixed Fixed::ToSignedAngle(Fixed angle) {
  Fixed result = angle % PiTimes2;
  if (result > Pi) result -= PiTimes2;
  if (result < -Pi) result += PiTimes2;
  return result;
}

Fixed Fixed::DeltaAngle(Fixed current, Fixed target) {
  // From 10 to 350 degrees the difference is 340, which becomes -20.
  const Fixed difference = Repeat(target - current, PiTimes2);
  return difference > Pi ? difference - PiTimes2 : difference;
}

bool Fixed::MoveTowardsAngle(Fixed* current, Fixed target, Fixed maxDelta) {
  // The target is restated relative to *current, so the result isn't wrapped: going from 350
  // degrees to 10 ends at 370.
  return MoveTowards(current, *current + DeltaAngle(*current, target), maxDelta);
}

Fixed Fixed::LerpAngle(Fixed a, Fixed b, Fixed t) { return a + DeltaAngle(a, b) * Clamp01(t); }

}  // namespace game
