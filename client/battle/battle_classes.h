/*
 * Declares the function that registers classes of the battle view.
 */
#pragma once

#include "engine/assets/class_registry.h"

namespace game {

void RegisterBattleClasses(ClassRegistry& classes);

}  // namespace game
