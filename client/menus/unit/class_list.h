/*
 * Declares the call that registers the unit menu's components.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterUnitMenu(ClassRegistry& classes);

}  // namespace game
