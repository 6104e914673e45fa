/*
 * Fires a player-aimed weapon whose target and cooldown belong to a shared aim group. Update keeps
 * the engine in a group: it joins a matching one nearby, merges several into one, or spawns a new
 * group entity. The group then calls Aim and Fire. Fire turns the impact point into an angle and a
 * distance, those into a launch, and spawns a fan of projectiles, whose impacts come back to
 * OnProjectileImpact. The group's target and cooldown are saved on the way, so that they outlive
 * the group.
 */
#include "simulation/combat/zoziz_engine_component.h"

#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/entities/description_writer.h"
#include "simulation/match/faction.h"
#include "simulation/match/recorder.h"
#include "simulation/math/rng.h"

namespace game {

Fixed ZozizEngineComponent::MaxDistance() const {
  return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().saimgroupdata().smaxdistance()));
}

void ZozizEngineComponent::Check(DataCheck* check) const {
  RequireProjectile(check, Stored().sprojectile(), Stored().sprojectiledata());
}

void ZozizEngineComponent::Update() {
  // Refreshed before the group search. Fire launches from this stored position and does not read
  // the owner's transform again.
  position_ = GetPosition(Owner());
  radius_ = GetDeployRadius(Owner());
  // While the engine has a group, its target and cooldown are saved on every update, ready for
  // JoinNewGroup. The scene is searched only when there is no group, and a new group is made only
  // when that search finds none.
  if (aimGroup_) {
    aimGroupDesiredTarget_ = aimGroup_->DesiredTarget();
    aimGroupRemainingCooldown_ = aimGroup_->RemainingCooldown();
  } else if (!JoinExistingGroup()) {
    JoinNewGroup();
  }
}

bool ZozizEngineComponent::JoinExistingGroup() {
  // The first group that fits survives, and the engine joins it at once. Each further match is
  // merged into it, so with A, B and C in range, B and C both end up in A.
  AimGroupComponent* joined = nullptr;
  for (Entity* entity : *SceneEntities()) {
    auto* group = entity->TryGetComponent<AimGroupComponent>();
    if (!group || !CanJoin(*group)) continue;
    if (!joined) {
      joined = group;
      AssignGroup(group);
      continue;
    }
    // The engine is in range of two groups, so merge them.
    if (!joined->Fireing() && group->DesiredTarget()) {
      // A surviving group that is not firing takes over the target and remaining cooldown of the
      // other group, while one that is firing keeps its own. This has to come before MergeInto,
      // while the other group still stands by itself.
      joined->InitAimGroup(*group->DesiredTarget(), group->RemainingCooldown());
    }
    group->MergeInto(joined);
  }
  return joined != nullptr;
}

// The group's settings can be compared with the engine's own because JoinNewGroup fills a group
// from the same kind of data.
bool ZozizEngineComponent::CanJoin(const AimGroupComponent& group) const {
  return AimGroupComponent::ArePairable(Stored().saimgroupdata(), group.Stored()) &&
         GetFaction(group.Owner()) == GetFaction(Owner()) && group.IsInRange(this);
}

void ZozizEngineComponent::JoinNewGroup() {
  // The group lives on an entity of its own, placed where the engine stands and in the same
  // faction, which CanJoin checks when neighbours look for a group.
  Spawner()->SpawnEmpty([this](Entity* entity) {
    SetPosition(entity, GetPosition(Owner()));
    SetRotation(entity, GetRotation(Owner()));
    InheritFaction(entity, Owner());
    SetGraphic(entity, Stored().saimgrouppreviewgraphic());
    auto* group = entity->AddComponent<AimGroupComponent>();
    // The settings go in first, so the group already has them when it receives a target and its
    // first member.
    group->MergeFrom(Stored().saimgroupdata());
    // The saved target decides whether anything is handed over. An engine that never had a target
    // leaves the new group as it is, and the saved cooldown is then not used.
    if (aimGroupDesiredTarget_) group->InitAimGroup(*aimGroupDesiredTarget_, aimGroupRemainingCooldown_);
    AssignGroup(group);
  });
}

void ZozizEngineComponent::AssignGroup(AimGroupComponent* group) {
  // The id is kept beside the pointer because CopyRuntime passes on only the id. Both are set
  // before RegisterMember, so the engine already knows its group when the group learns of it.
  aimGroupID_ = group->Owner()->UID();
  aimGroup_ = group;
  group->RegisterMember(this);
  // A newcomer takes over the group's damage state in place of its own.
  isDamaging_ = group->IsDamaging();
  Changed.Raise(this);
}

