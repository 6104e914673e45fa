#pragma once

namespace game {

class ClassRegistry;

void RegisterTutorialBehaviours(ClassRegistry& classes);

}  // namespace game
