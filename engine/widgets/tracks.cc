/*
 * Converts a point of the screen into a share of a track, and shares into the anchors that place a
 * handle there.
 */
#include "engine/widgets/tracks.h"

#include <cmath>

#include "engine/canvas/screen_points.h"

namespace game {

Axis GetDragAxis(const PointerEventData& event) {
  const Vector2 way = event.Position - event.PressPosition;
  // A tie, such as no movement at all, counts as vertical.
  return std::abs(way.x) > std::abs(way.y) ? HORIZONTAL : VERTICAL;
}

const RectTransform& GetTrack(const RectTransform& handle) {
  const SceneObject* parent = handle.Owner().Parent();
  // A handle without a parent is its own track.
  return parent ? GetRectTransform(*parent) : handle;
}

std::optional<float> GetShareOfTrack(const RectTransform& track, Axis axis, Vector2 screenPoint) {
  const std::optional<Vector2> local = ScreenPointToLocalPoint(track, screenPoint);
  if (!local) return std::nullopt;
  return GetCoordinate(track.GetRect(), *local)[axis];
}

void AnchorOnTrack(RectTransform& handle, Axis axis, float from, float to) {
  Vector2 min = handle.AnchorMin(), max = handle.AnchorMax();
  // Leaves the rectangle untouched when both anchors already have exactly these values.
  if (min[axis] == from && max[axis] == to) return;
  min[axis] = from;
  max[axis] = to;
  handle.SetAnchors(min, max);
}

}  // namespace game
