#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/text/font.h"
#include "engine/text/label.h"
#include "engine/text/text_style.h"

namespace game {

void RegisterTextClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({".font", Font::Load, Font::Build, ".bin"});
  classes.Register<Label>();
  classes.Register<TextGradient>();
  classes.Register<TextStyle>();
}

}  // namespace game
