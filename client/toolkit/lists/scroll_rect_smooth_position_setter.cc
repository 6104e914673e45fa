/*
 * Scrolls the view so that a chosen child of its content comes to the viewport's edge.
 * SetPositionToItem works out the target once, after the layout, and either jumps or sets a flag
 * for OnFrame to glide. The flag stays set on arrival, so the view is held there until Interrupt
 * clears it.
 */
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"

#include "client/toolkit/lists/scroll_glide.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/widgets/scrollbar.h"

namespace game {

void ScrollRectSmoothPositionSetter::Describe(Fields& fields) {
  fields.Add("autoScrollSpeed", autoScrollSpeed_);
  fields.Add("autoScrollInterruptable", autoScrollInterruptable_);
}

int ScrollRectSmoothPositionSetter::NumberOfItems() const {
  return View().Content() ? static_cast<int>(View().Content()->Owner().Children().size()) : 0;
}

float ScrollRectSmoothPositionSetter::GetPositionForItem(int itemIndex) const {
  const RectTransform* content = View().Content();
  if (!content) return 0;
  const RectTransform& item = GetRectTransform(*content->Owner().Children().at(static_cast<size_t>(itemIndex)));
  // The distance from the content's left or bottom edge, in the viewport's units. At 300 in
  // unscaled content of 1000 and a viewport of 400, the range is 600 and the result 0.5. At 800 it
  // is clamped to 1.
  const Vector2 corner = (Vector2(item.LocalPosition()) + item.GetRect().Min() - content->GetRect().Min()) *
                         Vector2(content->LocalScale());
  const float range = GetScrollRange(View(), GetAxis());
  return range > 0 ? Clamp01(corner[GetAxis()] / range) : 0;
}

void ScrollRectSmoothPositionSetter::SetPositionToItem(int itemIndex, bool instant) {
  CanvasUpdater::Current().Update();
  targetScrollPosition_ = GetPositionForItem(itemIndex);
  if (instant) {
    GlideTowards(View(), GetAxis(), targetScrollPosition_, 0);
  } else {
    isAutoScrolling_ = true;
  }
}

void ScrollRectSmoothPositionSetter::Interrupt() {
  if (autoScrollInterruptable_) isAutoScrolling_ = false;
}

void ScrollRectSmoothPositionSetter::OnFrame() {
  if (!isAutoScrolling_) return;
  // Checked before the glide, so that a press on the bar can stop it in the same frame.
  if (const Scrollbar* bar = View().Bar(GetAxis()); bar && bar->GetState() == Selectable::State::Pressed) Interrupt();
  if (isAutoScrolling_) GlideTowards(View(), GetAxis(), targetScrollPosition_, autoScrollSpeed_);
}

}  // namespace game
