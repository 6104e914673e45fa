#include "simulation/entities/data_check.h"

#include <fmt/format.h>

#include <algorithm>

#include "simulation/component_interfaces.h"
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/entities/type_cache.h"

namespace game {
namespace {

std::vector<std::string> GetBlueprints(const Entity* entity) {
  const std::optional<std::string> blueprint = GetBlueprint(entity);
  return blueprint ? std::vector{*blueprint} : std::vector<std::string>();
}

std::vector<std::string> GetSpawnedAtOnce(const Entity* entity) {
  try {
    std::vector<std::string> ids = GetSpawnedUnitIds(entity, 0);
    if (const std::optional<std::string> rider = GetMountedEntityID(entity)) ids.push_back(*rider);
    return ids;
  } catch (const MissingBlueprintException&) {
    return {};  // can't be spawned, so it spawns nothing itself
  }
}

}  // namespace

bool DataCheck::HasErrors() const { return std::ranges::any_of(findings_, &DataFinding::IsError); }

void DataCheck::ThrowErrors(const std::string& reader) const {
  std::string errors;
  for (const DataFinding& finding : findings_) {
    if (finding.IsError) errors += "\n" + finding.Text;
  }
  if (!errors.empty()) throw DataError(reader + " Nothing could be played with these:" + errors, findings_);
}

void DataCheck::SetEntry(const Entity& entity) { SetEntry(fmt::format("'{}'", entity.UID()), GetPlace(&entity)); }

void DataCheck::SetEntry(const Entity& entity, const Component& component) {
  SetEntry(fmt::format("'{}', {}", entity.UID(), component.Type().name), GetPlace(&entity));
  int index = 0;
  for (const Component* other : component.Owner()->GetOwnComponents<Component>()) {
    if (other == &component) break;
    ++index;
  }
  entry_.PlaceOfFields = fmt::format("{}.sComponents[{}]", GetPlace(component.Owner()), index);
}

void DataCheck::SetPlacesOfBlueprints(const IReadOnlyEntitySet& library) {
  int index = 0;
  for (const Entity* entity : library) SetPlace(entity, fmt::format("entities.sEntities[{}]", index++));
}

std::string DataCheck::GetPlace(const Entity* entity) const {
  const auto found = places_.find(entity);
  return found == places_.end() ? document_ : found->second;
}

void DataCheck::CheckUnpacking(Entity* entity) {
  SetEntry(*entity);
  try {
    entity->ParseInitialize();
  } catch (const std::exception& error) {
    Require(false, "", error.what());
  }
}

void DataCheck::CheckReferences() {
  const size_t before = findings_.size();
  for (const Entity* entity : *entities_) CheckBlueprintId(*entity);
  for (const Entity* entity : *entities_) CheckRing(*entity, &GetBlueprints, "leads back to itself");
  if (findings_.size() > before) return;  // asking them for what they spawn wouldn't end
  for (const Entity* entity : *entities_) CheckRing(*entity, &GetSpawnedAtOnce, "spawns itself without end");
}

void DataCheck::CheckBlueprintId(const Entity& entity) {
  const auto* instance = entity.TryGetOwnComponent<InstanceComponent>();
  if (!instance || instance->Blueprint().empty() || entities_->Get(instance->Blueprint())) return;
  SetEntry(entity, *instance);
  Add(true, "sBlueprint", fmt::format("names '{}', which isn't there", instance->Blueprint()));
}

void DataCheck::CheckRing(const Entity& start, References references, const std::string& problem) {
  std::set<const Entity*> known;
  std::vector<const Entity*> next = {&start};
  while (!next.empty() && !known.contains(&start)) {
    const Entity* entity = next.back();
    next.pop_back();
    for (const std::string& id : references(entity)) {
      const Entity* reached = id.empty() ? nullptr : entities_->Get(id);
      if (reached && known.insert(reached).second) next.push_back(reached);
    }
  }
  SetEntry(start);
  Require(!known.contains(&start), "", problem);
}

void DataCheck::CheckEntities() {
  std::set<std::string> templates;
  for (const Entity* entity : *entities_) {
    if (const auto blueprint = GetBlueprint(entity)) templates.insert(*blueprint);
  }
  // A template may turn out to be spawned as well, and then it has to be complete with all that it spawns.
  const size_t before = findings_.size();
  size_t known;
  do {
    known = spawned_.size();
    findings_.resize(before);
    for (const Entity* entity : *entities_) {
      if (!templates.contains(entity->UID()) || spawned_.contains(entity->UID())) CheckEntity(*entity);
    }
  } while (spawned_.size() > known);
}

void DataCheck::CheckEntity(const Entity& entity) {
  unit_ = &entity;
  SetEntry(entity);
  int attacks = 0;
  try {
    for (const Component* component : entity.GetComponents<Component>()) {
      SetEntry(entity, *component);
      if (component->Type().Is(component_type<IAttackComponent>)) {
        Advise(++attacks == 1, "", "is a second attack, and is never used");
      }
      component->Check(this);
    }
  } catch (const std::exception& error) {
    Add(true, "", error.what());
  }
}

void DataCheck::CheckSpawned(const Entity& entity) {
  CheckEntity(entity);
  while (checked_.size() < spawned_.size()) {
    for (const std::string& id : std::set(spawned_)) {
      if (checked_.insert(id).second) CheckEntity(*entities_->Get(id));
    }
  }
}

void DataCheck::CheckGiven(const std::string& field, const Component& component, const Entity& taker) {
  const Entity* giver = std::exchange(unit_, &taker);
  const Entry entry = entry_;
  SetEntry(fmt::format("{}.{}, {}", entry.Name, field, component.Type().name), entry.PlaceOfFields + "." + field);
  Require(!component.Type().Is(component_type<InstanceComponent>), "", "can't be given to anybody");
  component.Check(this);
  entry_ = entry;
  unit_ = giver;
}

const Entity* DataCheck::RequireBlueprint(const std::string& field, const std::string& id) {
  const Entity* blueprint = entities_->Get(id);
  Require(!id.empty(), field, "is missing");
  Advise(id.empty() || blueprint, field, fmt::format("names '{}', which isn't there", id));
  if (blueprint) spawned_.insert(id);
  return blueprint;
}

const Entity* DataCheck::RequireKnownBlueprint(const std::string& field, const std::string& id) {
  if (id.empty() || entities_->Get(id)) return RequireBlueprint(field, id);
  Add(true, field, fmt::format("names '{}', which isn't there", id));
  return nullptr;
}

void DataCheck::AdviseTypeName(const std::string& field, const std::string& name) {
  Advise(name.empty() || TypeCache::Get(name), field, fmt::format("names '{}', which no component is", name));
}

void DataCheck::Add(bool isError, const std::string& field, const std::string& problem) {
  std::string text = document_;
  if (!entry_.Name.empty()) text += ": " + entry_.Name;
  if (!field.empty()) text += (entry_.Name.empty() ? ": " : ".") + field;
  findings_.push_back(
      {isError, text + ": " + problem, field.empty() ? entry_.Place : entry_.PlaceOfFields + "." + field});
}

}  // namespace game
