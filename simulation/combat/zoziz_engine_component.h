#pragma once

#include <algorithm>

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Artillery that a player aims by hand, together with its neighbours.
class ZozizEngineComponent final : public AttackerOf<ZozizEngineComponent, core::ZozizEngineComponent>,
                                   public IComponentDescription,
                                   public IObservable,
                                   public IUnit,
                                   public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, RateOfFire = 4, Trajectory = 8 };
  };

  /// At least one projectile.
  int32_t ProjectileCount() const { return std::max(1, Stored().projectilecount()); }
  /// From one edge to the other, in radians.
  Fixed ProjectileSpreadAngle() const { return ToFixed(Stored().sprojectilespreadangle()) * Fixed::Deg2Rad; }

  Fixed MaxDistance() const;
  Fixed3 TrajectoryOffset() const { return ToFixed(Stored().strajectoryoffset()); }
  Fixed TrajectoryEndHeight() const { return ToFixed(Stored().strajectoryendheight()); }
  /// How far the end lies below the start.
  Fixed TrajectoryHeightDifference() const { return TrajectoryOffset().Y - TrajectoryEndHeight(); }
  /// Of the arc; without it the shot goes straight.
  Fixed TrajectoryHeight() const { return ToFixed(Stored().strajectoryheight()); }
  Fixed TrajectorySpeed() const { return Fixed::Max(ToFixed(Stored().strajectoryspeed()), Fixed::SmallNumber); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
