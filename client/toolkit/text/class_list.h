/*
 * Declares the function that registers the text components with a registry.
 */
#pragma once

#include "engine/assets/class_registry.h"

namespace game {

void RegisterTextWidgets(ClassRegistry& classes);

}  // namespace game
