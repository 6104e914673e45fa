#pragma once

namespace game {

class ClassRegistry;

void RegisterTutorial(ClassRegistry& classes);

}  // namespace game
