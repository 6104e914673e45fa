#pragma once

namespace game {

class ClassRegistry;

void RegisterMenuWidgets(ClassRegistry& classes);

}  // namespace game
