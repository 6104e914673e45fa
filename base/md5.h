#pragma once

#include <string>
#include <string_view>

namespace game {

/// The MD5 digest as 32 lower-case hex digits. An empty text gives an empty text, so that a missing id stays missing.
/// MD5 is not secure: use it for identifiers only.
std::string ToMD5(std::string_view input);

}  // namespace game
