#pragma once

namespace game {

class ClassRegistry;

void RegisterLayoutClasses(ClassRegistry& classes);

}  // namespace game
