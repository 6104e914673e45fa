#pragma once

namespace game {

class ClassRegistry;

void RegisterArmyMenu(ClassRegistry& classes);

}  // namespace game
