#pragma once

#include "client/battle/input/inspect_input_module.h"
#include "client/battle/view/input_module_visualizer.h"
#include "engine/math/vectors.h"

namespace game {

class Tooltip;

/// Shows a tooltip beside what the player inspects. It stands on or below the `WorldInputModule`.
///
///     InspectInputVisualizer:
///       tooltip: Anchor                  # its object is kept over the entity
///       marker: Marker                   # is active during an inspection
///       unitTooltipBody: unit.yaml
///       obstacleTooltipBody: obstacle.yaml
///       highlightInspectedEntity: true
class InspectInputVisualizer final : public InputModuleVisualizer<InspectInputModule> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnInit() override;
  void OnRemove() override;
  /// Late, when the camera has moved.
  void OnLateFrame() override;

  void OnInspectEntity(const Entity* entity, Vector3 worldPoint);
  void StartInspect(const Entity& entity);
  void StopInspect();
  void UpdateInspection();

  Ref<Tooltip> tooltip_;
  Ref<SceneObject> marker_;
  Ref<SceneObject> unitTooltipBody_;
  Ref<SceneObject> obstacleTooltipBody_;
  bool highlightInspectedEntity_ = false;

  Ref<InspectInputModule> boundModule_;
  bool isInspecting_ = false;
  Ref<SceneObject> inspectSceneObject_;
  Vector3 inspectWorldPoint_{0};
};

}  // namespace game
