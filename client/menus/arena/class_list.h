#pragma once

namespace game {

class ClassRegistry;

void RegisterArena(ClassRegistry& classes);

}  // namespace game