void ZozizEngineComponent::ClearGroup() {
  // Needs a current group. Its values must be read before the pointer is cleared. The engine does
  // not unregister here, so the group has to drop it from its own members.
  aimGroupDesiredTarget_ = aimGroup_->DesiredTarget();
  aimGroupRemainingCooldown_ = aimGroup_->RemainingCooldown();
  aimGroup_ = nullptr;
  aimGroupID_.clear();
}

// A dead engine keeps aimGroup_ until Dispose.
void ZozizEngineComponent::OnDeparture() {
  // Since the pointer stays set, an Update after this would not go looking for another group.
  if (aimGroup_) aimGroup_->UnregisterMember(this);
}

void ZozizEngineComponent::Dispose() {
  // For an engine that has already departed with its group still set, this is the second call for
  // the same member.
  if (aimGroup_) aimGroup_->UnregisterMember(this);
  aimGroup_ = nullptr;
  aimGroupID_.clear();
  SetSceneEntities(nullptr);
}

void ZozizEngineComponent::Aim() {
  isDamaging_ = true;
  // OnProjectileImpact compares launch times with this moment, so that shots fired for the
  // previous aim do not change the new state.
  lastAimTime_ = Recorder()->CurrentTime();
  lastImpactPosition_.reset();
  ResetDynamo(Owner());
}

void ZozizEngineComponent::Fire(const Fixed3& impactPoint) {
  const auto [angle, distance] = CaculateAngleAndDistance(position_, impactPoint);
  // All projectiles of a shot share one launch position and differ only in their yaw around it.
  const Launch launch = CalculateLaunchInfo(position_, angle, distance);
  for (int32_t shot = 0; shot < ProjectileCount(); ++shot) {
    const Fixed place = TrajectoryUtils::GetPlaceInBurst(shot, ProjectileCount());
    const Fixed yaw = TrajectoryUtils::GetSpread(ProjectileSpreadAngle(), place);
    SpawnProjectile(launch.Position, FixedMatrix4x3::CreateYRotation(yaw) * launch.Velocity);
  }
}

ZozizEngineComponent::AngleAndDistance ZozizEngineComponent::CaculateAngleAndDistance(const Fixed3& startPosition,
                                                                                      const Fixed3& target) {
  // Height is ignored, so the distance is measured along the ground.
  const Fixed2 way = (target - startPosition).XZ();
  const Fixed distance = way.Magnitude();
  // Without a distance there is no direction either, and the division below would be by zero.
  if (distance == Fixed::Zero) return {};
  // The centre of the battlefield is the origin, so the way there is the negated position. From
  // (0, 0, -10) the centre lies towards +Z, and a target at (10, 0, 0) is 45 degrees off that line
  // at a distance of about 14.1.
  const Fixed2 toMiddle = startPosition.Normalized().XZ() * -1;
  return {Fixed2::SignedAngle(toMiddle, way / distance), distance};
}

ZozizEngineComponent::Launch ZozizEngineComponent::CalculateLaunchInfo(const Fixed3& startPosition, Fixed angle,
                                                                       Fixed distance) const {
  // Turns the relative angle back into a world yaw. Measuring the position from Down gives the
  // same angle as measuring the way to the centre from Up, since both are turned by half a circle.
  // At (0, 0, -10) it is 0, so the yaw is just the given angle.
  const Fixed yaw = Fixed2::SignedAngle(Fixed2::Down, startPosition.XZ().Normalized()) + angle;
  const Fixed3 offset = TrajectoryOffset();
  // The target may be nearer than the end of the barrel.
  const Fixed flatDistance = Fixed::Max(Fixed::SmallNumber, distance - offset.Z);
  // The arc is solved as if the engine faced +Z, from the end of the barrel: a distance of 10 with
  // an offset of 2 leaves 8 to cover. The yaw is applied to offset and velocity afterwards.
  const Fixed3 velocity =
      TrajectoryUtils::CalculateVelocity(TrajectorySpeed(), TrajectoryHeightDifference(), flatDistance, Gravity());
  return {RotateY(offset, yaw) + startPosition, RotateY(velocity, yaw)};
}

