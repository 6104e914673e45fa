#pragma once

namespace game {

// The bases and interfaces by which entities can be asked for components.
class BaseDynamoComponent;
class BaseStatModifier;
class BaseStatusEffect;
class Component;
class ExpiringComponent;
class IAimGroupMember;
class IAimable;
class IAreaEffect;
class IArmorModifier;
class IArmorPiercingModifier;
class IAtomicBehaviour;
class IAttackComponent;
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
class ITargetFinderComponent;
class ITimeModifier;
class IUnit;
class IViewComponent;
class IZozizBehaviour;
class IZozizSettingsObserver;

template <class T>
struct TypeTag {};

/// Calls `visit` with the tag of each and the name that game data has for it.
template <class Visitor>
void ForEachInterface(Visitor visit) {
  visit(TypeTag<BaseDynamoComponent>(), "BaseDynamoComponent");
  visit(TypeTag<BaseStatModifier>(), "BaseStatModifier");
  visit(TypeTag<BaseStatusEffect>(), "BaseStatusEffect");
  visit(TypeTag<Component>(), "IComponent");
  visit(TypeTag<ExpiringComponent>(), "ExpiringComponent");
  visit(TypeTag<IAimGroupMember>(), "IAimGroupMember");
  visit(TypeTag<IAimable>(), "IAimable");
  visit(TypeTag<IAreaEffect>(), "IAreaEffect");
  visit(TypeTag<IArmorModifier>(), "IArmorModifier");
  visit(TypeTag<IArmorPiercingModifier>(), "IArmorPiercingModifier");
  visit(TypeTag<IAtomicBehaviour>(), "IAtomicBehaviour");
  visit(TypeTag<IAttackComponent>(), "IAttackComponent");
  visit(TypeTag<IBrain>(), "IBrain");
  visit(TypeTag<ICollider3D>(), "ICollider3D");
  visit(TypeTag<ICombatBrainComponent>(), "ICombatBrainComponent");
  visit(TypeTag<IComponentDescription>(), "IComponentDescription");
  visit(TypeTag<IConfigObserver>(), "IConfigObserver");
  visit(TypeTag<IConstruct>(), "IConstruct");
  visit(TypeTag<ICooldownModifier>(), "ICooldownModifier");
  visit(TypeTag<ICritChanceModifier>(), "ICritChanceModifier");
  visit(TypeTag<IDamageDealer>(), "IDamageDealer");
  visit(TypeTag<IDamageModifier>(), "IDamageModifier");
  visit(TypeTag<IEntityLibraryObserver>(), "IEntityLibraryObserver");
  visit(TypeTag<IFactionManagerInteractor>(), "IFactionManagerInteractor");
  visit(TypeTag<IFactionObserver>(), "IFactionObserver");
  visit(TypeTag<IFlockMember>(), "IFlockMember");
  visit(TypeTag<IGameResultInteractor>(), "IGameResultInteractor");
  visit(TypeTag<IHideableComponent>(), "IHideableComponent");
  visit(TypeTag<IInitializable>(), "IInitializable");
  visit(TypeTag<ILevelable>(), "ILevelable");
  visit(TypeTag<INavigationBlocker>(), "INavigationBlocker");
  visit(TypeTag<INavigationInteractor>(), "INavigationInteractor");
  visit(TypeTag<IObjective>(), "IObjective");
  visit(TypeTag<IObservable>(), "IObservable");
  visit(TypeTag<IPhysicsInteractor>(), "IPhysicsInteractor");
  visit(TypeTag<IProgressComponent>(), "IProgressComponent");
  visit(TypeTag<IProjectileSpawner>(), "IProjectileSpawner");
  visit(TypeTag<IRandomizer>(), "IRandomizer");
  visit(TypeTag<IRecordable>(), "IRecordable");
  visit(TypeTag<ISceneObserver>(), "ISceneObserver");
  visit(TypeTag<ISourceEntityObserver>(), "ISourceEntityObserver");
  visit(TypeTag<ISpawner>(), "ISpawner");
  visit(TypeTag<ITakenDamageModifier>(), "ITakenDamageModifier");
  visit(TypeTag<ITargetFinderComponent>(), "ITargetFinderComponent");
  visit(TypeTag<ITimeModifier>(), "ITimeModifier");
  visit(TypeTag<IUnit>(), "IUnit");
  visit(TypeTag<IViewComponent>(), "IViewComponent");
  visit(TypeTag<IZozizBehaviour>(), "IZozizBehaviour");
  visit(TypeTag<IZozizSettingsObserver>(), "IZozizSettingsObserver");
}

}  // namespace game
