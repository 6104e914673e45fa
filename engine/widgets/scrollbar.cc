/*
 * Turns presses and drags along a track into a value from 0 to 1, and draws value and size as the
 * stretch that the handle covers. A press stores where the handle was taken, and drags subtract
 * that offset. `SetValue` moves the handle before it tells the listeners.
 */
#include "engine/widgets/scrollbar.h"

#include <algorithm>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/widgets/tracks.h"

namespace game {
namespace {

/// In the canvas's units.
constexpr float MIN_HANDLE_LENGTH = 32;

}  // namespace

void Scrollbar::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("handle", handle_);
  fields.Add("vertical", isVertical_);
  fields.Add("value", value_);
  fields.Add("size", size_);
  fields.Add("onValueChanged", ValueChanged);
}

void Scrollbar::OnFieldsAnimated() {
  Selectable::OnFieldsAnimated();
  ShowValue();
}

void Scrollbar::SetValue(float value) {
  if (std::exchange(value_, Clamp01(value)) == Clamp01(value)) return;
  ShowValue();
  ValueChanged.Raise(value_);
}

void Scrollbar::SetSize(float size) {
  if (std::exchange(size_, Clamp01(size)) != Clamp01(size)) ShowValue();
}

// Needs a handle. A track of 320 units gives at least 32 / 320 = 0.1. Below 64 units the least
// share stays 0.5, so an empty track doesn't divide by zero.
float Scrollbar::HandleShare() const {
  const float trackLength = GetTrack(*handle_).Size()[GetAxis()];
  return std::max(size_, MIN_HANDLE_LENGTH / std::max(trackLength, 2 * MIN_HANDLE_LENGTH));
}

void Scrollbar::ShowValue() {
  if (handle_) AnchorOnTrack(*handle_, GetAxis(), HandleStart(), HandleStart() + HandleShare());
}

std::optional<float> Scrollbar::ShareUnder(const PointerEventData& event) const {
  // A handle that fills the track can't move, and would make `OnDrag` divide by zero.
  if (!IsPressedBy(event) || !IsUsable() || !handle_ || HandleShare() >= 1) return std::nullopt;
  return GetShareOfTrack(GetTrack(*handle_), GetAxis(), event.Position);
}

void Scrollbar::OnInitializePotentialDrag(PointerEventData& event) { event.UsesDragThreshold = false; }

void Scrollbar::OnPointerDown(PointerEventData& event) {
  Selectable::OnPointerDown(event);
  const std::optional<float> share = ShareUnder(event);
  if (!share) return;
  grabOffset_ = *share - HandleStart();
  if (grabOffset_ >= 0 && grabOffset_ <= HandleShare()) return;
  // Takes the handle by its middle. With size 0.2 and value 0.5, a press at 0.9 gives (0.9 - 0.1)
  // / 0.8 = 1.
  grabOffset_ = HandleShare() / 2;
  OnDrag(event);
}

void Scrollbar::OnDrag(PointerEventData& event) {
  if (const std::optional<float> share = ShareUnder(event)) SetValue((*share - grabOffset_) / (1 - HandleShare()));
}

}  // namespace game
