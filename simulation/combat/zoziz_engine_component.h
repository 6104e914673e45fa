#pragma once

#include <algorithm>
#include <optional>
#include <string>

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/departure_observer.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

class AimGroupComponent;
class ProjectileComponent;

/// Artillery that a player aims by hand, together with its neighbours: it joins their group, or founds one.
class ZozizEngineComponent final : public AttackerOf<ZozizEngineComponent, core::ZozizEngineComponent>,
                                   public DepartureObserver<ZozizEngineComponent>,
                                   public IComponentDescription,
                                   public IObservable,
                                   public IRandomizer,
                                   public IRecordable,
                                   public ISpawner,
                                   public IUnit,
                                   public IViewComponent {
 public:
  /// How far the view's predicted shots fly.
  static constexpr Fixed TRAJECTORY_MAX_FLIGHT_TIME = 5;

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
  Fixed Gravity() const {
    return TrajectoryUtils::CalculateGravity(TrajectoryHeight(), TrajectorySpeed(), MaxDistance());
  }

  // As of the last update.
  const Fixed3& Position() const { return position_; }
  Fixed Radius() const { return radius_; }

  /// Whether the last shot hit a unit or a gate. After an aim it is taken to do so, until a later shot lands.
  bool IsDamaging() const { return isDamaging_; }
  const std::optional<Fixed3>& LastImpactPosition() const { return lastImpactPosition_; }
  Fixed LastAimTime() const { return lastAimTime_; }
  /// The entity of the group; empty without one.
  const std::string& AimGroupID() const { return aimGroupID_; }

  void Check(DataCheck* check) const override;
  void Update() override;
  void Dispose() override;

  // For the group.
  void AssignGroup(AimGroupComponent* group);
  /// The engine goes on as before in the group that it finds next.
  void ClearGroup();
  void Aim();
  void Fire(const Fixed3& impactPoint);

  // How a shot flies. The view draws it by the same rules.

  struct AngleAndDistance {
    Fixed Angle;  // from the direction to the middle of the world
    Fixed Distance;
  };
  static AngleAndDistance CaculateAngleAndDistance(const Fixed3& startPosition, const Fixed3& target);

  struct Launch {
    Fixed3 Position;
    Fixed3 Velocity;
  };
  Launch CalculateLaunchInfo(const Fixed3& startPosition, Fixed angle, Fixed distance) const;

  struct Flight : TrajectoryUtils::Flight {
    Fixed3 HitPoint;
  };
  static Flight SimulateFlight(const PhysicsSystem& physics, const Faction& faction, const Fixed3& position,
                               const Fixed3& velocity, Fixed gravity);

  static Fixed3 RotateY(const Fixed3& point, Fixed radianAngle);

  void Describe(DescriptionWriter* writer) const override;

 private:
  bool JoinExistingGroup();
  bool CanJoin(const AimGroupComponent& group) const;
  void JoinNewGroup();

  void SpawnProjectile(const Fixed3& position, const Fixed3& velocity);
  void OnProjectileImpact(ProjectileComponent* projectile, const ImpactData& data);
  void OnDeparture() override;

  void CopyRuntime(const ZozizEngineComponent& from) override;

  Fixed3 position_;
  Fixed radius_;
  bool isDamaging_ = false;
  Fixed lastAimTime_;
  std::optional<Fixed3> lastImpactPosition_;

  AimGroupComponent* aimGroup_ = nullptr;
  std::string aimGroupID_;
  // Of the group, for the next one.
  std::optional<Fixed3> aimGroupDesiredTarget_;
  Fixed aimGroupRemainingCooldown_;
};

}  // namespace game
