/*
 * Enters the effect classes in the registry that the caller passes in, with one template call for
 * each type.
 */
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/effects/line_renderer.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/trail_renderer.h"

namespace game {

void RegisterEffectClasses(ClassRegistry& classes) {
  classes.Register<LineRenderer>();
  classes.Register<ParticleSystem>();
  classes.Register<TrailRenderer>();
}

}  // namespace game
