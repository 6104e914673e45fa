#pragma once

namespace game {

class ClassRegistry;

void RegisterStore(ClassRegistry& classes);

}  // namespace game
