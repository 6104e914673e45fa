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

/// A siege engine that the player aims manually. It joins the aim group of its neighbours, or creates a new one.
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
  /// The time limit for the shots that the view predicts.
  static constexpr Fixed TRAJECTORY_MAX_FLIGHT_TIME = 5;

  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, RateOfFire = 4, Trajectory = 8 };
  };

  /// At least one projectile.
  int32_t ProjectileCount() const { return std::max(1, Stored().projectilecount()); }
  /// The full width of the spread, in radians.
  Fixed ProjectileSpreadAngle() const { return ToFixed(Stored().sprojectilespreadangle()) * Fixed::Deg2Rad; }

  Fixed MaxDistance() const;
  Fixed3 TrajectoryOffset() const { return ToFixed(Stored().strajectoryoffset()); }
  Fixed TrajectoryEndHeight() const { return ToFixed(Stored().strajectoryendheight()); }
  /// How far the end lies below the start.
  Fixed TrajectoryHeightDifference() const { return TrajectoryOffset().Y - TrajectoryEndHeight(); }
  /// The height parameter of the arc. With zero, the shot flies straight.
  Fixed TrajectoryHeight() const { return ToFixed(Stored().strajectoryheight()); }
  Fixed TrajectorySpeed() const { return Fixed::Max(ToFixed(Stored().strajectoryspeed()), Fixed::SmallNumber); }
  Fixed Gravity() const {
    return TrajectoryUtils::CalculateGravity(TrajectoryHeight(), TrajectorySpeed(), MaxDistance());
  }

  // As of the last update.
  const Fixed3& Position() const { return position_; }
  Fixed Radius() const { return radius_; }

  /// Whether the last shot hit a unit or a gate. Aiming sets this to true until a shot fired after that lands.
  bool IsDamaging() const { return isDamaging_; }
  const std::optional<Fixed3>& LastImpactPosition() const { return lastImpactPosition_; }
  Fixed LastAimTime() const { return lastAimTime_; }
  /// The id of the group's entity, or empty if the engine has no group.
  const std::string& AimGroupID() const { return aimGroupID_; }

  void Check(DataCheck* check) const override;
  void Update() override;
  void Dispose() override;

  // Called by AimGroupComponent.
  void AssignGroup(AimGroupComponent* group);
  /// Leaves the group, but remembers its target and cooldown for the next group that the engine creates.
  void ClearGroup();
  void Aim();
  void Fire(const Fixed3& impactPoint);

  // Trajectory calculations. The view uses them too, to draw predicted shots.

  struct AngleAndDistance {
    Fixed Angle;  // relative to the direction towards the centre of the battlefield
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
  // The last group's target and cooldown, used to initialise a new group.
  std::optional<Fixed3> aimGroupDesiredTarget_;
  Fixed aimGroupRemainingCooldown_;
};

}  // namespace game