ZozizEngineComponent::Flight ZozizEngineComponent::SimulateFlight(const PhysicsSystem& physics, const Faction& faction,
                                                                  const Fixed3& position, const Fixed3& velocity,
                                                                  Fixed gravity) {
  // Only the environment and the faction's opponents can stop the simulated shot.
  const PhysicsSystem::Colliders targets(physics.GetColliders(ColliderGroups::ID::Environment),
                                         faction.OpposingColliders());
  const TrajectoryUtils::Flight flight =
      TrajectoryUtils::SimulateFlight(targets, position, velocity, gravity, TRAJECTORY_MAX_FLIGHT_TIME);
  return {flight, TrajectoryUtils::GetPositionAtTime(position, velocity, gravity, flight.Time)};
}

Fixed3 ZozizEngineComponent::RotateY(const Fixed3& point, Fixed radianAngle) {
  // The second component of the flat vector is Z, which is why rotated.Y goes back into Z. The
  // height passes through unchanged.
  const Fixed2 rotated = point.XZ().Rotate(-radianAngle);
  return {rotated.X, point.Y, rotated.Y};
}

void ZozizEngineComponent::SpawnProjectile(const Fixed3& position, const Fixed3& velocity) {
  if (Stored().sprojectile().empty()) {
    throw std::runtime_error("[ZozizEngineComponent] No projectile specified for ZozizWeapon (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sprojectile(), [&](Entity* entity) {
    ProjectileComponent* projectile =
        SetUpProjectile(entity, position, velocity, GetRuntimeLevel(Owner()), Stored().sprojectiledata(), Owner());
    // Gravity and damage are fixed at launch, so later changes to the group do not affect shots in
    // flight. With 10 damage per second, a cooldown of 2 and a multiplier of 1, the power is 20. A
    // cooldown shorter than a frame counts as one frame. The engine must still have its group
    // here.
    projectile->Gravity = Gravity();
    // A shot deals the damage for one whole cooldown period.
    projectile->DamagePower = DamagePerSecond() * Fixed::Max(Recorder()->FrameDuration(), aimGroup_->Cooldown()) *
                              aimGroup_->GroupDamageMultiplier();
    projectile->ArmorPiercing = ArmorPiercing();
    const Fixed luck = Random()->Value();
    projectile->CriticalHit = luck <= CriticalHitChance();
    projectile->Impact.Add<&ZozizEngineComponent::OnProjectileImpact>(this);
  });
}

void ZozizEngineComponent::OnProjectileImpact(ProjectileComponent* projectile, const ImpactData& data) {
  // After aiming at time 4, a shot launched at 3.8 changes nothing here when it lands, while one
  // launched at 4.2 does. Both are still reported below.
  if (projectile->LaunchTime() > lastAimTime_) {
    // An impact without any targets gives false.
    isDamaging_ = std::any_of(data.Targets.begin(), data.Targets.end(), [](const EntityImpactData& hit) {
      return IsUnit(hit.Target) || IsQuantumGate(hit.Target);
    });
    lastImpactPosition_ = data.Position;
  }
  ReportImpact(projectile, data);
  Changed.Raise(this);
}

void ZozizEngineComponent::CopyRuntime(const ZozizEngineComponent& from) {
  position_ = from.position_;
  radius_ = from.radius_;
  isDamaging_ = from.isDamaging_;
  lastAimTime_ = from.lastAimTime_;
  lastImpactPosition_ = from.lastImpactPosition_;
  // The group pointer and the saved target are not copied, so a copy knows its group only by this
  // id.
  aimGroupID_ = from.aimGroupID_;
}

void ZozizEngineComponent::Describe(DescriptionWriter* writer) const {
  const Fixed cooldown = ToFixed(Stored().saimgroupdata().scooldown());
  // A cooldown of 0.5 gives 2 shots per unit of time. Zero would divide by zero, so it shows a
  // very large number instead.
  const Fixed rateOfFire = cooldown == Fixed::Zero ? Fixed::BigNumber : 1 / cooldown;
  // An arc height of 0.1 or less is described as direct fire.
  const bool isBallistic = static_cast<float>(TrajectoryHeight()) > 0.1F;

  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  // The rate does not depend on the level, so the same value is given for this level and the next.
  writer->AddNumber(ComponentStats::RateOfFire, "unitinspector_stat_rateoffire", rateOfFire, rateOfFire, "0.##");
  writer->AddText(ComponentStats::Trajectory, "unitinspector_stat_trajectory",
                  isBallistic ? "unitinspector_stat_trajectory_ballistic" : "unitinspector_stat_trajectory_direct");
}

}  // namespace game
