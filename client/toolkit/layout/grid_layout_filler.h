#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

//     GridLayoutGroup: {constraint: FixedColumnCount, constraintCount: 4}
//     GridLayoutFiller: {emptyCellTemplate: empty_slot.yaml, minimumGroupCount: 2}

namespace game {

/// Adds empty cells to the grid beside it, so that its last row is full and it has at least `minimumGroupCount` rows.
/// With a fixed number of rows, it does the same for columns.
class GridLayoutFiller final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  int GetNumberOfContentCells() const;

 private:
  void OnLateFrame() override { Fill(); }

  void Fill();
  size_t CountWantedFillers() const;

  Ref<SceneObject> emptyCellTemplate_;
  int minimumGroupCount_ = 1;
  std::vector<Ref<SceneObject>> fillerCells_;
};

}  // namespace game
