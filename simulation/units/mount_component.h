#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/entity.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Spawns a rider, which dies when the mount dies.
class MountComponent final : public ComponentOf<MountComponent, core::MountComponent>,
                             public IRecordable,
                             public ISpawner {
 public:
  const std::string& EntityToMount() const { return Stored().sentitytomount(); }
  /// If this is below 1, the rider gets the mount's level.
  int32_t MountedEntityLevel() const { return Stored().mountedentitylevel(); }
  /// The rider's position in the mount's local space.
  Fixed3 Offset() const { return ToFixed(Stored().soffset()); }

  void Check(DataCheck* check) const override;
  void Update() override;

 private:
  void Spawn();
  void SetUpRider(Entity* rider);
  void OnOwnerChanged(Entity* mount, EntityChange change, Component* component);

  bool isRecorded_ = false;
  Entity* mountedEntity_ = nullptr;
};

/// Marks the rider.
class MountedComponent final : public ComponentOf<MountedComponent, core::MountedComponent> {
 public:
  MountComponent* Mount = nullptr;
};

}  // namespace game
