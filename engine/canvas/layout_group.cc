/*
 * Collects the children that take part, and adds the padding to what they need. `Measure` has to
 * run before the sizes or the children are read, since both are kept from it.
 */
#include "engine/canvas/layout_group.h"

#include "engine/assets/codecs.h"
#include "engine/canvas/layout_element.h"
#include "engine/scene/scene_object.h"

namespace game {

void LayoutGroup::Describe(Fields& fields) {
  fields.Add("padding", padding_);
  fields.Add("alignment", alignment_);
}

void LayoutGroup::Measure(Axis axis) {
  children_.clear();
  for (const SceneObject* child : Owner().Children()) {
    RectTransform* rect = child->IsActive() ? FindRectTransform(*child) : nullptr;
    const Ref<LayoutElement> element = child->GetComponent<LayoutElement>();
    if (rect && !(element && element->IsEnabled() && element->IgnoresLayout())) children_.push_back(rect);
  }
  childrenSizes_[axis] = MeasureChildren(axis);
}

LayoutSizes LayoutGroup::GetLayoutSizes(Axis axis) {
  const LayoutSizes& sizes = childrenSizes_[axis];
  // A negative size means no answer, and the padding must not turn it into one.
  const auto pad = [&](float size) { return size < 0 ? size : size + PaddingSum(axis); };
  return {pad(sizes.Min), pad(sizes.Preferred), sizes.Flexible};
}

float LayoutGroup::InnerSize(Axis axis) const { return GetRectTransform(*this).Size()[axis] - PaddingSum(axis); }

float LayoutGroup::GetStartOffset(Axis axis, float size) const {
  // The enum counts row by row: `Right` is 5, so 5 % 3 = 2 and 5 / 3 = 1. With 60 to spare on both
  // axes, it starts 60 further right and 30 further down.
  const int place = axis == HORIZONTAL ? static_cast<int>(alignment_) % 3 : static_cast<int>(alignment_) / 3;
  return (axis == HORIZONTAL ? padding_[0] : padding_[3]) + (InnerSize(axis) - size) * static_cast<float>(place) / 2;
}

}  // namespace game
