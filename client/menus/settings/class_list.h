/*
 * Declares the function that registers the settings menu's component classes.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterSettingsMenu(ClassRegistry& classes);

}  // namespace game
