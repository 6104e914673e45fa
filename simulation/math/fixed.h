#pragma once

#include <bit>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace game {

struct DivideByZeroError : std::domain_error {
  DivideByZeroError() : std::domain_error("Attempted to divide by zero.") {}
};

/// The only number type of the simulation: a signed 64-bit fixed-point value with 32 fractional bits.
///
/// Every operation gives the same bits on every device, including overflow and rounding, because recorded matches are
/// replayed on other devices. Sums and products wrap, products are floored, and quotients are rounded half away from
/// zero and saturate. Angles are in radians. Parameters that are changed in place are passed by pointer.
struct Fixed {
  static constexpr int64_t MAX_VALUE = INT64_MAX;
  static constexpr int64_t MIN_VALUE = INT64_MIN;
  static constexpr int NUM_BITS = 64;
  static constexpr int FRACTIONAL_PLACES = 32;
  static constexpr int64_t ONE = int64_t{1} << FRACTIONAL_PLACES;
  static constexpr int64_t PI = 0x3243F6A88;
  static constexpr int64_t PI_OVER_2 = 0x1921FB544;
  static constexpr int64_t PI_TIMES_2 = 0x6487ED511;  // one more than twice PI

  static const Fixed MaxValue, MinValue, One, Zero, Half, Pi, PiOver2, PiTimes2;
  static const Fixed Epsilon;      // the smallest step, 2^-32
  static const Fixed SmallNumber;  // 2^-10
  static const Fixed BigNumber;    // 2^23
  static const Fixed Deg2Rad, Rad2Deg;

  int64_t RawValue = 0;

  constexpr Fixed() = default;
  constexpr Fixed(int32_t value) : RawValue(int64_t{value} * ONE) {}
  static constexpr Fixed FromRaw(int64_t rawValue) {
    Fixed result;
    result.RawValue = rawValue;
    return result;
  }

  /// Floating point is for the UI and for authored data, never for the simulation. Out-of-range values saturate, and
  /// NaN becomes zero.
  explicit Fixed(double value);
  explicit Fixed(float value) : Fixed(static_cast<double>(value)) {}
  explicit constexpr Fixed(int64_t value) : RawValue(Wrap(static_cast<uint64_t>(value) << FRACTIONAL_PLACES)) {}

  explicit constexpr operator int64_t() const { return RawValue >> FRACTIONAL_PLACES; }
  explicit constexpr operator int32_t() const { return static_cast<int32_t>(RawValue >> FRACTIONAL_PLACES); }
  explicit constexpr operator float() const { return static_cast<float>(RawValue) * 0x1p-32F; }
  explicit constexpr operator double() const { return static_cast<double>(RawValue) * 0x1p-32; }

  friend constexpr bool operator==(Fixed, Fixed) = default;
  friend constexpr auto operator<=>(Fixed, Fixed) = default;

  friend constexpr Fixed operator+(Fixed x, Fixed y) { return FromRaw(Wrap(x.Bits() + y.Bits())); }
  friend constexpr Fixed operator-(Fixed x, Fixed y) { return FromRaw(Wrap(x.Bits() - y.Bits())); }
  friend constexpr Fixed operator-(Fixed x) { return FromRaw(x.RawValue == MIN_VALUE ? MAX_VALUE : -x.RawValue); }
  friend constexpr Fixed operator*(Fixed x, Fixed y) {
    return FromRaw(static_cast<int64_t>((Int128{x.RawValue} * y.RawValue) >> FRACTIONAL_PLACES));
  }
  friend constexpr Fixed operator*(Fixed x, int32_t n) {
    return FromRaw(Wrap(x.Bits() * static_cast<uint64_t>(int64_t{n})));
  }
  friend constexpr Fixed operator*(int32_t n, Fixed x) { return x * n; }
  friend constexpr Fixed operator/(Fixed x, Fixed y);
  friend constexpr Fixed operator%(Fixed x, Fixed y) {
    if (y.RawValue == 0) throw DivideByZeroError();
    return FromRaw(y.RawValue == -1 ? 0 : x.RawValue % y.RawValue);
  }

