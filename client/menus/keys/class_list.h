#pragma once

namespace game {

class ClassRegistry;

void RegisterKeys(ClassRegistry& classes);

}  // namespace game
