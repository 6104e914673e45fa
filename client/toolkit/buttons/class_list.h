#pragma once

namespace game {

class ClassRegistry;

void RegisterButtonClasses(ClassRegistry& classes);

}  // namespace game