  constexpr Fixed& operator+=(Fixed other) { return *this = *this + other; }
  constexpr Fixed& operator-=(Fixed other) { return *this = *this - other; }
  constexpr Fixed& operator*=(Fixed other) { return *this = *this * other; }
  constexpr Fixed& operator/=(Fixed other) { return *this = *this / other; }

  static constexpr Fixed Abs(Fixed v) { return v.RawValue < 0 ? FromRaw(Wrap(-v.Bits())) : v; }
  static constexpr int32_t Sign(Fixed v) { return (v.RawValue > 0) - (v.RawValue < 0); }
  static constexpr Fixed Min(Fixed a, Fixed b) { return a < b ? a : b; }
  static constexpr Fixed Min(Fixed a, Fixed b, Fixed c) { return Min(Min(a, b), c); }
  static constexpr Fixed Max(Fixed a, Fixed b) { return a > b ? a : b; }
  static constexpr Fixed Max(Fixed a, Fixed b, Fixed c) { return Max(Max(a, b), c); }

  /// If min > max, the test against min comes first.
  static constexpr Fixed Clamp(Fixed value, Fixed min, Fixed max) {
    return value < min ? min : value > max ? max : value;
  }
  /// Returns whether the value was changed.
  static constexpr bool Clamp(Fixed* value, Fixed min, Fixed max) {
    const Fixed before = *value;
    *value = Clamp(before, min, max);
    return *value != before;
  }
  static constexpr Fixed Clamp01(Fixed value) { return Clamp(value, 0, 1); }

  static constexpr Fixed Floor(Fixed v) { return FromRaw(v.RawValue & ~FRACTION_MASK); }
  static constexpr Fixed Ceiling(Fixed v) { return Fraction(v) == 0 ? v : Floor(v) + 1; }
  /// The nearest integer, ties to the even one.
  static constexpr Fixed Round(Fixed v) {
    const Fixed floor = Floor(v);
    const int64_t fraction = Fraction(v);
    const bool isOdd = (floor.RawValue & ONE) != 0;
    return fraction > ONE / 2 || (fraction == ONE / 2 && isOdd) ? floor + 1 : floor;
  }
  static constexpr int32_t FloorToInt(Fixed v) { return static_cast<int32_t>(v); }
  static constexpr int32_t CeilToInt(Fixed v) { return static_cast<int32_t>(Ceiling(v)); }
  static constexpr int32_t RoundToInt(Fixed v) { return static_cast<int32_t>(Round(v)); }
  static constexpr uint8_t RoundToByte(Fixed v) { return static_cast<uint8_t>(RoundToInt(v)); }

  static constexpr Fixed Lerp(Fixed a, Fixed b, Fixed t) { return LerpUnclamped(a, b, Clamp01(t)); }
  static constexpr Fixed LerpUnclamped(Fixed min, Fixed max, Fixed t) { return min + (max - min) * t; }
  static constexpr Fixed InverseLerp(Fixed value, Fixed a, Fixed b) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
  }
  /// Wraps t into the range from zero to length.
  static constexpr Fixed Repeat(Fixed t, Fixed length) { return t - length * FloorToInt(t / length); }
  /// Returns whether the target was reached.
  static constexpr bool MoveTowards(Fixed* current, Fixed target, Fixed maxDelta) {
    const Fixed difference = target - *current;
    const bool reached = Abs(difference) <= maxDelta;
    *current = reached ? target : *current + Sign(difference) * maxDelta;
    return reached;
  }
  static constexpr bool Aprox(Fixed a, Fixed b) { return Abs(b - a).RawValue < SMALL_NUMBER; }
  static constexpr int CountLeadingZeroes(uint64_t x) { return std::countl_zero(x); }

  /// Throws std::out_of_range for a negative value.
  static Fixed Sqrt(Fixed x);
  static Fixed Sin(Fixed x);
  static Fixed Cos(Fixed x);
  static Fixed Tan(Fixed x);
  /// An approximation with an error of up to 0.005. The result is meaningless if one argument is more than 46341 times
  /// the other, because the square of their ratio overflows.
  static Fixed Atan2(Fixed y, Fixed x);
  static Fixed Asin(Fixed x);
  static Fixed Acos(Fixed x);

  /// Wraps the angle into the range from -Pi to Pi.
  static Fixed ToSignedAngle(Fixed angle);
  /// The shortest signed rotation from `current` to `target`.
  static Fixed DeltaAngle(Fixed current, Fixed target);
  static bool MoveTowardsAngle(Fixed* current, Fixed target, Fixed maxDelta);
  static Fixed LerpAngle(Fixed a, Fixed b, Fixed t);

  /// The value in decimal, independent of the locale, with as many decimals as needed, up to 28.
  std::string ToString() const;
  /// Formats: "0.00" (exactly that many decimals), "0.#" (up to that many), either one followed by "%", and "N2"
  /// (exactly that many, with thousands separators). Halves are rounded away from zero.
  std::string ToString(std::string_view format) const;

 private:
  __extension__ using Int128 = __int128;
  __extension__ using Uint128 = unsigned __int128;
  static constexpr int64_t FRACTION_MASK = ONE - 1;
  static constexpr int64_t SMALL_NUMBER = int64_t{1} << 22;

  static constexpr int64_t Wrap(uint64_t bits) { return static_cast<int64_t>(bits); }
  static constexpr int64_t Fraction(Fixed v) { return v.RawValue & FRACTION_MASK; }
  constexpr uint64_t Bits() const { return static_cast<uint64_t>(RawValue); }
  constexpr uint64_t Magnitude() const { return RawValue < 0 ? -Bits() : Bits(); }
};

