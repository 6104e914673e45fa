/*
 * Turns the place of its object into one number along the chosen axis and hands it to the listed
 * properties. This happens in each late frame and again after layouts, and SetValue drops a
 * repeated value, so the second call costs little if nothing has moved.
 */
#include "client/toolkit/lists/carousel_animator.h"

#include <utility>

#include "client/toolkit/effects/evaluated_properties.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/screen.h"
#include "engine/widgets/scroll_view.h"

namespace game {

void CarouselAnimator::Describe(Fields& fields) {
  fields.Add("direction", direction_);
  fields.Add("elements", elements_);
}

// A layout may still move its object after the late frame.
void CarouselAnimator::OnEnabled() { CanvasUpdater::Current().PostLayout.Subscribe<&CarouselAnimator::Follow>(this); }

void CarouselAnimator::OnDisabled() { CanvasUpdater::Current().PostLayout.UnsubscribeAll(this); }

Vector2 CarouselAnimator::GetCarouselPosition() const {
  // Without a canvas there is nothing to measure against, and the object counts as centred.
  if (!FindCanvas(*this)) return Vector2(0);
  const Ref<ScrollView> view = GetComponentInParents<ScrollView>();
  // On a screen 1920 wide, a point at 480 gives 0.25 * 2 - 1 = -0.5.
  if (!view) return LocalPointToScreenPoint(GetTransform(), {0, 0}) / Vector2(CurrentScreen().Size()) * 2.0f - 1.0f;
  const RectTransform& frame = view->Viewport();
  return GetCoordinate(frame.GetRect(), frame.InverseTransformPoint(GetTransform().Position())) * 2.0f - 1.0f;
}

void CarouselAnimator::SetValue(float value) {
  // `value_` starts out empty, so the first value gets through whatever it is.
  if (std::exchange(value_, value) == value) return;
  for (const Ref<IAnimatedProperty>& element : elements_) {
    if (element) element->SetValue(value);
  }
}

}  // namespace game
