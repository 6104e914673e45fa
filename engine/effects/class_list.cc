#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"

namespace game {

void RegisterEffectClasses(ClassRegistry&) {}

}  // namespace game
