// A match with a single unit, for testing effects over time.
#pragma once

#include <initializer_list>

#include "simulation/abilities/capabilities.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_set.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/timeline.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {

/// Frames last half a second, and the next one begins at time 1.
struct UnitInMatch final : SpawnMethod {
  GameConfig config{[] {
    core::GameConfig stored;
    *stored.mutable_seffectovertimeinterval() = ToStored(Fixed::Half);
    *stored.mutable_sburningspeedscale() = ToStored(Fixed(1.5));
    return stored;
  }()};
  EntitySet scene{false};
  Timeline timeline{&scene, Fixed::Half};
  Entity unit{"unit"};

  // The spawned entities and their spawn times. An entity's id is its blueprint id followed by a number.
  std::vector<std::unique_ptr<Entity>> spawned;
  std::vector<Fixed> spawnTimes;

  UnitInMatch() {
    scene.Register(&unit);
    timeline.Update();
  }

  template <class T>
  T* Add(const typename T::StoredMessage& stored, int32_t level = 0) {
    return unit.AddComponent<T>([&](T* component) {
      component->MergeFrom(stored);
      if constexpr (std::is_base_of_v<ILevelable, T>) component->SetLevel(level);
      if constexpr (std::is_base_of_v<IConfigObserver, T>) component->SetConfig(&config);
      if constexpr (std::is_base_of_v<ISpawner, T>) component->SetSpawner(this);
      if constexpr (std::is_base_of_v<ISceneObserver, T>) component->SetSceneEntities(&scene);
      if constexpr (std::is_base_of_v<IInitializable, T>) component->Initialize();
    });
  }

  Entity* Spawn(const std::string& blueprintId, const SpawnInitializer& initialize) override {
    spawnTimes.push_back(timeline.CurrentTime());
    auto entity = std::make_unique<Entity>(blueprintId + std::to_string(spawned.size()));
    initialize(entity.get());
    scene.Register(entity.get());
    return spawned.emplace_back(std::move(entity)).get();
  }
  Entity* SpawnEmpty(const SpawnInitializer&) override { return nullptr; }

  void RunUntil(Fixed time) {
    while (timeline.CurrentTime() < time) timeline.Update();
  }
};

}  // namespace game
