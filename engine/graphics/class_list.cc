#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_events.h"
#include "engine/graphics/camera_shaker.h"
#include "engine/graphics/renderer.h"
#include "engine/unused/camera_depth_matcher.h"
#include "engine/unused/camera_fixed_width.h"
#include "engine/unused/menu_scene_renderer.h"

namespace game {

void RegisterGraphicsClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({".shader", Shader::Load});
  classes.Register<Camera>();
  classes.Register<CameraDepthMatcher>();
  classes.Register<CameraEvents>();
  classes.Register<CameraFixedWidth>();
  classes.Register<CameraShaker>();
  classes.Register<Material>();
  classes.Register<MenuSceneRenderer>();
  classes.Register<MeshRenderer>();
}

}  // namespace game
