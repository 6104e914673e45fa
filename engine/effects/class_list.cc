#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/effects/attach_to_scene_object.h"
#include "engine/effects/line_renderer.h"
#include "engine/effects/particle_player.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/spawn_scene_objects.h"
#include "engine/effects/trail_renderer.h"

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
