/*
 * Declares how the list widgets get registered, without including their headers.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterListClasses(ClassRegistry& classes);

}  // namespace game