inline constexpr Fixed Fixed::MaxValue = FromRaw(MAX_VALUE);
inline constexpr Fixed Fixed::MinValue = FromRaw(MIN_VALUE);
inline constexpr Fixed Fixed::One = FromRaw(ONE);
inline constexpr Fixed Fixed::Zero = FromRaw(0);
inline constexpr Fixed Fixed::Half = FromRaw(ONE / 2);
inline constexpr Fixed Fixed::Pi = FromRaw(PI);
inline constexpr Fixed Fixed::PiOver2 = FromRaw(PI_OVER_2);
inline constexpr Fixed Fixed::PiTimes2 = FromRaw(PI_TIMES_2);
inline constexpr Fixed Fixed::Epsilon = FromRaw(1);
inline constexpr Fixed Fixed::SmallNumber = FromRaw(SMALL_NUMBER);
inline constexpr Fixed Fixed::BigNumber = FromRaw(int64_t{1} << 55);
// Neither is the closest representable value. Don't correct them: stored data and recorded matches depend on them.
inline constexpr Fixed Fixed::Deg2Rad = FromRaw(0x0477D1A0);
inline constexpr Fixed Fixed::Rad2Deg = FromRaw(0x394BB84000);

constexpr Fixed operator/(Fixed x, Fixed y) {
  if (y == Fixed::Zero) throw DivideByZeroError();
  if (x == Fixed::Zero || y == Fixed::One) return x;  // very common, and a division is slow
  const bool isNegative = (x.RawValue ^ y.RawValue) < 0;
  const uint64_t dividend = x.Magnitude();
  const uint64_t divisor = y.Magnitude();
  if (dividend >> 31 >= divisor) return isNegative ? Fixed::MinValue : Fixed::MaxValue;

  const Fixed::Uint128 shifted = Fixed::Uint128{dividend} << Fixed::FRACTIONAL_PLACES;
  // Most dividends are below one, such as the parts of a direction, and a short division is much faster.
  const bool isShort = dividend >> Fixed::FRACTIONAL_PLACES == 0;
  uint64_t quotient = isShort ? static_cast<uint64_t>(shifted) / divisor : static_cast<uint64_t>(shifted / divisor);
  const uint64_t remainder = static_cast<uint64_t>(shifted) - quotient * divisor;
  if (remainder >= divisor - remainder) ++quotient;
  return Fixed::FromRaw(Fixed::Wrap(isNegative ? -quotient : quotient));
}

}  // namespace game

template <>
struct std::hash<game::Fixed> {
  constexpr size_t operator()(game::Fixed v) const noexcept {
    return static_cast<uint32_t>(v.RawValue ^ (v.RawValue >> game::Fixed::FRACTIONAL_PLACES));
  }
};
