#include "engine/unused/class_list.h"

#include "engine/assets/class_registry.h"
#include "engine/unused/attach_to_scene_object.h"
#include "engine/unused/camera_depth_matcher.h"
#include "engine/unused/camera_fixed_width.h"
#include "engine/unused/disable_audio.h"
#include "engine/unused/menu_scene_renderer.h"
#include "engine/unused/particle_player.h"
#include "engine/unused/spawn_scene_objects.h"
#include "engine/unused/unscaled_animation_player.h"

namespace game {

void RegisterUnusedEngineClasses(ClassRegistry& classes) {
  classes.Register<AttachToSceneObject>();
  classes.Register<CameraDepthMatcher>();
  classes.Register<CameraFixedWidth>();
  classes.Register<DisableAudio>();
  classes.Register<MenuSceneRenderer>();
  classes.Register<ParticlePlayer>();
  classes.Register<SpawnSceneObjects>();
  classes.Register<UnscaledAnimationPlayer>();
}

}  // namespace game
