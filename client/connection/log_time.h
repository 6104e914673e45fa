#pragma once

#include <string>

namespace game {

/// The client's local time of day for the network's log lines, such as "9:05:07.25".
std::string GetLogTime();

}  // namespace game
