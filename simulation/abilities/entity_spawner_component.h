#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Spawns waves of units, at most one wave a frame, and removes itself after the last.
class EntitySpawnerComponent final : public ComponentOf<EntitySpawnerComponent, core::EntitySpawnerComponent>,
                                     public IAtomicBehaviour,
                                     public IComponentDescription,
                                     public IGameResultInteractor,
                                     public IObservable,
                                     public IRecordable,
                                     public ISpawner,
                                     public IViewComponent {
 public:
  using SpawnWave = core::EntitySpawnerComponent::SpawnWave;

  struct ComponentStats {
    enum : int32_t { Unit = 1, Interval = 2 };
  };

  /// The wave's delay after the previous wave.
  static Fixed Time(const SpawnWave& wave);

  /// The next wave to spawn, or null after the last.
  const SpawnWave* CurrentWave() const;
  // Negative before the first update.
  Fixed PreviousSpawnTime() const { return previousSpawnTime_; }
  Fixed NextSpawnTime() const { return nextSpawnTime_; }

  void Check(DataCheck* check) const override;
  void Update() override;
  void GameEnded(const core::MatchResult& result) override;
  /// Of the last wave, which is the one that may repeat.
  void Describe(DescriptionWriter* writer) const override;

 private:
  void CopyRuntime(const EntitySpawnerComponent& from) override;

  void Spawn(int wave) const;
  void RemoveItself();

  int currentWaveIndex_ = 0;
  Fixed previousSpawnTime_ = -1;
  Fixed nextSpawnTime_ = -1;
};

}  // namespace game
