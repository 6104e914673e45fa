// Conversions between the screen's pixels and rectangles on canvases. A null camera means an overlay, whose world space
// is the screen. The forms without a camera take that of the object's canvas. A camera that draws into a target counts
// as stretched over the screen.
#pragma once

#include <optional>

#include "engine/canvas/rect_transform.h"

namespace game {

class Camera;

/// The point of the transform's xy plane that is seen at a point of the screen, in the transform's space. None if the
/// plane isn't seen there.
std::optional<Vector2> ScreenPointToLocalPoint(const Transform& transform, Vector2 screen, const Camera* camera);
std::optional<Vector2> ScreenPointToLocalPoint(const Transform& transform, Vector2 screen);

bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen, const Camera* camera);
bool ContainsScreenPoint(const RectTransform& rect, Vector2 screen);

Vector2 WorldToScreenPoint(Vector3 world, const Camera* camera);
Vector2 LocalPointToScreenPoint(const Transform& transform, Vector2 local);

}  // namespace game
