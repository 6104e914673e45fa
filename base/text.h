#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>
#include <vector>

namespace game {

/// The number that the whole text spells in decimals, in any locale. None if it is no number or doesn't fit the type.
template <std::floating_point Number>
std::optional<Number> ParseNumber(std::string_view text);
template <std::integral Number>
std::optional<Number> ParseNumber(std::string_view text) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

/// The pieces between the separators, empty ones included. They point into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

}  // namespace game
