#pragma once

#include <functional>
#include <string>

#include "engine/core/routine.h"

namespace dtos::validation {
class ValidateGame;
}

namespace game {

/// Loads a stored match: a text asset with the JSON form of a `ValidateGame`. If that is missing or damaged, it logs an
/// error and ends without calling back.
Routine LoadReplay(std::string assetName, std::function<void(const dtos::validation::ValidateGame&)> receive);

}  // namespace game
