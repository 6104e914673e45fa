#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace game {

void RegisterGraphicsClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({".shader", Shader::Load});
  classes.Register<Camera>("Camera");
  classes.Register<Material>("Material");
  classes.Register<MeshRenderer>("MeshRenderer");
}

}  // namespace game
