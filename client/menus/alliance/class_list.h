#pragma once

namespace game {

class ClassRegistry;

void RegisterAllianceMenu(ClassRegistry& classes);

}  // namespace game
