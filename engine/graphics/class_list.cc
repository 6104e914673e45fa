#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_events.h"
#include "engine/graphics/camera_shaker.h"
#include "engine/graphics/renderer.h"

namespace game {

void RegisterGraphicsClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({".shader", Shader::Load});
  classes.Register<Camera>();
  classes.Register<CameraEvents>();
  classes.Register<CameraShaker>();
  classes.Register<Material>();
  classes.Register<MeshRenderer>();
}

}  // namespace game
