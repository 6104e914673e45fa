#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/canvas/rect_transform.h"

namespace game {

void RegisterCanvasClasses(ClassRegistry& classes) { classes.Register<RectTransform>("RectTransform"); }

}  // namespace game
