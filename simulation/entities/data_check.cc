#include "simulation/entities/data_check.h"

#include <fmt/format.h>

#include <algorithm>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/entities/type_cache.h"

namespace game {
namespace {

std::optional<std::string> GetRider(const Entity* mount) {
  try {
    return GetMountedEntityID(mount);
  } catch (const MissingBlueprintException&) {
    return std::nullopt;  // can't be spawned, so it carries nobody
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

void DataCheck::CheckRings() {
  const size_t before = findings_.size();
  for (const Entity* entity : *entities_) CheckRing(*entity, &GetBlueprint, "leads back to itself");
  if (findings_.size() > before) return;  // looking for riders wouldn't end
  for (const Entity* entity : *entities_) CheckRing(*entity, &GetRider, "has riders without end");
}

void DataCheck::CheckRing(const Entity& start, Reference reference, const std::string& problem) {
  std::set<const Entity*> known;
  const Entity* entity = &start;
  while (entity && known.insert(entity).second) {
    const std::optional<std::string> next = reference(entity);
    entity = next && !next->empty() ? entities_->Get(*next) : nullptr;
  }
  SetEntry(fmt::format("'{}'", start.UID()));
  Require(!entity, "", problem);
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
      isTemplate_ = templates.contains(entity->UID()) && !spawned_.contains(entity->UID());
      CheckEntity(*entity);
    }
  } while (spawned_.size() > known);
  isTemplate_ = false;
}

void DataCheck::CheckEntity(const Entity& entity) {
  unit_ = &entity;
  SetEntry(fmt::format("'{}'", entity.UID()));
  try {
    for (const Component* component : entity.GetComponents<Component>()) {
      SetEntry(fmt::format("'{}', {}", entity.UID(), component->Type().name));
      component->Check(this);
    }
  } catch (const MissingBlueprintException& error) {
    Add(false, "", error.what());  // so it can't be spawned
  } catch (const std::exception& error) {
    Add(true, "", error.what());
  }
}

const Entity* DataCheck::RequireBlueprint(const std::string& field, const std::string& id) {
  const Entity* blueprint = entities_->Get(id);
  Require(!id.empty(), field, "is missing");
  Advise(id.empty() || blueprint, field, fmt::format("names '{}', which isn't there", id));
  if (blueprint && !isTemplate_) spawned_.insert(id);
  return blueprint;
}

void DataCheck::AdviseTypeName(const std::string& field, const std::string& name) {
  Advise(name.empty() || TypeCache::Get(name), field, fmt::format("names '{}', which no component is", name));
}

void DataCheck::Add(bool isError, const std::string& field, const std::string& problem) {
  std::string text = document_;
  if (!entry_.empty()) text += ": " + entry_;
  if (!field.empty()) text += (entry_.empty() ? ": " : ".") + field;
  findings_.push_back({isError, text + ": " + problem});
}

}  // namespace game
