// What sliders, scroll bars and scroll views have in common. A track is the rectangle along which a handle moves.
#pragma once

#include <optional>

#include "engine/canvas/rect_transform.h"
#include "engine/input/event_handlers.h"

namespace game {

/// The axis along which the finger has gone furthest since the press.
Axis GetDragAxis(const PointerEventData& event);

/// The handle's parent. Throws if that is no rectangle.
const RectTransform& GetTrack(const RectTransform& handle);
/// Where a point of the screen lies along the track: 0 at its left or bottom end and 1 at the other, not clamped.
std::optional<float> GetShareOfTrack(const RectTransform& track, Axis axis, Vector2 screenPoint);
/// Anchors the handle between two such shares. Its offsets, and its anchors across the track, stay.
void AnchorOnTrack(RectTransform& handle, Axis axis, float from, float to);

}  // namespace game
