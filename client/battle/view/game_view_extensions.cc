/*
 * Answers questions about one entity from what its view item already holds, without adding
 * anything to it. The forms that take an id find the item first and pass it to the form that takes
 * an item, so both agree on an entity that exists. Position, faction and graphic come from
 * interpolators and so match what is on screen, while death, attack and target come from the
 * latest observed components, which can be slightly ahead of it. A missing item or interpolator is
 * logged and turned into a neutral value.
 */
#include "client/battle/view/game_view_extensions.h"

#include "base/log.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/toolkit/fixed_conversions.h"
#include "simulation/combat/aim_target_component.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_set.h"
#include "simulation/navigation/brains.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/units/unit_markers.h"

namespace game {
namespace {

const GameViewItem* FindOrLog(const GameView& view, std::string_view uid) {
  const GameViewItem* item = view.GetViewItem(uid);
  if (!item) Log::Error("[GameViewExtensions] Unable to find entity: {}", uid);
  return item;
}

// Only searches. `GetInterpolator<T>()` would make a missing one, and then a mere question would
// change the item. The caller picks the fallback for null.
template <class Interpolator>
const Interpolator* FindOrLog(const GameViewItem& item) {
  const Interpolator* interpolator = item.TryGetInterpolator<Interpolator>();
  if (!interpolator) {
    Log::Error("[GameViewExtensions] Entity has no '{}': {}", GetClassName(typeid(Interpolator)), item.ID);
  }
  return interpolator;
}

}  // namespace

std::string GetInventoryEntityID(const GameView& view, std::string_view uid) {
  const GameViewItem* item = FindOrLog(view, uid);
  if (!item) return "";
  if (const auto* clone = item->GetComponent<CloneComponent>()) return clone->OriginalEntityUID();
  Log::Error("[GameViewExtensions] Entity has not been instantiated by the Scene (Cloned): {}", uid);
  return "";
}

GameViewItem* GetLatestInstanceOfBlueprint(const GameView& view, std::string_view blueprintUID, int32_t factionID) {
  const auto isInstance = [&](const GameViewItem& item) {
    const auto* member = item.GetComponent<FactionMemberComponent>();
    const auto* clone = item.GetComponent<CloneComponent>();
    return member && clone && member->FactionID() == factionID && clone->OriginalEntityUID() == blueprintUID;
  };
  GameViewItem* latest = nullptr;
  for (GameViewItem* item : view.GetViewItems(isInstance)) {
    // The strict comparison keeps the first of equals: with creation times 5.0, 7.5 and 7.5, the
    // second item wins and the third doesn't replace it.
    if (!latest || item->TimeCreated > latest->TimeCreated) latest = item;
  }
  return latest;
}

Vector3 GetEntityPosition(const GameView& view, std::string_view uid) {
  const GameViewItem* item = FindOrLog(view, uid);
  // An unknown id gives the same result as an entity at the origin. A caller that must tell them
  // apart has to look up the item itself.
  return item ? GetEntityPosition(*item) : Vector3(0);
}

Vector3 GetEntityPosition(const GameViewItem& viewItem) {
  const auto* transform = FindOrLog<TransformInterpolator>(viewItem);
  return transform ? transform->Position() : Vector3(0);
}

Quaternion GetEntityRotation(const GameViewItem& viewItem) {
  const auto* transform = FindOrLog<TransformInterpolator>(viewItem);
  return transform ? transform->Rotation() : NO_ROTATION;
}

Vector3 GetEntityScale(const GameViewItem& viewItem) {
  const auto* transform = FindOrLog<TransformInterpolator>(viewItem);
  return transform ? transform->Scale() : Vector3(1);
}

// The offset is added along the world axes, without the entity's rotation or scale: position (10,
// 0, 5) and offset (0, 2, 0) give (10, 2, 5), whichever way it faces. Without the component, the
// result is the plain position.
Vector3 GetAimtargetWorldPosition(const GameViewItem& viewItem) {
  const auto* target = viewItem.GetComponent<AimTargetComponent>();
  return GetEntityPosition(viewItem) + (target ? ToVector3(target->AimOffset()) : Vector3(0));
}

int32_t GetEntityFaction(const GameView& view, std::string_view uid) {
  const GameViewItem* item = FindOrLog(view, uid);
  return item ? GetEntityFaction(*item) : -1;
}

int32_t GetEntityFaction(const GameViewItem& viewItem) {
  const auto* faction = FindOrLog<FactionInterpolator>(viewItem);
  return faction ? faction->FactionID() : -1;
}

// Compares a faction with a player id, so the two must share one numbering. An item without a
// faction interpolator counts as -1.
bool IsLocal(const GameViewItem& viewItem) { return GetEntityFaction(viewItem) == viewItem.View().LocalPlayerID(); }

Ref<SceneObject> GetEntitySceneObject(const GameView& view, std::string_view uid) {
  const GameViewItem* item = FindOrLog(view, uid);
  return item ? GetEntitySceneObject(*item) : nullptr;
}

Ref<SceneObject> GetEntitySceneObject(const GameViewItem& viewItem) {
  const auto* graphics = FindOrLog<GraphicsInterpolator>(viewItem);
  return graphics ? graphics->Graphic() : nullptr;
}

bool IsAlive(const GameViewItem& viewItem) { return !IsDead(viewItem); }

// The component alone decides, not the amount of health. An entity that left the match without it
// still counts as alive, because its item keeps the last components.
bool IsDead(const GameViewItem& viewItem) { return viewItem.HasComponent<DeadComponent>(); }

bool IsAttacking(const GameViewItem& viewItem) {
  const auto* brain = viewItem.GetComponent<ICombatBrainComponent>();
  return brain && brain->IsAttacking();
}

bool IsUnit(const GameViewItem& viewItem) {
  if (viewItem.HasComponent<IUnit>()) return true;
  // The view gets no snapshots of what makes a melee or ranged unit, so ask the blueprint.
  const auto* clone = viewItem.GetComponent<CloneComponent>();
  // Without a `CloneComponent` there is no blueprint to ask, and the answer is false.
  const Entity* blueprint = clone ? viewItem.View().Entities().Get(clone->OriginalEntityUID()) : nullptr;
  return blueprint && blueprint->HasComponent<IUnit>();
}

// The finder is looked up by its base class, so a derived finder will do. Null can also mean that
// the view has no item for the target's id, which isn't logged here.
GameViewItem* GetCurrentTarget(const GameViewItem& viewItem) {
  const auto* finder = viewItem.GetComponent<BaseTargetFinder>();
  return finder ? viewItem.View().GetViewItem(finder->CurrentTargetID()) : nullptr;
}

}  // namespace game
