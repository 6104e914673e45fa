#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Flies its entity, which explodes wherever it hits something.
class ProjectileComponent final : public ComponentOf<ProjectileComponent, core::ProjectileComponent> {
 public:
  Fixed MaxFlightTime() const { return ToFixed(Stored().smaxflighttime()); }

  // From each hit to the next.
  Fixed3 VelocityMultiplierOnHit() const { return ToFixed(Stored().svelocitymultiplieronhit()); }
  Fixed DamageMultiplierOnHit() const { return ToFixed(Stored().sdamagemultiplieronhit()); }
};

}  // namespace game
