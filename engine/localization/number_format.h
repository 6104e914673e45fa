#pragma once

#include <cstdint>
#include <string>

namespace game {

/// A whole number with its digits grouped as in the current `App`'s language: "12,500" or "12.500".
std::string FormatNumber(int64_t number);
/// The same with that many decimals: "1,250.5" or "1.250,5".
std::string FormatNumber(double number, int decimals);

}  // namespace game
