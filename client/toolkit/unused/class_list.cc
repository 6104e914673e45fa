/*
 * Makes the toolkit's classes known to a `ClassRegistry` that the caller passes in. Each
 * `Register` call is a template call on a concrete type, so the header that defines the class has
 * to be included above. One header can supply several classes, as grid.h does with `Grid` and
 * `IntersectedGrid`, so the includes and the calls don't pair up one to one. Nothing is created
 * here, and no state is kept outside the registry.
 */
#include "client/toolkit/unused/class_list.h"

#include "client/toolkit/unused/activation_helpers.h"
#include "client/toolkit/unused/anchor_layout_group.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "client/toolkit/unused/animated_desaturation.h"
#include "client/toolkit/unused/button_settings.h"
#include "client/toolkit/unused/button_states.h"
#include "client/toolkit/unused/color_profab_setting.h"
#include "client/toolkit/unused/coupled_objects.h"
#include "client/toolkit/unused/evaluated_properties.h"
#include "client/toolkit/unused/event_button.h"
#include "client/toolkit/unused/fixed_canvas_scaler.h"
#include "client/toolkit/unused/grid.h"
#include "client/toolkit/unused/local_rect_gradient.h"
#include "client/toolkit/unused/localized_time_remaining.h"
#include "client/toolkit/unused/masked_tabs.h"
#include "client/toolkit/unused/object_settings.h"
#include "client/toolkit/unused/playable_sequence.h"
#include "client/toolkit/unused/resource_image_profab_setting.h"
#include "client/toolkit/unused/scrollbar_hider.h"
#include "client/toolkit/unused/slideshow.h"
#include "client/toolkit/unused/stretch_to_fill.h"
#include "client/toolkit/unused/sub_scroll_rect.h"
#include "client/toolkit/unused/text_settings.h"
#include "client/toolkit/unused/toggle_state_events.h"
#include "client/toolkit/unused/ui_size_toggle.h"
#include "engine/assets/class_registry.h"

namespace game {

// A new class needs its own call here, even if its base class is in the list already. The calls
// are sorted by class name, with capitals before small letters, which makes a missing or doubled
// entry easy to spot.
void RegisterUnusedWidgets(ClassRegistry& classes) {
  classes.Register<AnchorLayoutGroup>();
  classes.Register<AnimateImageFill>();
  classes.Register<AnimatedDesaturation>();
  classes.Register<ButtonDisablerProfabSetting>();
  classes.Register<ButtonEventSenderProfabSetting>();
  // The two button states are behaviours for an animator's states and not scene components, but
  // they go through the same registry.
  classes.Register<ButtonLockedState>();
  classes.Register<ButtonUnlockState>();
  classes.Register<ColorProfabSetting>();
  classes.Register<DisableOnAwake>();
  classes.Register<EvaluatedGradientColor>();
  classes.Register<EvaluatedRichTextFontColorize>();
  classes.Register<EvaluatedRichTextFontDesaturate>();
  classes.Register<EvaluatedRotation>();
  classes.Register<EventButton>();
  classes.Register<FixedCanvasScaler>();
  classes.Register<Grid>();
  classes.Register<HideObjectsOnMaxSliderValue>();
  // Derives from `Grid`, which is registered separately because it can also be used by itself.
  classes.Register<IntersectedGrid>();
  classes.Register<LocalRectGradient>();
  classes.Register<LocalizedTimeRemaining>();
  classes.Register<MaskedTabs>();
  classes.Register<ObjectSelectorTabMask>();
  classes.Register<ParticlePlayOnEnable>();
  classes.Register<PlayableSequence>();
  classes.Register<RectTransformProfabSetting>();
  classes.Register<ResourceImageProfabSetting>();
  classes.Register<SceneObjectProfabSetting>();
  classes.Register<ScrollbarHider>();
  classes.Register<Slide>();
  classes.Register<Slideshow>();
  classes.Register<SlideshowSlider>();
  classes.Register<StretchToFill>();
  classes.Register<SubScrollRect>();
  classes.Register<TextAlignProfabSetting>();
  classes.Register<ToggleSetActive>();
  classes.Register<ToggleStateEvents>();
  classes.Register<TooltipProfabSetting>();
  classes.Register<UISizeToggle>();
  classes.Register<UpdateProfabTextOverride>();
}

}  // namespace game
