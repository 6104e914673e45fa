#pragma once

#include <string>

namespace game {

/// 32 hexadecimal digits from the operating system's random source.
std::string RandomId();

}  // namespace game
