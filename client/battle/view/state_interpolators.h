// The interpolators of small pieces of state. Each shows the latest snapshot, without blending.
#pragma once

#include <algorithm>
#include <cstdint>

#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view_item.h"
#include "client/battle/view/visualizer_list.h"
#include "client/battle/view/visualizers.h"
#include "simulation/abilities/door_component.h"
#include "simulation/combat/damage_component.h"
#include "simulation/combat/projectile_absorber_component.h"
#include "simulation/match/preview_components.h"
#include "simulation/sieges/objectives.h"
#include "simulation/units/level_component.h"

namespace game {

class LevelInterpolator final : public BaseInterpolator<LevelComponent> {
 public:
  LevelInterpolator(GameView& view, GameViewItem& viewItem) : BaseInterpolator(view, viewItem) { ShowOnlyChanges(); }

  /// At least 1, also for an entity without a level.
  int32_t Level() const { return level_; }
  int Priority() const override { return 10; }

 private:
  void SetValue(const LevelComponent& value) override { level_ = value.Level(); }

  int32_t level_ = LevelComponent::MIN_LEVEL;
};

/// Shakes the camera once for each explosion.
class DamageInterpolator final : public BaseInterpolator<DamageComponent> {
 public:
  using BaseInterpolator::BaseInterpolator;

 private:
  void SetValue(const DamageComponent& value) override;

  bool shaked_ = false;
};

class DoorInterpolator final : public BaseInterpolator<DoorComponent> {
 public:
  DoorInterpolator(GameView& view, GameViewItem& viewItem);

 private:
  void SetValue(const DoorComponent& value) override;

  VisualizerList<IProgressVisualizer> progressVisualizers_;
};

/// The base of the interpolators of objectives.
template <class T>
class ObjectiveInterpolator : public BaseInterpolator<T> {
 public:
  ObjectiveInterpolator(GameView& view, GameViewItem& viewItem)
      : BaseInterpolator<T>(view, viewItem), factionInterpolator_(viewItem.GetInterpolator<FactionInterpolator>()) {}

  /// Whether it is the local player's.
  bool LocalObjective() const { return factionInterpolator_.LocalFaction(); }

 private:
  FactionInterpolator& factionInterpolator_;
};

/// It is silent until somebody subscribes, and then reports the current value with the next frame.
class ObjectiveTimeInterpolator final : public ObjectiveInterpolator<ObjectiveTime> {
 public:
  using ObjectiveInterpolator::ObjectiveInterpolator;

  /// With the seconds that are left.
  Signal<float> Changed;

  /// 0 until it is first shown.
  Fixed GetTargetTime() const { return LastKnownValue() ? LastKnownValue()->TargetTime() : 0; }

 private:
  void SetValue(const ObjectiveTime& value) override;

  Fixed previousTime_;
};

/// It is silent until somebody subscribes, and then reports the current value with the next frame.
class ObjectiveDestroyGatesInterpolator final : public ObjectiveInterpolator<ObjectiveDestroyGates> {
 public:
  using ObjectiveInterpolator::ObjectiveInterpolator;

  Signal<float> Changed;

  /// The value that was reported last.
  float PercentageCompleted() const { return static_cast<float>(std::max(previousPercentage_, Fixed(0))); }

 private:
  void SetValue(const ObjectiveDestroyGates& value) override;

  Fixed previousPercentage_ = -1;
};

class ObjectiveInactivityInterpolator final : public ObjectiveInterpolator<ObjectiveInactivity> {
 public:
  using ObjectiveInterpolator::ObjectiveInterpolator;

  /// Null until it is first shown.
  const ObjectiveInactivity* Objective() const { return LastKnownValue(); }

 private:
  void SetValue(const ObjectiveInactivity&) override {}
};

/// Tells the graphic of a deployment's preview what it stands for.
class PreviewInfoInterpolator final : public BaseInterpolator<PreviewInfoComponent> {
 public:
  PreviewInfoInterpolator(GameView& view, GameViewItem& viewItem);

  Signal<> DeployStarted;

  /// The blueprint. Null until it is first shown, and if the id is unknown.
  const Entity* InventoryEntity() const { return inventoryEntity_; }
  int32_t FactionID() const { return factionID_; }
  bool DeployHasStarted() const { return deployHasStarted_; }
  /// For the HUD, when the local player lets go of the card.
  void SignalDeployStarted();

  int Priority() const override { return 10; }

 private:
  void SetValue(const PreviewInfoComponent& value) override;
  std::vector<Ref<IPreviewVisualizer>> FindVisualizers() const;

  GraphicsInterpolator& graphicsInterpolator_;
  const Entity* inventoryEntity_ = nullptr;
  int32_t factionID_ = 0;
  bool deployHasStarted_ = false;
};

class ProjectileAbsorberInterpolator final : public BaseInterpolator<ProjectileAbsorberComponent> {
 public:
  ProjectileAbsorberInterpolator(GameView& view, GameViewItem& viewItem);

 private:
  void SetValue(const ProjectileAbsorberComponent& value) override;

  VisualizerList<IProjectileHitVisualizer> hitVisualizers_;
  Fixed lastTimestamp_;
};

}  // namespace game
