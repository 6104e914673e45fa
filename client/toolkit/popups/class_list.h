#pragma once

namespace game {

class ClassRegistry;

void RegisterPopupClasses(ClassRegistry& classes);

}  // namespace game
