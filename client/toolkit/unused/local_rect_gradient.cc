/*
 * Recomputes each frame which part of the gradient its object shows, from where its rectangle lies
 * within the parent's.
 */
#include "client/toolkit/unused/local_rect_gradient.h"

#include "engine/canvas/rect_transform.h"
#include "engine/scene/scene_object.h"

namespace game {

void LocalRectGradient::OnFrame() {
  // Without a parent rectangle to share, the object shows the whole gradient itself.
  if (!Owner().Parent() || !FindRectTransform(*Owner().Parent())) return SetRanges({0, 1}, {0, 1});
  const RectTransform& own = GetRectTransform(*this);
  const Rect parent = own.ParentRect();
  if (parent.width == 0 || parent.height == 0) return SetRanges({0, 0}, {0, 0});

  const Vector2 position = own.LocalPosition();
  // Adding the local position moves the object's own corners into the parent's space. Rotation and
  // scale aren't taken into account.
  const Vector2 min = GetCoordinate(parent, position + own.GetRect().Min());
  const Vector2 max = GetCoordinate(parent, position + own.GetRect().Max());
  SetRanges({min.x, max.x}, {min.y, max.y});
}

}  // namespace game
