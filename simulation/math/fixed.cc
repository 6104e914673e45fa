#include "simulation/math/fixed.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

namespace game {

Fixed::Fixed(double value) {
  const double raw = value * 0x1p32;
  if (std::isnan(raw)) return;
  RawValue = raw >= 0x1p63 ? MAX_VALUE : raw < -0x1p63 ? MIN_VALUE : static_cast<int64_t>(raw);
}

namespace {

__extension__ using Uint128 = unsigned __int128;

constexpr uint64_t MultiplyHigh(uint64_t a, uint64_t b) { return static_cast<uint64_t>((Uint128{a} * b) >> 64); }

/// An estimate of 1 / sqrt(a) that is a line: Start - Slope * a, both with 62 fractional bits.
struct InverseRootLine {
  uint64_t Start, Slope;
};

/// One for each 1/128 step of a from 1/4 to 1. A Newton step from r, the inverse root at the step's midpoint, leads to
/// r * 3 / 2 - a * r^3 / 2.
constexpr std::array<InverseRootLine, 96> INVERSE_ROOTS = [] {
  std::array<InverseRootLine, 96> lines{};
  uint64_t root = 2 << 12;
  for (uint64_t i = 0; i < lines.size(); ++i) {
    while (root * root * (2 * i + 65) > uint64_t{1} << 32) --root;
    lines[i] = {(root * 3) << 49, (root * root * root) << 25};
  }
  return lines;
}();

}  // namespace

Fixed Fixed::Sqrt(Fixed x) {
  if (x < Zero) throw std::out_of_range("Negative value passed to Sqrt");
  if (x == Zero || x == One) return x;

  // Normalise x to a fraction a from 1/4 to 1. Two Newton steps then refine the 13-bit estimate of 1 / sqrt(a) to more
  // bits than the result needs.
  const int shift = CountLeadingZeroes(x.Bits()) & ~1;
  const uint64_t a = x.Bits() << shift;
  const InverseRootLine& line = INVERSE_ROOTS[(a >> 57) - 32];
  uint64_t inverse = line.Start - MultiplyHigh(a, line.Slope);
  for (int step = 0; step < 2; ++step) {
    inverse = MultiplyHigh(inverse, (uint64_t{3} << 60) - MultiplyHigh(a, MultiplyHigh(inverse, inverse))) << 3;
  }
  const uint64_t root = MultiplyHigh(a, inverse) >> (14 + shift / 2);

  // The root was truncated, so round it to nearest. The error is small enough that its low 64 bits suffice.
  const uint64_t error = (x.Bits() << FRACTIONAL_PLACES) - root * root;
  return FromRaw(Wrap(Wrap(error) > Wrap(root) ? root + 1 : root));
}

namespace {

struct DecimalFormat {
  size_t leastDecimals = 0;
  size_t mostDecimals = 0;
  bool hasGroups = false;
  bool isPercentage = false;
};

constexpr size_t MOST_DECIMALS = 28;  // more would overflow the arithmetic below

DecimalFormat ParseFormat(std::string_view text) {
  DecimalFormat format;
  std::string_view rest = text;
  const auto take = [&rest](char c) {
    const bool found = rest.starts_with(c);
    if (found) rest.remove_prefix(1);
    return found;
  };
  if (take('N') || take('n')) {
    format.hasGroups = true;
    if (rest.size() == 1 && rest[0] >= '0' && rest[0] <= '9') {
      format.leastDecimals = format.mostDecimals = static_cast<size_t>(rest[0] - '0');
      return format;
    }
  } else if (take('0')) {
    if (take('.')) {
      while (take('0')) ++format.leastDecimals;
      format.mostDecimals = format.leastDecimals;
      while (take('#')) ++format.mostDecimals;
    }
    format.isPercentage = take('%');
    if (rest.empty() && format.mostDecimals <= MOST_DECIMALS) return format;
  }
  throw std::invalid_argument(fmt::format("[Fixed] Unknown number format: {}", text));
}

}  // namespace

std::string Fixed::ToString() const { return ToString("0.############################"); }

std::string Fixed::ToString(std::string_view formatText) const {
  const DecimalFormat format = ParseFormat(formatText);
  Uint128 unit = 1;
  for (size_t i = 0; i < format.mostDecimals; ++i) unit *= 10;

  const Uint128 magnitude = Uint128{Magnitude()} * (format.isPercentage ? 100U : 1U);
  const Uint128 fraction = magnitude & static_cast<uint64_t>(FRACTION_MASK);
  const Uint128 decimals = (fraction * unit + ONE / 2) >> FRACTIONAL_PLACES;
  const Uint128 whole = (magnitude >> FRACTIONAL_PLACES) + decimals / unit;

  std::string text = fmt::format("{}", whole);
  if (format.hasGroups) {
    for (size_t i = text.size(); i > 3; i -= 3) text.insert(i - 3, ",");
  }
  std::string behindPoint = fmt::format("{:0{}}", decimals % unit, format.mostDecimals);
  behindPoint.resize(format.mostDecimals);
  while (behindPoint.size() > format.leastDecimals && behindPoint.back() == '0') behindPoint.pop_back();
  if (!behindPoint.empty()) text += '.' + behindPoint;
  if (RawValue < 0 && text.find_first_of("123456789") != std::string::npos) text.insert(0, "-");
  if (format.isPercentage) text += '%';
  return text;
}

}  // namespace game
