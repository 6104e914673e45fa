#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"

namespace game {

void RegisterAnimationClasses(ClassRegistry& classes) {
  classes.Register<AnimationClip>("AnimationClip");
  classes.Register<Animator>("Animator");
  classes.Register<AnimatorController>("AnimatorController");
  classes.Register<ClipPlayer>("ClipPlayer");
}

}  // namespace game
