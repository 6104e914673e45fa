/*
 * Parses floating-point numbers strictly and splits texts, whatever locale the program has set.
 */
#include "base/text.h"

#include <locale.h>

#include <cmath>
#include <cstdlib>
#include <string>

namespace game {

// Not with std::from_chars, which the phones' libraries have only for whole numbers.
template <std::floating_point Number>
std::optional<Number> ParseNumber(std::string_view text) {
  static const locale_t decimalPoints = newlocale(LC_ALL_MASK, "C", nullptr);
  // Keeps out what strtod would accept but this function doesn't: leading spaces, a plus sign and
  // hexadecimal numbers such as 0x10.
  if (text.empty() || text[0] == '+' || text.find_first_not_of("0123456789.-+eEinfa") != text.npos) return std::nullopt;
  const std::string terminated(text);
  char* end = nullptr;
  const auto number = static_cast<Number>(strtod_l(terminated.c_str(), &end, decimalPoints));
  // 1e999 overflows to infinity and is refused, while a spelled-out inf is kept.
  const bool fits = !std::isinf(number) || terminated.ends_with("inf");
  if (!fits || end != terminated.c_str() + terminated.size()) return std::nullopt;
  return number;
}
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  // For a,,b the pieces are a, an empty one and b. An empty text gives one empty piece.
  for (size_t end = text.find(separator); end != std::string_view::npos; end = text.find(separator)) {
    pieces.push_back(text.substr(0, end));
    text.remove_prefix(end + 1);
  }
  pieces.push_back(text);
  return pieces;
}

}  // namespace game
