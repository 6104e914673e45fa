/*
 * Turns the children's weights into anchors in two passes: the first sums them, the second gives
 * each child its share after those before it. The axis passed in is ignored, as each call sets the
 * anchors of both.
 */
#include "client/toolkit/unused/anchor_layout_group.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/canvas/layout_element.h"

namespace game {

void AnchorLayoutGroup::Describe(Fields& fields) {
  fields.Add("defaultWeight", defaultWeight_);
  fields.Add("direction", direction_);
}

void AnchorLayoutGroup::Arrange(Axis) {
  float sum = 0;
  for (const Ref<RectTransform>& child : LaidOutChildren()) sum += child ? GetWeight(*child) : 0;
  // Without any weight there is nothing to share, and the divisions below would be by zero.
  if (sum <= 0) return;

  float before = 0;
  for (const Ref<RectTransform>& child : LaidOutChildren()) {
    const float weight = child ? GetWeight(*child) : 0;
    if (weight <= 0) continue;
    // With weights 1 and 3 the shares run from 0 to 0.25 and from 0.25 to 1.
    const Anchors anchors = GetAnchor(before / sum, (before + weight) / sum);
    child->SetAnchors(anchors.Min, anchors.Max);
    before += weight;
  }
}

float AnchorLayoutGroup::GetWeight(const RectTransform& child) const {
  const Ref<LayoutElement> element = child.GetComponent<LayoutElement>();
  const Axis axis = direction_ == Direction::Up || direction_ == Direction::Down ? VERTICAL : HORIZONTAL;
  // A flexible size can only raise the weight: 0.5 with a default of 1 stays 1.
  return element ? std::max(defaultWeight_, element->Flexible()[axis]) : defaultWeight_;
}

Anchors AnchorLayoutGroup::GetAnchor(float from, float to) const {
  if (direction_ == Direction::Left) return {{from, 0}, {to, 1}};
  if (direction_ == Direction::Right) return {{1 - to, 0}, {1 - from, 1}};
  if (direction_ == Direction::Up) return {{0, from}, {1, to}};
  // Down counts from the top, so the share from 0 to 0.25 becomes y from 0.75 to 1.
  return {{0, 1 - to}, {1, 1 - from}};
}

}  // namespace game
