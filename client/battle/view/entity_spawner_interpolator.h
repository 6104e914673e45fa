#pragma once

#include <vector>

#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/visualizer_list.h"
#include "client/battle/view/visualizers.h"
#include "simulation/abilities/entity_spawner_component.h"

namespace game {

using ISpawnerVisualizer = IComponentVisualizer<EntitySpawnerComponent>;

/// Shows the waves of a gate or a summoner, on its graphic and on whatever adds itself, such as a part of the HUD.
class EntitySpawnerInterpolator final : public BaseInterpolator<EntitySpawnerComponent> {
 public:
  EntitySpawnerInterpolator(GameView& view, GameViewItem& viewItem);

  // One that is destroyed needn't remove itself.
  void AddComponentVisualizer(Ref<ISpawnerVisualizer> visualizer) { addedVisualizers_.push_back(visualizer); }
  void RemoveComponentVisualizer(const Ref<ISpawnerVisualizer>& visualizer);
  void AddProgressVisualizer(Ref<IProgressVisualizer> visualizer) { addedProgress_.push_back(visualizer); }
  void RemoveProgressVisualizer(const Ref<IProgressVisualizer>& visualizer);

 private:
  void SetValue(const EntitySpawnerComponent& value) override { Interpolate(value, value, 0); }
  void Interpolate(const EntitySpawnerComponent& before, const EntitySpawnerComponent& after, float delta) override;
  void VisualizeSummonProgress(const EntitySpawnerComponent& state);

  VisualizerList<ISpawnerVisualizer> componentVisualizers_;
  VisualizerList<IProgressVisualizer> summonProgressVisualizers_;
  std::vector<Ref<ISpawnerVisualizer>> addedVisualizers_;
  std::vector<Ref<IProgressVisualizer>> addedProgress_;
};

}  // namespace game
