#pragma once

namespace game {

class ClassRegistry;

void RegisterReveal(ClassRegistry& classes);

}  // namespace game
