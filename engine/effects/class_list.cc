#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/effects/line_renderer.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/trail_renderer.h"
#include "engine/unused/attach_to_scene_object.h"
#include "engine/unused/particle_player.h"
#include "engine/unused/spawn_scene_objects.h"

namespace game {

void RegisterEffectClasses(ClassRegistry& classes) {
  classes.Register<AttachToSceneObject>();
  classes.Register<LineRenderer>();
  classes.Register<ParticlePlayer>();
  classes.Register<ParticleSystem>();
  classes.Register<SpawnSceneObjects>();
  classes.Register<TrailRenderer>();
}

}  // namespace game
