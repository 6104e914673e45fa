#include "client/toolkit/effects/class_list.h"

#include "client/toolkit/effects/animated_desaturation.h"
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
  classes.Register<AnimatedDesaturation>("AnimatedDesaturation");
  classes.Register<AnimatedVisibility>("AnimatedVisibility");
  classes.Register<ArcBetween>("ArcBetween");
  classes.Register<BorderGraphic>("BorderGraphic");
  classes.Register<DelayedAnimationPlay>("DelayedAnimationPlay");
  classes.Register<GenericSubTransition>("GenericSubTransition");
  classes.Register<Gradient>("Gradient");
  classes.Register<LerpBetween>("LerpBetween");
  classes.Register<LocalRectGradient>("LocalRectGradient");
  classes.Register<MenuTransitionController>("MenuTransitionController");
  classes.Register<MultiImageFill>("MultiImageFill");
  classes.Register<MultiplyColor>("MultiplyColor");
  classes.Register<ParticlePlayOnEnable>("ParticlePlayOnEnable");
  classes.Register<TopOfScreen>("TopOfScreen");
  classes.Register<TransitionPreset>("TransitionPreset");
  classes.Register<UITexture>("UITexture");
  RegisterEvaluatedProperties(classes);
}

}  // namespace game
