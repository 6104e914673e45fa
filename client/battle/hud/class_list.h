/*
 * Declares the function that registers the battle HUD's component classes.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterHudClasses(ClassRegistry& classes);

}  // namespace game
