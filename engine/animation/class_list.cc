/*
 * Enters the animation assets and components in a `ClassRegistry`, so that they can be found by
 * name and created when YAML is read.
 */
#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/randomize_animation_offset.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"

namespace game {

void RegisterAnimationClasses(ClassRegistry& classes) {
  classes.Register<AnimationClip>();
  classes.Register<Animator>();
  classes.Register<AnimatorController>();
  classes.Register<ClipPlayer>();
  classes.Register<RandomizeAnimationOffset>();
}

}  // namespace game
