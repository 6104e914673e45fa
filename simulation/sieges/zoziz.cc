/*
 * Creates, unpacks, validates and edits siege maps in their stored form. The entity getters turn
 * stored entities into live ones that resolve blueprints through a given library, and CheckZoziz
 * runs those through the steps of a match start. The level functions unpack each entity, change it
 * and write it back, while the library functions find maps by id and work on the stored list
 * directly.
 */
#include "simulation/sieges/zoziz.h"

#include <fmt/format.h>

#include <algorithm>

#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/sieges/zoziz_settings.h"
#include "simulation/units/mount_component.h"

namespace game {

namespace {

std::unique_ptr<Entity> MakeEntity(const core::Entity& stored, IReadOnlyEntitySet* entityLibrary) {
  auto entity = std::make_unique<Entity>(stored);
  entity->SetEntityLibrary(entityLibrary);
  return entity;
}

// False as well if the entity names no blueprint or the library doesn't have it.
bool HasBlueprintWithLevel(const Entity& entity, const IReadOnlyEntitySet& entityLibrary) {
  const std::optional<std::string> id = GetBlueprint(&entity);
  const Entity* blueprint = id ? entityLibrary.Get(*id) : nullptr;
  return blueprint && blueprint->HasComponent<LevelComponent>();
}

/// Replaces each level with `change(level)`. Returns false if the entity has no levels.
template <class Change>
bool ChangeLevels(Entity* entity, const IReadOnlyEntitySet& entityLibrary, Change change) {
  bool isChanged = false;
  auto* level = entity->TryGetOwnComponent<LevelComponent>();
  // An inherited level belongs to the blueprint, so the map can only store a change in a component
  // of the entity's own. The change then starts from level 1: multiplying by 3 gives 3, whatever
  // the blueprint's level is.
  if (!level && HasBlueprintWithLevel(*entity, entityLibrary)) level = entity->AddComponent<LevelComponent>();
  if (level) {
    level->SetLevel(change(level->Level()));
    isChanged = true;
  }
  if (auto* mount = entity->TryGetOwnComponent<MountComponent>()) {
    mount->MutableStored()->set_mountedentitylevel(change(mount->MountedEntityLevel()));
    isChanged = true;
  }
  if (auto* spawner = entity->TryGetOwnComponent<EntitySpawnerComponent>()) {
    for (auto& wave : *spawner->MutableStored()->mutable_waves()) {
      for (auto& spawn : *wave.mutable_unitspawns()) {
        spawn.set_level(change(spawn.level()));
        isChanged = true;
      }
    }
  }
  return isChanged;
}

template <class Change>
void ChangeLevels(core::Zoziz* zoziz, const IReadOnlyEntitySet& entityLibrary, Change change) {
  for (core::Entity& stored : *zoziz->mutable_entitydata()) {
    Entity entity(stored);
    if (!ChangeLevels(&entity, entityLibrary, change)) continue;
    // The changes exist only in the unpacked components until this call, so it has to come before
    // the stored form is copied back.
    entity.WriteComponents();
    stored = entity.StoredForm();
  }
}

/// Tells the check where the entities of `GetAllZozizEntities` are stored.
void SetPlaces(DataCheck* check, const core::Zoziz& zoziz, const std::string& place,
               const std::vector<std::unique_ptr<Entity>>& entities) {
  int index = 0;
  for (const auto& entity : entities) {
    // The list has the map's entities in stored order and the rules entity last. With three stored
    // entities, indexes 0 to 2 are entityData and index 3 is zozizBehaviours.
    check->SetPlace(entity.get(), index < zoziz.entitydata_size() ? fmt::format("{}.entityData[{}]", place, index)
                                                                  : place + ".settings.zozizBehaviours");
    ++index;
  }
}

auto Find(const core::ZozizLibrary& library, std::string_view id) {
  return std::ranges::find(library.ssieges(), id, &core::Zoziz::uid);
}

}  // namespace

core::Zoziz CreateZoziz() {
  core::Zoziz zoziz;
  zoziz.set_uid(NewEntityId());
  return zoziz;
}

int32_t GetMinimumPlayerCount(const core::Zoziz& zoziz) {
  int32_t highestFactionId = 0;
  for (const core::Entity& stored : zoziz.entitydata()) {
    const Entity entity(stored);
    // Only faction ids stored in the map itself count, not those inherited from blueprints. Ids 0
    // and 2 give three players, even though nothing belongs to 1.
    for (const auto* member : entity.GetOwnComponents<FactionMemberComponent>()) {
      highestFactionId = std::max(highestFactionId, member->FactionID());
    }
  }
  // Adding one to the largest int32_t would overflow, so that id is returned as it is.
  return highestFactionId < INT32_MAX ? highestFactionId + 1 : highestFactionId;
}

std::vector<std::unique_ptr<Entity>> GetWorldZozizEntities(const core::Zoziz& zoziz,
                                                           IReadOnlyEntitySet* entityLibrary) {
  std::vector<std::unique_ptr<Entity>> entities;
  for (const core::Entity& stored : zoziz.entitydata()) entities.push_back(MakeEntity(stored, entityLibrary));
  return entities;
}

std::vector<std::unique_ptr<Entity>> GetAllZozizEntities(const core::Zoziz& zoziz, IReadOnlyEntitySet* entityLibrary) {
  std::vector<std::unique_ptr<Entity>> entities = GetWorldZozizEntities(zoziz, entityLibrary);
  if (zoziz.settings().has_zozizbehaviours()) {
    entities.push_back(MakeEntity(zoziz.settings().zozizbehaviours(), entityLibrary));
  }
  return entities;
}

std::vector<DataFinding> CheckZoziz(const core::Zoziz& zoziz, const std::string& place,
                                    const IReadOnlyEntitySet& blueprints) {
  const std::string document = fmt::format("sieges: '{}'", zoziz.uid());
  // Both sets start with the blueprints. `all` receives every entity before references are
  // checked, so an entity may refer to a later one, while `library` grows one entity at a time in
  // the loop below to mimic the start of a match.
  EntitySet library(blueprints), all(blueprints);
  const auto entities = GetAllZozizEntities(zoziz, &library);
  DataCheck check(document, &library), references(document, &all);
  for (DataCheck* each : {&check, &references}) {
    each->SetPlacesOfBlueprints(blueprints);
    SetPlaces(each, zoziz, place, entities);
  }
  for (const auto& entity : entities) {
    check.CheckUnpacking(entity.get());
    all.Register(entity.get());
  }
  // The later steps read the unpacked components, so errors in unpacking end the check here.
  if (check.HasErrors()) return check.Findings();
  references.CheckReferences();
  if (references.HasErrors()) return references.Findings();

  check.SetEntry("", place);
  check.Require(zoziz.settings().has_deploymentarea(), "settings.deploymentArea", "is missing");
  // If the deployment area is missing, its defaults are used here, so the radius check below still
  // has values to compare.
  const ZozizSettings settings(zoziz.settings());
  check.Advise(settings.DeploymentArea().MinRadius < settings.DeploymentArea().MaxRadius, "settings.deploymentArea",
               "has no room");
  const int32_t playerCount = GetMinimumPlayerCount(zoziz);
  for (const auto& entity : entities) {
    check.SetEntry(*entity);
    // This has to be asked before the entity is registered, or it would find itself. As the
    // library starts with the blueprints, sharing an id with one of them is reported too.
    check.Advise(!library.Get(entity->UID()), "", "has the id of another one, which will stand there instead");
    // Do what Scene does: register each entity in turn, then copy whatever the library has under its id.
    library.Register(entity.get());
    const Entity* original = library.Get(entity->UID());
    check.Advise(original, "", "has no id, so it won't stand there");
    if (!original) continue;
    std::unique_ptr<Entity> spawned;
    try {
      // An entity that can't be copied becomes an error of its own, and the loop goes on to check
      // the others.
      spawned = original->FlattenedCopy(entity->UID());
    } catch (const std::exception& error) {
      check.Require(false, "", error.what());
      continue;
    }
    // -1 stands for an entity without a faction and is accepted. A side can still be too high if
    // it comes from a blueprint: when the map's own ids end at 1, there are two players, and an
    // inherited side 3 is an error.
    const int32_t side = spawned->HasComponent<FactionMemberComponent>() ? GetFactionIdentifier(spawned.get()) : -1;
    check.Require(side >= -1 && side < playerCount, "",
                  fmt::format("is on side {}, which the map has no player for", side));
    const Fixed3 position = GetPosition(spawned.get());
    check.Require(IsMeasurable(position), "", "is so far away that its distance can't be measured");
    check.CheckSpawned(*original);
  }
  return check.Findings();
}

const core::Zoziz* GetZoziz(const core::ZozizLibrary& library, std::string_view id) {
  const auto found = Find(library, id);
  return found == library.ssieges().end() ? nullptr : &*found;
}

void RemoveEntity(core::Zoziz* zoziz, std::string_view uid) {
  auto* entities = zoziz->mutable_entitydata();
  const auto isMeant = [&](const core::Entity& entity) { return entity.uid() == uid; };
  // remove_if only moves the kept entities to the front, in their old order; erase then drops the
  // rest. If nothing matches, the map stays the same.
  entities->erase(std::remove_if(entities->begin(), entities->end(), isMeant), entities->end());
}

void MultiplyLevelComponents(core::Zoziz* zoziz, int32_t multiplier, const IReadOnlyEntitySet& entityLibrary) {
  ChangeLevels(zoziz, entityLibrary, [&](int32_t level) {
    // Signed overflow would be undefined, so the product is computed unsigned and wraps:
    // 2147483647 times 2 gives -2.
    return static_cast<int32_t>(static_cast<uint32_t>(level) * static_cast<uint32_t>(multiplier));
  });
}

void SetLevelForLevelComponents(core::Zoziz* zoziz, int32_t level, const IReadOnlyEntitySet& entityLibrary) {
  ChangeLevels(zoziz, entityLibrary, [&](int32_t) { return level; });
}

bool DeleteZoziz(core::ZozizLibrary* library, std::string_view id) {
  const auto found = Find(*library, id);
  if (found == library->ssieges().end()) return false;
  library->mutable_ssieges()->erase(found);
  return true;
}

core::Zoziz* DuplicateZoziz(core::ZozizLibrary* library, std::string_view id) {
  const auto found = Find(*library, id);
  if (found == library->ssieges().end()) return nullptr;
  // Adding to the list can invalidate `found`, so the position and the copy are taken first.
  const auto index = found - library->ssieges().begin();
  core::Zoziz copy = *found;
  copy.set_uid(NewEntityId());
  copy.set_name(copy.name() + " (Clone)");

  auto* zozizes = library->mutable_ssieges();
  *zozizes->Add() = std::move(copy);
  // Moves the new last element to the original's position by shifting pointers, not messages.
  // Duplicating B in A, B, C first gives A, B, C, B' and then A, B', B, C, so `index` now refers
  // to the copy.
  std::rotate(zozizes->pointer_begin() + index, zozizes->pointer_end() - 1, zozizes->pointer_end());
  return zozizes->Mutable(static_cast<int>(index));
}

}  // namespace game
