// Queries and operations on entities, so that game logic needn't know which component holds the data. They see both own
// and inherited components, in order. If the component is missing, a getter returns the default noted beside it and a
// setter adds the component.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "schemas/units.pb.h"
#include "simulation/entities/entity.h"
#include "simulation/math/boxes.h"
#include "simulation/math/fixed_matrices.h"
#include "simulation/units/level_component.h"

namespace game {

class Faction;
struct DamageData;
struct ProjectileHitData;

namespace core {
class AnimationData;
}

// ---- Components in general

/// Returns a writable T: the entity's own, otherwise a newly added clone of the blueprint's, otherwise a new one.
template <class T>
T* RequireComponent(Entity* entity);

/// Adds clones of the source's own and inherited components, except for its InstanceComponent.
void AddComponentsFrom(Entity* entity, const Entity* source, const std::function<void(Component*)>& initialize);

// ---- Kinds and states. The game asks only for some of them. A new component, such as a status effect, needs no query
// of its own, because `entity->HasComponent<T>()` tells the same.

bool IsUnit(const Entity* entity);
bool IsConstruct(const Entity* entity);
bool HasAtomicBehaviour(const Entity* entity);
bool IsPower(const Entity* entity);
bool IsHero(const Entity* entity);
bool IsBio(const Entity* entity);
bool IsTech(const Entity* entity);
bool IsCatalyst(const Entity* entity);
bool IsDrone(const Entity* entity);
bool IsEnvironment(const Entity* entity);
bool IsFastConstruct(const Entity* entity);
bool IsHeavyConstruct(const Entity* entity);
bool IsFortressPiece(const Entity* entity);
bool IsPylon(const Entity* entity);
bool IsSquadMember(const Entity* entity);
bool IsMounted(const Entity* entity);
bool HasPassivePower(const Entity* entity);
bool HasHelp(const Entity* entity);  // false for null
bool IsKillable(const Entity* entity);
bool IsDamaged(const Entity* entity);
bool IsUndamaged(const Entity* entity);
bool IsDead(const Entity* entity);
bool IsAlive(const Entity* entity);
bool IsAimGroup(const Entity* entity);
bool IsMeleeUnit(const Entity* entity);
bool IsRangedUnit(const Entity* entity);
bool IsTurret(const Entity* entity);
bool IsZozizEngine(const Entity* entity);
bool IsActivating(const Entity* entity);
bool IsFlockMember(const Entity* entity);
bool CanJump(const Entity* entity);
bool IsNavigationBlocker(const Entity* entity);
bool IsTargetable(const Entity* entity);
bool IsTaunt(const Entity* entity);
bool IsDoor(const Entity* entity);
bool IsFrenzied(const Entity* entity);
bool IsResurrected(const Entity* entity);
bool IsSpawnTriggerUnit(const Entity* entity);
bool IsSupportUnit(const Entity* entity);
bool IsBleeding(const Entity* entity);
bool IsBurning(const Entity* entity);
bool IsDecaying(const Entity* entity);
bool IsDense(const Entity* entity);
bool IsEnraged(const Entity* entity);
bool IsRegenerating(const Entity* entity);
bool IsSlowed(const Entity* entity);
bool IsStunned(const Entity* entity);
bool IsBeingTerminated(const Entity* entity);
bool IsUnlucky(const Entity* entity);
bool IsQuantumGate(const Entity* entity);

// ---- Names and graphics. An optional distinguishes a missing value from an empty string.

std::string GetDebugName(const Entity* entity);  // default: the entity's id
void SetDebugName(Entity* entity, const std::string& name);
std::string GetOriginalEntityUID(const Entity* entity);  // default: the entity's id
std::optional<std::string> GetBlueprint(const Entity* entity);
void SetBlueprint(Entity* entity, const Entity* blueprint);  // null stops the inheritance
std::string GetName(const Entity* entity);                   // default: empty, also for the next four
std::string GetDescription(const Entity* entity);
std::string GetSubtitle(const Entity* entity);
std::string GetIcon(const Entity* entity);
std::string GetGachaModel(const Entity* entity);
std::optional<std::string> GetNameBase(const Entity* entity);  // the name's key without its "_name"
std::optional<std::string> GetGraphic(const Entity* entity);
void SetGraphic(Entity* entity, const std::string& graphic);
std::optional<std::string> GetPreviewGraphic(const Entity* entity);

// ---- Levels, ranks and deployment

int32_t GetRuntimeLevel(const Entity* entity);  // default: 0
void SetRuntimeLevel(Entity* entity, int32_t level);
int32_t GetMaxLevel(const Entity* entity);  // default: 1

/// The value for the entity's level, as LevelComponent::GetValueForLevel picks it.
template <class Values>
auto GetValueForLevel(const Entity* entity, const Values& values) {
  return LevelComponent::GetValueForLevel(values, entity ? GetRuntimeLevel(entity) : 0);
}

core::House GetHouse(const Entity* entity);                    // default: NoHouse, also for null
core::RarityType GetRarityType(const Entity* entity);          // default: NoRarity
int32_t GetWeight(const Entity* entity);                       // default: 1
int32_t GetDeployAmount(const Entity* entity);                 // default: 0
Fixed GetDeployCooldown(const Entity* entity, int32_t level);  // default: 0
Fixed GetTotalActivationTime(const Entity* entity);            // default: 0
Fixed GetActivationEndTime(const Entity* entity);              // default: 0
std::optional<std::string> GetMountedEntityID(const Entity* entity);

/// The ids of a hero's powers. Empty if the entity isn't a hero.
std::vector<std::string> GetPowers(const Entity* entity);
/// The power for a rank. The rank is clamped to the available powers.
std::optional<std::string> GetPower(const Entity* entity, int32_t rank);
bool HasPower(const Entity* entity, std::string_view powerId);
/// The requirements for each rank, or null if the entity has no ranks.
const google::protobuf::RepeatedPtrField<core::RankUpRequirement>* GetRankUpRequirements(const Entity* entity);
/// The number of rank requirements that the level has passed, counted up to the first that it hasn't.
int32_t GetRank(const Entity* entity, int32_t level);

// ---- Position and size

Fixed3 GetPosition(const Entity* entity);  // default: zero
void SetPosition(Entity* entity, const Fixed3& position);
Fixed3 GetRotation(const Entity* entity);  // in radians; default: zero
void SetRotation(Entity* entity, const Fixed3& radians);
Fixed3 GetScale(const Entity* entity);  // default: one
void SetScale(Entity* entity, const Fixed3& scale);
Fixed GetUniformScale(const Entity* entity);  // the largest of the three axes
Fixed3 GetForward(const Entity* entity);
Fixed3 GetRight(const Entity* entity);
void SetForward(Entity* entity, const Fixed3& forward, const Fixed3& up = Fixed3::Up);
void LookAt(Entity* entity, const Fixed3& target);
FixedMatrix4x3 GetMatrix(const Entity* entity);
Fixed3 TransformPoint(const Entity* entity, const Fixed3& point);
Fixed3 TransformVector(const Entity* entity, const Fixed3& vector);
void SetTransform(Entity* entity, const Fixed3& position, const Fixed3& radians);
void SetTransform(Entity* entity, const Fixed3& position, const Fixed3& radians, const Fixed3& scale);
bool IsGrounded(const Entity* entity);

/// The box that encloses the entity's position and all its colliders.
AABox GetBounds(const Entity* entity);
std::optional<Fixed3> ClosestPointOnColliders(const Entity* entity, const Fixed3& point);
/// The point that attackers aim at, predicted `time` seconds ahead. Default: the centre of the bounds.
Fixed3 GetAimTarget(const Entity* entity, Fixed time = 0);
Fixed GetHealthBarOffset(const Entity* entity);  // default: the top of the bounds

Fixed GetFlockRadius(const Entity* entity);  // default: 0
/// The offsets of a squad's members from the deployment point. A single unit has one offset, zero.
std::vector<Fixed3> GetDeploymentOffsets(const Entity* entity);
Fixed GetDeployRadiusSingleUnit(const Entity* entity);
/// The radius that a deployment needs, for the whole squad.
Fixed GetDeployRadius(const Entity* entity);

// ---- Fighting

Fixed GetModifiedArmor(const Entity* defender, Entity* source, Fixed armor);
Fixed GetModifiedArmorPiercing(const Entity* attacker, Entity* target, Fixed armorPiercing);
Fixed GetModifiedCritChance(const Entity* attacker, Entity* target, Fixed critChance);
Fixed GetModifiedDamage(const Entity* attacker, Entity* target, Fixed damage);
Fixed GetModifiedTakenDamage(const Entity* defender, Entity* source, Fixed damage);
Fixed GetTimeScale(const Entity* entity);  // default: 1
Fixed GetEffectRadius(const Entity* entity, int32_t level);
Fixed GetAttackRange(const Entity* entity);  // default: 0

Fixed GetHealth(const Entity* entity);     // default: 0
Fixed GetMaxHealth(const Entity* entity);  // default: 0
/// The damage that the hit would do, without applying it.
Fixed CalculateDamage(const Entity* entity, const DamageData& data);
// These return false if the entity has no component to handle the call.
bool TakeDamage(Entity* entity, const DamageData& data);
bool Heal(Entity* entity, Fixed amount);
bool ProjectileHit(Entity* entity, const ProjectileHitData& hit);
void ResetDynamo(Entity* entity);

// ---- Factions

Faction* GetFaction(const Entity* entity);
int32_t GetFactionIdentifier(const Entity* entity);  // default: UNKNOWN_FACTION_ID
bool IsFriendly(const Entity* entity, const Entity* other);
bool IsFriendly(const Entity* entity, int32_t factionId);
/// A frenzied entity also treats its own faction as opponents.
bool IsOpponent(const Entity* entity, const Entity* other);
bool IsOpponent(const Entity* entity, int32_t factionId);
void SetFaction(Entity* entity, Faction* faction);
void InheritFaction(Entity* entity, const Entity* source);

// ---- Commands. Aiming is ignored unless the entity is an aim group. Playing an animation or jumping throws if the
// entity lacks the component for it.

void SetAim(Entity* entity, const Fixed3& target);
void StartAiming(Entity* entity);
void StopAiming(Entity* entity);
const core::AnimationData* PlayAnimation(Entity* entity, const std::string& animation, Fixed alternativeBlend = 0,
                                         Fixed clipSpeed = 1);
/// Plays the animation at the speed that makes it last `duration`.
const core::AnimationData* PlayAnimationIn(Entity* entity, Fixed duration, const std::string& animation,
                                           Fixed alternativeBlend);
bool IsPlayingAnimation(const Entity* entity, const std::string& animation);
void Jump(Entity* entity, const Fixed2& target);
bool IsJumping(const Entity* entity);  // default: false
void Push(Entity* entity, const Fixed2& force);

// ---- Abilities given during a match

/// Schedules a wave of units that the entity spawns at `time`.
void AddSpawn(Entity* entity, const Fixed3& spawnOffset, Fixed time, const std::string& unitId, int32_t unitAmount,
              int32_t level);
void AddSpawn(Entity* entity, Fixed time, const std::string& unitId, int32_t unitAmount, int32_t level);
/// The blueprint ids of all units in the waves up to that time, one entry for each unit.
std::vector<std::string> GetSpawnedUnitIds(const Entity* entity, Fixed beforeSpawnTime);
void GiveTaunt(Entity* entity, Fixed range);
bool IsTaunted(const Entity* entity, Fixed sqrDistance);
void GiveInvisiblity(Entity* entity, Fixed duration);

template <class T>
T* RequireComponent(Entity* entity) {
  if (entity->IsFrozen()) throw std::logic_error("[Entity] A blueprint can't be changed");
  if (T* own = entity->TryGetOwnComponent<T>()) return own;
  if (const T* shown = entity->TryGetComponent<T>()) return static_cast<T*>(entity->AddComponentClone(*shown));
  return entity->AddComponent<T>();
}

}  // namespace game
