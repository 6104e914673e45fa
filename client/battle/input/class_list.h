/*
 * Declares the registration of the battlefield input classes.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterWorldInput(ClassRegistry& classes);

}  // namespace game
