#pragma once

#include <functional>
#include <string>

namespace game {

/// Takes what developers should hear of a match that goes on all the same. The host sets it before its first match;
/// matches may call it from several threads.
inline std::function<void(const std::string& text)> LogError = [](const std::string&) {};

}  // namespace game
