#pragma once

namespace game {

class ClassRegistry;

void RegisterUnitDisplays(ClassRegistry& classes);

}  // namespace game
