/*
 * Declares the function that registers the settings screen's component classes.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterSettingsScreenClasses(ClassRegistry& classes);

}  // namespace game
