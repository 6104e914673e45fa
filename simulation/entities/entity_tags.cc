// Predicates that test whether an entity has a component of some type. Forward declarations are enough for that.
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

class ActivationDelayComponent;
class AimGroupComponent;
class BioComponent;
class BleedingComponent;
class BurningComponent;
class CatalystComponent;
class DamagedComponent;
class DeadComponent;
class DecayComponent;
class DenseComponent;
class DoorComponent;
class DroneComponent;
class EnvironmentComponent;
class FastConstructComponent;
class FlockMemberComponent;
class FortressPieceComponent;
class FrenziedComponent;
class HealthComponent;
class HeavyConstructComponent;
class HeroComponent;
class IAtomicBehaviour;
class IConstruct;
class IUnit;
class JumpComponent;
class MeleeUnitComponent;
class MountedComponent;
class NavigationBlockerComponent;
class NonTargetableComponent;
class PassivePowerComponent;
class PowerComponent;
class PylonComponent;
class QuantumGateComponent;
class RageComponent;
class RangedUnitComponent;
class RegenerationComponent;
class ResurrectedComponent;
class SlowedComponent;
class SpawnTriggerUnitComponent;
class SquadMemberComponent;
class StunnedComponent;
class SupportUnitComponent;
class TachyonTerminationComponent;
class TauntComponent;
class TechComponent;
class TurretComponent;
class UnitHelpComponent;
class UnluckyComponent;
class ZozizEngineComponent;

bool IsUnit(const Entity* entity) { return entity->HasComponent<IUnit>(); }
bool IsConstruct(const Entity* entity) { return entity->HasComponent<IConstruct>(); }
bool HasAtomicBehaviour(const Entity* entity) { return entity->HasComponent<IAtomicBehaviour>(); }
bool IsPower(const Entity* entity) { return entity->HasComponent<PowerComponent>(); }
bool IsHero(const Entity* entity) { return entity->HasComponent<HeroComponent>(); }
bool IsBio(const Entity* entity) { return entity->HasComponent<BioComponent>(); }
bool IsTech(const Entity* entity) { return entity->HasComponent<TechComponent>(); }
bool IsCatalyst(const Entity* entity) { return entity->HasComponent<CatalystComponent>(); }
bool IsDrone(const Entity* entity) { return entity->HasComponent<DroneComponent>(); }
bool IsEnvironment(const Entity* entity) { return entity->HasComponent<EnvironmentComponent>(); }
bool IsFastConstruct(const Entity* entity) { return entity->HasComponent<FastConstructComponent>(); }
bool IsHeavyConstruct(const Entity* entity) { return entity->HasComponent<HeavyConstructComponent>(); }
bool IsFortressPiece(const Entity* entity) { return entity->HasComponent<FortressPieceComponent>(); }
bool IsPylon(const Entity* entity) { return entity->HasComponent<PylonComponent>(); }
bool IsSquadMember(const Entity* entity) { return entity->HasComponent<SquadMemberComponent>(); }
bool IsMounted(const Entity* entity) { return entity->HasComponent<MountedComponent>(); }
bool HasPassivePower(const Entity* entity) { return entity->HasComponent<PassivePowerComponent>(); }
bool HasHelp(const Entity* entity) { return entity && entity->HasComponent<UnitHelpComponent>(); }
bool IsKillable(const Entity* entity) { return entity->HasComponent<HealthComponent>(); }
bool IsDamaged(const Entity* entity) { return entity->HasComponent<DamagedComponent>(); }
bool IsDead(const Entity* entity) { return entity->HasComponent<DeadComponent>(); }
bool IsAimGroup(const Entity* entity) { return entity->HasComponent<AimGroupComponent>(); }
bool IsMeleeUnit(const Entity* entity) { return entity->HasComponent<MeleeUnitComponent>(); }
bool IsRangedUnit(const Entity* entity) { return entity->HasComponent<RangedUnitComponent>(); }
bool IsTurret(const Entity* entity) { return entity->HasComponent<TurretComponent>(); }
bool IsZozizEngine(const Entity* entity) { return entity->HasComponent<ZozizEngineComponent>(); }
bool IsActivating(const Entity* entity) { return entity->HasComponent<ActivationDelayComponent>(); }
bool IsFlockMember(const Entity* entity) { return entity->HasComponent<FlockMemberComponent>(); }
bool CanJump(const Entity* entity) { return entity->HasComponent<JumpComponent>(); }
bool IsNavigationBlocker(const Entity* entity) { return entity->HasComponent<NavigationBlockerComponent>(); }
bool IsTaunt(const Entity* entity) { return entity->HasComponent<TauntComponent>(); }
bool IsDoor(const Entity* entity) { return entity->HasComponent<DoorComponent>(); }
bool IsFrenzied(const Entity* entity) { return entity->HasComponent<FrenziedComponent>(); }
bool IsResurrected(const Entity* entity) { return entity->HasComponent<ResurrectedComponent>(); }
bool IsSpawnTriggerUnit(const Entity* entity) { return entity->HasComponent<SpawnTriggerUnitComponent>(); }
bool IsSupportUnit(const Entity* entity) { return entity->HasComponent<SupportUnitComponent>(); }
bool IsBleeding(const Entity* entity) { return entity->HasComponent<BleedingComponent>(); }
bool IsBurning(const Entity* entity) { return entity->HasComponent<BurningComponent>(); }
bool IsDecaying(const Entity* entity) { return entity->HasComponent<DecayComponent>(); }
bool IsDense(const Entity* entity) { return entity->HasComponent<DenseComponent>(); }
bool IsEnraged(const Entity* entity) { return entity->HasComponent<RageComponent>(); }
bool IsRegenerating(const Entity* entity) { return entity->HasComponent<RegenerationComponent>(); }
bool IsSlowed(const Entity* entity) { return entity->HasComponent<SlowedComponent>(); }
bool IsStunned(const Entity* entity) { return entity->HasComponent<StunnedComponent>(); }
bool IsBeingTerminated(const Entity* entity) { return entity->HasComponent<TachyonTerminationComponent>(); }
bool IsUnlucky(const Entity* entity) { return entity->HasComponent<UnluckyComponent>(); }
bool IsQuantumGate(const Entity* entity) { return entity->HasComponent<QuantumGateComponent>(); }

bool IsUndamaged(const Entity* entity) { return !IsDamaged(entity); }
bool IsAlive(const Entity* entity) { return !IsDead(entity); }
bool IsTargetable(const Entity* entity) { return !entity->HasComponent<NonTargetableComponent>(); }

}  // namespace game
