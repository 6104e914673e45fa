#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game {

/// Writes every byte except ASCII letters, digits and `-._~` as `%XX`, as URLs do.
std::string PercentEncode(std::string_view bytes);

/// None if a `%` isn't followed by two hexadecimal digits.
std::optional<std::string> PercentDecode(std::string_view text);

}  // namespace game
