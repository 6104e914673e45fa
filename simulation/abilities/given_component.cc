#include "simulation/abilities/given_component.h"

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/type_cache.h"

namespace game {

std::unique_ptr<Component> UnpackGivenComponent(const google::protobuf::Any& packed, const std::string& giver) {
  const ComponentType* type = TypeCache::GetPacked(packed);
  if (!type) throw std::runtime_error("[" + giver + "] Unable to add component: " + packed.type_url());
  std::unique_ptr<Component> component = type->create();
  component->Parse(packed.value());
  return component;
}

void RequireGivenComponent(DataCheck* check, const std::string& field, const google::protobuf::Any& packed,
                           const Entity* taker) {
  check->Require(TypeCache::GetPacked(packed), field, "holds no component");
  if (!TypeCache::GetPacked(packed)) return;
  const Entity anybody("");
  check->CheckGiven(field, *UnpackGivenComponent(packed, field), taker ? *taker : anybody);
}

void DescribeGivenComponent(DescriptionWriter* writer, int32_t stat, const google::protobuf::Any& packed) {
  if (!TypeCache::GetPacked(packed)) return;
  std::shared_ptr<const Component> component = UnpackGivenComponent(packed, "DescribeGivenComponent");
  ComponentStatText name;
  name.NameTerm = "Components/stat_component";
  name.Value = GetNameTerm(*component);
  writer->Add(stat, name);
  writer->AddComponent(stat, std::move(component));
}

void SetLevelOfGiven(Component* given, int32_t level) {
  if (auto* levelable = ComponentAs<ILevelable>(given)) levelable->SetLevel(level);
}

void SetSourceOfGiven(Component* given, Entity* source) {
  if (auto* observer = ComponentAs<ISourceEntityObserver>(given)) observer->SetSourceEntity(source);
}

}  // namespace game
