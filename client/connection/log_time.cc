#include "client/connection/log_time.h"

#include <fmt/chrono.h>

#include "engine/core/clock.h"

namespace game {

std::string GetLogTime() {
  const UtcTime now = Time().UtcNow();
  const std::tm local = fmt::localtime(static_cast<std::time_t>(ToEpochSeconds(now)));
  const auto fraction = now - std::chrono::floor<std::chrono::seconds>(now);
  std::string text = fmt::format("{}:{:02}:{:02}.{:03}", local.tm_hour, local.tm_min, local.tm_sec,
                                 std::chrono::floor<std::chrono::milliseconds>(fraction).count());
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

}  // namespace game
