#pragma once

#include <string_view>

namespace game {

/// Switches the language, and remembers it on the device. Returns false, and changes nothing, if there is no such one.
bool ChooseLanguage(std::string_view nameOrCode);

/// Switches to the language that the player chose, or else to the device's, if the game has it. Call it after the
/// translations were imported.
void RestoreLanguage();

}  // namespace game
