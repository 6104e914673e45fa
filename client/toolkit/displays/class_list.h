/*
 * Declares the one function that registers the display classes.
 */
#pragma once

#include "engine/assets/class_registry.h"

namespace game {

void RegisterDisplayClasses(ClassRegistry& classes);

}  // namespace game
