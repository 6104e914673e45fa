#pragma once

#include <cstdint>

#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/visualizer_list.h"
#include "client/battle/view/visualizers.h"
#include "simulation/combat/health_component.h"

namespace game {

class FactionInterpolator;
class LevelInterpolator;
class TransformInterpolator;

/// All that a health bar shows.
struct HealthVisualizationData {
  Ref<GameViewItem> ViewItem;
  float Health = 0;  // from 0 to 1
  float HealthPoints = 0;
  bool Critical = false;
  Ref<game::Transform> Transform;  // the entity's anchor
  int32_t FactionID = 0;
  bool LocalFaction = false;
  float Offset = 0;  // the bar's height above the anchor
  int32_t Level = 0;
  core::HealthComponent::HealthBarType Type = {};
  core::HealthComponent::HapticFeedbackType HapticFeedbackType = {};
};

/// Flashes the graphic when it is hit, and tells its health visualizers and the HUD of every change.
class HealthInterpolator final : public BaseInterpolator<HealthComponent> {
 public:
  HealthInterpolator(GameView& view, GameViewItem& viewItem);

  /// Raised when the health or the faction changes.
  Signal<const HealthVisualizationData&> Changed;

  /// All zero until the first change.
  const HealthVisualizationData& Data() const { return data_; }

 private:
  void SetValue(const HealthComponent& value) override;
  void Publish(const HealthComponent& value);
  void OnGraphicLoaded(GraphicsInterpolator&);
  void OnFactionUpdated();

  GraphicsInterpolator& graphicsInterpolator_;
  TransformInterpolator& transformInterpolator_;
  FactionInterpolator& factionInterpolator_;
  LevelInterpolator& levelInterpolator_;
  VisualizerList<IHealthVisualizer> healthVisualizers_;
  VisualizerList<ICriticalVisualizer> criticalVisualizers_;
  HealthVisualizationData data_;
  Fixed currentHealth_;
};

}  // namespace game
