#pragma once

#include <string>

#include "schemas/match.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"

namespace game {

/// Deploys a unit at its own place as if a player did it: first everybody sees a preview, and when a player's command
/// would have come through, the unit is there and the spawner gone.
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
  /// The entity's own, unless the data has one.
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
