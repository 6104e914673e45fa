#pragma once

#include <string>
#include <string_view>

namespace game {

/// Converts UTF-8, for the rules that count in UTF-16 code units. Invalid bytes give arbitrary characters; texts from
/// parsed messages never have any.
std::u16string ToUtf16(std::string_view text);

}  // namespace game
