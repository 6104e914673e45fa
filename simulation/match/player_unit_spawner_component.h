#pragma once

#include <string>

#include "schemas/match.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"

namespace game {

/// Deploys a unit at its entity's position as if a player did it: it shows a preview, waits for the input delay, then
/// spawns the unit and disposes its own entity.
class PlayerUnitSpawnerComponent final
    : public ComponentOf<PlayerUnitSpawnerComponent, core::PlayerUnitSpawnerComponent>,
      public IConfigObserver,
      public IEntityLibraryObserver,
      public IRecordable,
      public ISpawner,
      public IViewComponent {
 public:
  Fixed SpawnDelay() const;
  const std::string& UnitId() const { return Stored().sunitid(); }
  /// The stored level if it is set, otherwise the entity's level.
  int32_t Level() const;

  void Check(DataCheck* check) const override;
  void Update() override;

 private:
  const Entity* RequireBlueprint() const;
  void SpawnPreview();
  void SpawnUnit();

  bool isPreviewRecorded_ = false;
  Entity* previewEntity_ = nullptr;
};

}  // namespace game
