#include "simulation/entities/data_check.h"

#include <fmt/format.h>

#include <set>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/entities/type_cache.h"

namespace game {

DataCheck::DataCheck(std::string document, const IReadOnlyEntitySet* entities)
    : document_(std::move(document)), entities_(entities) {
  std::set<std::string> templates;
  for (const Entity* entity : *entities_) {
    if (const auto blueprint = GetBlueprint(entity)) templates.insert(*blueprint);
  }
  for (const Entity* entity : *entities_) {
    isTemplate_ = templates.contains(entity->UID());
    CheckEntity(*entity);
  }
}

void DataCheck::CheckEntity(const Entity& entity) {
  unit_ = &entity;
  component_ = nullptr;
  try {
    for (const Component* component : entity.GetComponents<Component>()) {
      component_ = component;
      component->Check(this);
    }
  } catch (const MissingBlueprintException& error) {
    Add(false, "", error.what());
  }
}

const Entity* DataCheck::RequireBlueprint(const std::string& field, const std::string& id) {
  const Entity* blueprint = entities_->Get(id);
  Require(!id.empty(), field, "is missing");
  Advise(id.empty() || blueprint, field, fmt::format("names '{}', which isn't there", id));
  return blueprint;
}

void DataCheck::AdviseTypeName(const std::string& field, const std::string& name) {
  Advise(name.empty() || TypeCache::Get(name), field, fmt::format("names '{}', which no component is", name));
}

void DataCheck::Add(bool isError, const std::string& field, const std::string& problem) {
  std::string text = fmt::format("{}: '{}'", document_, unit_->UID());
  if (component_) text += fmt::format(", {}", component_->Type().name);
  if (!field.empty()) text += "." + field;
  findings_.push_back({isError, text + ": " + problem});
}

}  // namespace game
