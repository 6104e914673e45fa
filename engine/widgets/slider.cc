/*
 * Turns a press, drag or tap into a value between two limits, and shows it with a fill, a handle
 * or both. `OnPointerDown` stores the offset to a grabbed handle, or else lets the value jump to
 * the finger, unless an object above takes drags. `Follow` adds the offset to the finger's share
 * of the track, and `SetValue` limits, shows and reports the result.
 */
#include "engine/widgets/slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/screen_points.h"
#include "engine/input/send_event.h"
#include "engine/widgets/tracks.h"

namespace game {

void Slider::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("min", min_);
  fields.Add("max", max_);
  fields.Add("value", value_);
  fields.Add("wholeNumbers", takesWholeNumbers_);
  fields.Add("vertical", isVertical_);
  fields.Add("fill", fill_);
  fields.Add("handle", handle_);
  fields.Add("onValueChanged", ValueChanged);
  fields.Add("SetValue", &Slider::SetValue);
}

// Limits and shows the value without raising `ValueChanged`, at creation as well.
void Slider::OnFieldsAnimated() {
  Selectable::OnFieldsAnimated();
  value_ = Limit(value_);
  ShowValue();
}

float Slider::Limit(float value) const {
  if (takesWholeNumbers_) value = std::round(value);
  // In this order, NaN and a maximum below the minimum both give the minimum.
  return std::max(min_, std::min(value, max_));
}

void Slider::SetValue(float value) {
  const float former = std::exchange(value_, Limit(value));
  // Needed even if the value stays, since a limit may have changed: 5 is drawn at 0.5 between 0
  // and 10, but at 0.25 once the maximum is 20.
  ShowValue();
  if (value_ != former) ValueChanged.Raise(value_);
}

float Slider::NormalizedValue() const { return max_ > min_ ? Clamp01((value_ - min_) / (max_ - min_)) : 0; }

void Slider::SetMin(float min) {
  min_ = min;
  SetValue(value_);
}

void Slider::SetMax(float max) {
  max_ = max;
  SetValue(value_);
}

void Slider::SetWholeNumbers(bool takesWholeNumbers) {
  takesWholeNumbers_ = takesWholeNumbers;
  SetValue(value_);
}

void Slider::ShowValue() {
  const float share = NormalizedValue();
  if (handle_) AnchorOnTrack(*handle_, GetAxis(), share, share);
  if (!fill_) return;
  if (const Ref<Image> image = fill_->GetComponent<Image>(); image && image->GetType() == Image::Type::Filled) {
    image->SetFillAmount(share);
  } else {
    AnchorOnTrack(*fill_, GetAxis(), 0, share);
  }
}

// Starts at the parent, since the slider takes drags itself.
bool Slider::IsInsideDraggable() const { return FindEventReceiver<IDragHandler>(Owner().Parent()) != nullptr; }

void Slider::OnInitializePotentialDrag(PointerEventData& event) {
  // A finger wobbles in a tap, which has to turn a switch all the same.
  if (!IsInsideDraggable() && !IsSwitch()) event.UsesDragThreshold = false;
}

void Slider::OnPointerDown(PointerEventData& event) {
  Selectable::OnPointerDown(event);
  if (!IsPressedBy(event)) return;
  // A handle that is taken by its edge doesn't jump.
  const bool isOnHandle = handle_ && ContainsScreenPoint(*handle_, event.Position);
  grabbedValue_ = isOnHandle ? std::optional(value_) : std::nullopt;
  // A handle at 0.5 that is taken at 0.53 gives -0.03, so a finger at 0.63 then means 0.6.
  grabOffset_ = isOnHandle ? NormalizedValue() - ShareAt(event.Position).value_or(NormalizedValue()) : 0;
  if (!isOnHandle && !IsInsideDraggable()) Follow(event);
}

void Slider::OnPointerClick(PointerEventData& event) {
  // Turns only if the press was on the handle and the value is still the same, so a click doesn't
  // undo what a drag has just turned.
  if (IsSwitch() && grabbedValue_ == value_ && Accepts(event)) return SetValue(value_ == min_ ? max_ : min_);
  // A press beside the handle left the offset at 0 and has waited until now, since it could have
  // begun a scroll.
  if (IsInsideDraggable() && grabOffset_ == 0) Follow(event);
}

bool Slider::WantsDrag(const PointerEventData& event) const {
  return IsPressedBy(event) && GetDragAxis(event) == GetAxis();
}

void Slider::OnDrag(PointerEventData& event) {
  if (IsPressedBy(event)) Follow(event);
}

std::optional<float> Slider::ShareAt(Vector2 position) const {
  const RectTransform& track = handle_ ? GetTrack(*handle_) : fill_ ? GetTrack(*fill_) : GetRectTransform(*this);
  return GetShareOfTrack(track, GetAxis(), position);
}

void Slider::Follow(const PointerEventData& event) {
  if (!Accepts(event)) return;
  // The share may lie outside 0..1 here; `Limit` brings the value back into range.
  if (const std::optional<float> share = ShareAt(event.Position)) SetNormalizedValue(*share + grabOffset_);
}

}  // namespace game
