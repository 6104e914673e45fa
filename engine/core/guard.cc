#include "engine/core/guard.h"

#include <exception>
#include <string>

#include "base/log.h"

namespace game {

void LogCurrentException(const Object* object, std::string_view activity) {
  std::string problem = "An unknown exception";
  try {
    throw;
  } catch (const std::exception& error) {
    problem = error.what();
  } catch (...) {
  }
  const std::string place = object ? fmt::format("{} of {}", activity, object->DebugName()) : std::string(activity);
  Log::Write(LogType::Exception, fmt::format("{} (in {})", problem, place));
}

}  // namespace game
