#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Carries a rider.
class MountComponent final : public ComponentOf<MountComponent, core::MountComponent> {
 public:
  const std::string& EntityToMount() const { return Stored().sentitytomount(); }
  /// Below 1 the rider has the mount's level.
  int32_t MountedEntityLevel() const { return Stored().mountedentitylevel(); }
  /// Where the rider sits, in the mount's own space.
  Fixed3 Offset() const { return ToFixed(Stored().soffset()); }
};

/// Marks the rider.
class MountedComponent final : public ComponentOf<MountedComponent, core::MountedComponent> {
 public:
  /// On what it rides; set by the mount.
  MountComponent* Mount = nullptr;
};

}  // namespace game
