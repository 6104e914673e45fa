/*
 * Adds up the children's sizes along one axis and takes the largest across it, and then hands out
 * the space that the group really got. `MeasureChildren` leaves totals that `ArrangeAlong`
 * compares with the room. Both ask `GetChildSizes`, so that the totals and the cells match.
 */
#include "engine/canvas/linear_layout_group.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void LinearLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields.Add("spacing", spacing_);
  fields.Add("controlWidth", controlsSize_[HORIZONTAL]);
  fields.Add("controlHeight", controlsSize_[VERTICAL]);
  fields.Add("expandWidth", expands_[HORIZONTAL]);
  fields.Add("expandHeight", expands_[VERTICAL]);
}

LayoutSizes LinearLayoutGroup::GetChildSizes(const RectTransform& child, Axis axis) const {
  const float own = child.SizeDelta()[axis];
  LayoutSizes sizes = controlsSize_[axis] ? game::GetLayoutSizes(child, axis) : LayoutSizes{own, own, 0};
  if (expands_[axis]) sizes.Flexible = std::max(sizes.Flexible, 1.0f);
  return sizes;
}

LayoutSizes LinearLayoutGroup::MeasureChildren(Axis axis) {
  LayoutSizes total{0, 0, 0};
  // The gap is 0 before the first child, so that n children have n - 1 gaps.
  for (float gap = 0; const Ref<RectTransform>& child : LaidOutChildren()) {
    const LayoutSizes sizes = GetChildSizes(*child, axis);
    if (axis == along_) {
      total = {total.Min + gap + sizes.Min, total.Preferred + gap + sizes.Preferred, total.Flexible + sizes.Flexible};
    } else {
      total = {std::max(total.Min, sizes.Min), std::max(total.Preferred, sizes.Preferred),
               std::max(total.Flexible, sizes.Flexible)};
    }
    gap = spacing_;
  }
  return total;
}

void LinearLayoutGroup::Arrange(Axis axis) { axis == along_ ? ArrangeAlong() : ArrangeAcross(axis); }

void LinearLayoutGroup::ArrangeAlong() {
  const LayoutSizes total = ChildrenSizes(along_);
  const float room = InnerSize(along_);
  // With minimum 20 and preferred 60 for each of two children and spacing 10, the totals are 50
  // and 130. A room of 90 gives (90 - 50) / 80 = 0.5, so each cell is 40.
  const float towardsPreferred = total.Preferred > total.Min ? (room - total.Min) / (total.Preferred - total.Min) : 0;
  const float leftOver = total.Flexible > 0 ? std::max(room - total.Preferred, 0.0f) : 0;
  // Children that don't fit stick out at the far end, so that the first can always be seen.
  float position = GetStartOffset(along_, std::min(total.Preferred + leftOver, room));
  for (const Ref<RectTransform>& child : LaidOutChildren()) {
    // A child may have been destroyed since it was measured.
    if (!child) continue;
    const LayoutSizes sizes = GetChildSizes(*child, along_);
    float cell = Lerp(sizes.Min, sizes.Preferred, towardsPreferred);
    if (leftOver > 0) cell += leftOver * sizes.Flexible / total.Flexible;
    const float size = controlsSize_[along_] ? cell : sizes.Preferred;
    // A child that keeps its size sits in the middle of its cell.
    SetChildAlongAxis(*child, along_, position + (cell - size) / 2, size);
    position += cell + spacing_;
  }
}

void LinearLayoutGroup::ArrangeAcross(Axis axis) {
  const float room = InnerSize(axis);
  for (const Ref<RectTransform>& child : LaidOutChildren()) {
    if (!child) continue;
    const LayoutSizes sizes = GetChildSizes(*child, axis);
    const bool fills = sizes.Flexible > 0 && controlsSize_[axis];
    // The minimum wins over the room: with room 100, minimum 120 and preferred 150, the child gets
    // 120 and sticks out.
    const float size = std::max(sizes.Min, fills ? room : std::min(room, sizes.Preferred));
    SetChildAlongAxis(*child, axis, GetStartOffset(axis, size), size);
  }
}

}  // namespace game
