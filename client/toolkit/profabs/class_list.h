#pragma once

namespace game {

class ClassRegistry;

void RegisterProfabClasses(ClassRegistry& classes);

}  // namespace game
