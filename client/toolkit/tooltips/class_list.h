/*
 * Declares the function that adds the tooltip classes to a registry.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterTooltipClasses(ClassRegistry& classes);

}  // namespace game
