/*
 * Declares the call that registers the toolkit's effect components.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterToolkitEffectClasses(ClassRegistry& classes);

}  // namespace game
