#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace game {

inline std::string DefaultTo(std::string_view source, std::string_view fallback) {
  return std::string(source.empty() ? fallback : source);
}

bool ContainsIgnoreCase(std::string_view source, std::string_view part);

/// With small letters in place of A to Z. It makes terms from the names of enumerators.
std::string ToLowerCase(std::string text);

/// Replaces each `{NAME}` with its value, and `{NAME:N0}` with its number in grouped digits. For formats that aren't
/// translated. Throws std::out_of_range for a name without a value, and std::invalid_argument for another format.
std::string Inject(std::string_view format, const std::map<std::string, std::variant<std::string, int64_t>>& values);

}  // namespace game
