#pragma once

#include <string_view>

#include "engine/core/object.h"

namespace game {

/// Logs the exception that is being handled, with the object and what it was doing. The object may be null.
void LogCurrentException(const Object* object, std::string_view activity);

/// Runs code of the game for the engine. An exception is logged and goes no further, so the client carries on.
template <class Action>
void Guard(const Object* object, std::string_view activity, Action&& action) {
  try {
    action();
  } catch (...) {
    LogCurrentException(object, activity);
  }
}

}  // namespace game
