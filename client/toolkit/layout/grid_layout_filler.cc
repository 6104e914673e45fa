#include "client/toolkit/layout/grid_layout_filler.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/canvas/grid_layout_group.h"
#include "engine/canvas/layout_element.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/scene_object.h"

namespace game {

void GridLayoutFiller::Describe(Fields& fields) {
  fields.Add("emptyCellTemplate", emptyCellTemplate_);
  fields.Add("minimumGroupCount", minimumGroupCount_);
}

int GridLayoutFiller::GetNumberOfContentCells() const {
  return static_cast<int>(std::ranges::count_if(Owner().Children(), [this](const SceneObject* child) {
    const Ref<LayoutElement> element = child->GetComponent<LayoutElement>();
    const bool isLaidOut = child->IsActiveSelf() && !(element && element->IsEnabled() && element->IgnoresLayout());
    return isLaidOut && std::ranges::count(fillerCells_, child, &Ref<SceneObject>::Get) == 0;
  }));
}

size_t GridLayoutFiller::CountWantedFillers() const {
  const int perGroup = GetComponent<GridLayoutGroup>()->ConstraintCount();
  if (perGroup < 1) return 0;
  const int cells = GetNumberOfContentCells();
  return static_cast<size_t>(std::max(minimumGroupCount_, (cells + perGroup - 1) / perGroup) * perGroup - cells);
}

void GridLayoutFiller::Fill() {
  std::erase(fillerCells_, Ref<SceneObject>());  // whoever fills the grid may have destroyed all children
  const size_t wanted = CountWantedFillers();
  for (; fillerCells_.size() > wanted; fillerCells_.pop_back()) fillerCells_.back()->DestroyImmediate();
  while (fillerCells_.size() < wanted) fillerCells_.push_back(Instantiate(*emptyCellTemplate_, &Owner()));

  // From the last one backwards, so that cells that are in place already don't move and cause no layout.
  size_t place = Owner().Children().size();
  for (auto cell = fillerCells_.rbegin(); cell != fillerCells_.rend(); ++cell) (*cell)->SetSiblingIndex(--place);
}

}  // namespace game
