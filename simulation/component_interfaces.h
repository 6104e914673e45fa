/*
 * Pairs component base types with the names that game data uses for them, in a table fixed at
 * compile time. The types are only declared here, because the table needs them as template
 * arguments and not their definitions. Code that includes this header therefore does not pull in
 * the components themselves. The C++ name and the data name usually agree, but a few entries
 * differ, and one type is listed under two names.
 */
#pragma once

#include <tuple>

namespace game {

// The base classes and interfaces by which components can be looked up on an entity.
class BaseDynamoComponent;
class BaseLeechComponent;
class BaseStatModifier;
class BaseStatusEffect;
// Listed twice in INTERFACES, as "BaseTargetFinder" and as "ITargetFinderComponent", so both names
// lead to the same type.
class BaseTargetFinder;
// Game data calls this "IComponent".
class Component;
class DamageOverTimeStatusEffect;
class ExpiringComponent;
// TurretComponent derives from this. ZozizEngineComponent does not, as its aim comes from its
// group.
class IAimable;
// An entity can have several of these; GetEffectRadius goes through them all.
class IAreaEffect;
class IArmorModifier;
class IArmorPiercingModifier;
class IAtomicBehaviour;
// GetAttackRange finds an entity's range through this type.
class IAttackComponent;
class IAttacker;
class IBrain;
class ICollider3D;
class ICombatBrainComponent;
class IComponentDescription;
class IConfigObserver;
class IConstruct;
class ICooldownModifier;
class ICritChanceModifier;
class IDamageDealer;
class IDamageModifier;
class IEntityLibraryObserver;
class IFactionManagerInteractor;
class IFactionObserver;
class IFlockMember;
class IGameResultInteractor;
class IHideableComponent;
class IInitializable;
class ILevelable;
class INavigationBlocker;
class INavigationInteractor;
class IObjective;
class IObservable;
class IPhysicsInteractor;
class IProgressComponent;
class IProjectileSpawner;
class IRandomizer;
class IRecordable;
class ISceneObserver;
class ISourceEntityObserver;
class ISpawner;
class ITakenDamageModifier;
class ITimeModifier;
class IUnit;
class IViewComponent;
class IZozizBehaviour;
class IZozizSettingsObserver;
// Stands in the table as "IAimGroupMember". It is a final class and not an interface, so a lookup
// by that name can only find siege engines.
class ZozizEngineComponent;

// T is a tag and is never stored, so an incomplete type is enough. Each T makes a type of its own,
// which is why the table is a tuple and not an array. Looking up an entry with std::get by type
// does not compile for BaseTargetFinder, because it occurs twice; walk the tuple instead.
template <class T>
struct Interface {
  // Written out separately from the type, so a class can be renamed in C++ while the game data
  // keeps its name. The pointer refers to a string literal and owns nothing.
  const char* name;
};

/// Each interface with its name in game data.
inline constexpr std::tuple INTERFACES{
    Interface<BaseDynamoComponent>{"BaseDynamoComponent"},
    Interface<BaseLeechComponent>{"BaseLeechComponent"},
    Interface<BaseStatModifier>{"BaseStatModifier"},
    Interface<BaseStatusEffect>{"BaseStatusEffect"},
    Interface<BaseTargetFinder>{"BaseTargetFinder"},
    Interface<Component>{"IComponent"},
    Interface<DamageOverTimeStatusEffect>{"DamageOverTimeStatusEffect"},
    Interface<ExpiringComponent>{"ExpiringComponent"},
    Interface<IAimable>{"IAimable"},
    Interface<ZozizEngineComponent>{"IAimGroupMember"},
    Interface<IAreaEffect>{"IAreaEffect"},
    Interface<IArmorModifier>{"IArmorModifier"},
    Interface<IArmorPiercingModifier>{"IArmorPiercingModifier"},
    Interface<IAtomicBehaviour>{"IAtomicBehaviour"},
    Interface<IAttackComponent>{"IAttackComponent"},
    Interface<IAttacker>{"IAttacker"},
    Interface<IBrain>{"IBrain"},
    Interface<ICollider3D>{"ICollider3D"},
    Interface<ICombatBrainComponent>{"ICombatBrainComponent"},
    Interface<IComponentDescription>{"IComponentDescription"},
    Interface<IConfigObserver>{"IConfigObserver"},
    Interface<IConstruct>{"IConstruct"},
    Interface<ICooldownModifier>{"ICooldownModifier"},
    Interface<ICritChanceModifier>{"ICritChanceModifier"},
    Interface<IDamageDealer>{"IDamageDealer"},
    Interface<IDamageModifier>{"IDamageModifier"},
    Interface<IEntityLibraryObserver>{"IEntityLibraryObserver"},
    Interface<IFactionManagerInteractor>{"IFactionManagerInteractor"},
    Interface<IFactionObserver>{"IFactionObserver"},
    Interface<IFlockMember>{"IFlockMember"},
    Interface<IGameResultInteractor>{"IGameResultInteractor"},
    Interface<IHideableComponent>{"IHideableComponent"},
    Interface<IInitializable>{"IInitializable"},
    Interface<ILevelable>{"ILevelable"},
    Interface<INavigationBlocker>{"INavigationBlocker"},
    Interface<INavigationInteractor>{"INavigationInteractor"},
    Interface<IObjective>{"IObjective"},
    Interface<IObservable>{"IObservable"},
    Interface<IPhysicsInteractor>{"IPhysicsInteractor"},
    Interface<IProgressComponent>{"IProgressComponent"},
    Interface<IProjectileSpawner>{"IProjectileSpawner"},
    Interface<IRandomizer>{"IRandomizer"},
    Interface<IRecordable>{"IRecordable"},
    Interface<ISceneObserver>{"ISceneObserver"},
    Interface<ISourceEntityObserver>{"ISourceEntityObserver"},
    Interface<ISpawner>{"ISpawner"},
    Interface<ITakenDamageModifier>{"ITakenDamageModifier"},
    Interface<BaseTargetFinder>{"ITargetFinderComponent"},
    Interface<ITimeModifier>{"ITimeModifier"},
    Interface<IUnit>{"IUnit"},
    Interface<IViewComponent>{"IViewComponent"},
    Interface<IZozizBehaviour>{"IZozizBehaviour"},
    Interface<IZozizSettingsObserver>{"IZozizSettingsObserver"},
};

}  // namespace game
