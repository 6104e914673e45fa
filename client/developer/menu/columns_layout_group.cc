#include "client/developer/menu/columns_layout_group.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void ColumnsLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields.Add("columns", columns_);
  fields.Add("spacing", spacing_);
}

std::vector<ColumnsLayoutGroup::Place> ColumnsLayoutGroup::FindPlaces() const {
  std::vector<Place> places;
  Place next = {0, 0, 0};
  float gap = 0;
  for (const Ref<RectTransform>& child : LaidOutChildren()) {
    next.Height = game::GetLayoutSizes(*child, VERTICAL).Preferred;
    if (child->Owner().Children().empty()) {
      gap = next.Height;
      places.push_back({next.Column, next.Top, 0});
      continue;
    }
    next.Top += std::exchange(gap, 0);
    if (next.Top > 0 && next.Top + next.Height > InnerSize(VERTICAL)) next = {next.Column + 1, 0, next.Height};
    places.push_back(next);
    next.Top += next.Height + spacing_.y;
  }
  return places;
}

void ColumnsLayoutGroup::Arrange(Axis axis) {
  const std::vector<Place> places = FindPlaces();
  const int columns = places.empty() ? columns_ : std::max(columns_, places.back().Column + 1);
  const float pitch = (InnerSize(HORIZONTAL) + spacing_.x) / static_cast<float>(columns);
  for (size_t i = 0; i < places.size(); ++i) {
    RectTransform& child = *LaidOutChildren()[i];
    if (axis == VERTICAL) {
      SetChildAlongAxis(child, axis, GetStartOffset(axis, InnerSize(axis)) + places[i].Top, places[i].Height);
    } else {
      const float left = static_cast<float>(places[i].Column) * pitch;
      SetChildAlongAxis(child, axis, GetStartOffset(axis, InnerSize(axis)) + left, pitch - spacing_.x);
    }
  }
}

}  // namespace game
