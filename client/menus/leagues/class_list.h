/*
 * Declares the call that adds the league menus' classes to a ClassRegistry.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterLeagues(ClassRegistry& classes);

}  // namespace game
