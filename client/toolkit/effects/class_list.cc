/*
 * Registers the toolkit's effect components, by type, with the registry that the caller passes in.
 * It keeps no state of its own. A new component class needs its header included above and a line
 * in the function, unless its own file registers it, as the evaluated properties do.
 */
#include "client/toolkit/effects/class_list.h"

#include "client/toolkit/effects/animated_visibility.h"
#include "client/toolkit/effects/animation_helpers.h"
#include "client/toolkit/effects/border_graphic.h"
#include "client/toolkit/effects/evaluated_properties.h"
#include "client/toolkit/effects/generic_sub_transition.h"
#include "client/toolkit/effects/gradient.h"
#include "client/toolkit/effects/menu_transition_controller.h"
#include "client/toolkit/effects/multi_image_fill.h"
#include "client/toolkit/effects/multiply_color.h"
#include "client/toolkit/effects/top_of_screen.h"
#include "client/toolkit/effects/transition_preset.h"
#include "client/toolkit/effects/ui_texture.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterToolkitEffectClasses(ClassRegistry& classes) {
  classes.Register<AnimatedVisibility>();
  classes.Register<ArcBetween>();
  classes.Register<BorderGraphic>();
  classes.Register<DelayedAnimationPlay>();
  classes.Register<GenericSubTransition>();
  classes.Register<Gradient>();
  classes.Register<LerpBetween>();
  classes.Register<MenuTransitionController>();
  classes.Register<MultiImageFill>();
  classes.Register<MultiplyColor>();
  classes.Register<TopOfScreen>();
  classes.Register<TransitionPreset>();
  classes.Register<UITexture>();
  // These classes are in an unnamed namespace in their source file and can't be named here, so
  // that file registers them.
  RegisterEvaluatedProperties(classes);
}

}  // namespace game
