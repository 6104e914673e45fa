/*
 * Hands each pair of spawner states to the visualizers on the graphic, then to the added ones, and
 * last gives the progress visualizers the elapsed share of the current wave. A lone state takes
 * the same path, with a delta of 0. Progress follows the view's clock and so moves on without new
 * snapshots, which `ShowOnlyChanges` would prevent.
 */
#include "client/battle/view/entity_spawner_interpolator.h"

#include "client/battle/view/game_view_item.h"
#include "engine/math/scalars.h"

namespace game {

EntitySpawnerInterpolator::EntitySpawnerInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      componentVisualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip),
      summonProgressVisualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip) {}

void EntitySpawnerInterpolator::RemoveComponentVisualizer(const Ref<ISpawnerVisualizer>& visualizer) {
  std::erase(addedVisualizers_, visualizer);
}

void EntitySpawnerInterpolator::RemoveProgressVisualizer(const Ref<IProgressVisualizer>& visualizer) {
  std::erase(addedProgress_, visualizer);
}

void EntitySpawnerInterpolator::Interpolate(const EntitySpawnerComponent& before, const EntitySpawnerComponent& after,
                                            float delta) {
  componentVisualizers_.ForEach([&](auto& shown) { shown.Show(before, after, delta); });
  // Loops over a copy, so that a visualizer can add or remove one during its call without
  // invalidating the iteration.
  for (const Ref<ISpawnerVisualizer>& shown : std::vector(addedVisualizers_)) {
    if (shown) shown->Show(before, after, delta);
  }
  VisualizeSummonProgress(before);
}

void EntitySpawnerInterpolator::VisualizeSummonProgress(const EntitySpawnerComponent& state) {
  const auto elapsed = static_cast<float>(CurrentTime() - state.PreviousSpawnTime());
  const auto span = static_cast<float>(state.NextSpawnTime() - state.PreviousSpawnTime());
  // With spawns at 10 and 14, time 11 gives 0.25. A span of zero or less gives 0 instead of a
  // division by zero.
  const float progress = span > 0 ? Clamp01(elapsed / span) : 0;

  summonProgressVisualizers_.ForEach([&](auto& shown) { shown.SetProgress(progress); });
  for (const Ref<IProgressVisualizer>& shown : std::vector(addedProgress_)) {
    if (shown) shown->SetProgress(progress);
  }
}

}  // namespace game
