#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/randomize_animation_offset.h"
#include "engine/animation/unscaled_animation_player.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"

namespace game {

void RegisterAnimationClasses(ClassRegistry& classes) {
  classes.Register<AnimationClip>("AnimationClip");
  classes.Register<Animator>("Animator");
  classes.Register<AnimatorController>("AnimatorController");
  classes.Register<ClipPlayer>("ClipPlayer");
  classes.Register<RandomizeAnimationOffset>("RandomizeAnimationOffset");
  classes.Register<UnscaledAnimationPlayer>("UnscaledAnimationPlayer");
}

}  // namespace game
