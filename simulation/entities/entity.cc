#include "simulation/entities/entity.h"

#include <fmt/format.h>

#include <random>

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_library.h"
#include "simulation/entities/type_cache.h"

namespace game {

std::string NewEntityId() {
  std::random_device random;
  // A random UUID: version 4, variant 1.
  return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:04x}{:08x}", random(), random() & 0xFFFF, random() & 0xFFF,
                     0x8000 | (random() & 0x3FFF), random() & 0xFFFF, random());
}

Entity::~Entity() {
  while (owned_) owned_ = std::move(owned_->nextOwned_);  // a loop, as recursive destruction could overflow the stack
}

void Entity::ParseInitialize() {
  if (isUnpacked_) return;
  TypeCache::RequireTypes();
  isUnpacked_ = true;
  isDamaged_ = true;
  components_.reserve(static_cast<size_t>(packed_.size()));
  for (const google::protobuf::Any& packed : packed_) {
    const ComponentType* type = TypeCache::GetPacked(packed);
    if (!type) continue;
    std::unique_ptr<Component> component = type->create();
    component->Parse(packed.value());
    Component* added = Attach(std::move(component));
    Changed.Raise(this, EntityChange::ComponentAdded, added);
  }
  isDamaged_ = false;
}

Component* Entity::Attach(std::unique_ptr<Component> component) {
  if (isFrozen_) throw std::logic_error("[Entity] A blueprint can't be changed");
  if (!isUnpacked_) ParseInitialize();
  Component* added = component.get();
  const ComponentType& type = added->Type();
  if (type.id == 0) throw std::logic_error("[Entity] A component of an unregistered class can't be added");
  const bool isInstance = type.Is(component_type<InstanceComponent>);
  if (isInstance && instance_) {
    throw std::runtime_error("[Entity] There is allready a blueprint registered, only one is allowed");
  }

  added->SetOwner(this);
  added->nextOwned_ = std::move(owned_);
  owned_ = std::move(component);
  components_.push_back(added);
  types_ |= type.bases;
  if (isInstance) instance_ = static_cast<InstanceComponent*>(added);
  return added;
}

bool Entity::DestroyComponent(Component* component) {
  if (isFrozen_) throw std::logic_error("[Entity] A blueprint can't be changed");
  ParseInitialize();
  const auto found = std::find(components_.begin(), components_.end(), component);
  if (found == components_.end()) return false;

  components_.erase(found);
  types_.reset();
  for (const Component* other : components_) types_ |= other->Type().bases;
  findings_ = {};
  ++version_;
  if (component == instance_) instance_ = nullptr;
  Changed.Raise(this, EntityChange::ComponentRemoved, component);
  component->SetOwner(nullptr);
  component->Dispose();
  return true;
}

core::Entity Entity::StoredForm() const {
  core::Entity stored;
  stored.set_uid(uid_);
  *stored.mutable_scomponents() = packed_;
  return stored;
}

void Entity::WriteComponents() {
  ParseInitialize();
  CheckComplete();
  packed_.Clear();
  for (const Component* component : components_) {
    if (component->Type().IsStored()) component->PackInto(packed_.Add());
  }
}

std::unique_ptr<Entity> Entity::Clone(std::string id) const {
  auto clone = std::make_unique<Entity>(std::move(id));
  clone->packed_ = packed_;
  clone->library_ = library_;
  return clone;
}

std::unique_ptr<Entity> Entity::FlattenedCopy(std::string id) const {
  auto copy = std::make_unique<Entity>(std::move(id));
  copy->components_.reserve(components_.size() + 1);
  for (const Component* component : GetComponents<Component>()) {
    if (!component->Type().Is(component_type<InstanceComponent>)) copy->AddComponentClone(*component);
  }
  CheckComplete();
  copy->AddComponent<CloneComponent>([this](CloneComponent* origin) { origin->SetOriginalEntityUID(uid_); });
  return copy;
}

void Entity::CheckComplete() const {
  if (isDamaged_) {
    throw std::logic_error(
        fmt::format("[Entity] '{}' can't be written or copied: not all of its components could be read", uid_));
  }
}

void Entity::Dispose() {
  if (isFrozen_) throw std::logic_error("[Entity] A blueprint can't be disposed");
  Changed.Raise(this, EntityChange::BeforeDestroy, nullptr);
  ParseInitialize();
  // Disposing a component may destroy others.
  for (size_t i = components_.size(); i-- > 0;) {
    if (i < components_.size()) components_[i]->Dispose();
  }
  components_.clear();
  types_.reset();
  findings_ = {};
  ++version_;
  Changed.Clear();
  Departed.Clear();
}

void Entity::Freeze() {
  ParseInitialize();
  for (Component* component : components_) component->Warm();
  for (Component* component : components_) component->isFrozen_ = true;
  isFrozen_ = true;
}

Entity* Entity::Blueprint() const {
  if (!instance_ || instance_->Blueprint().empty()) return nullptr;
  if (!library_) {
    throw std::runtime_error("[Entity] No EntityLibrary injected to resolve blueprint references from.");
  }
  Entity* blueprint = library_->Get(instance_->Blueprint());
  if (!blueprint) throw MissingBlueprintException(instance_->Blueprint());
  return blueprint;
}

Component* Entity::Search(const ComponentType& type) const {
  const auto found = std::ranges::find_if(components_, [&](const Component* each) { return each->Type().Is(type); });
  if (!isFrozen_) findings_[type.id % findings_.size()] = {type.id, *found};
  return *found;
}

Component* Entity::FindInBlueprint(const ComponentType& type) const {
  const Entity* blueprint = Blueprint();
  return blueprint ? blueprint->Find(type) : nullptr;
}

void ComponentWalk::Enter(const Entity* entity) {
  entity_ = entity;
  index_ = 0;
  if (!entity) return;
  if (!entity->isUnpacked_) entity->Unpack();
  end_ = entity->components_.size();
  version_ = entity->version_;
}

Component* ComponentWalk::Advance() {
  while (entity_) {
    if (entity_->version_ != version_) {
      throw std::logic_error("[Entity] The components changed while somebody went through them");
    }
    while (index_ < end_) {
      Component* component = entity_->components_[index_++];
      if (component->Type().Is(*type_) && !IsHidden(*component)) return component;
    }
    Enter(withBlueprint_ ? entity_->Blueprint() : nullptr);
  }
  return nullptr;
}

bool ComponentWalk::IsHidden(const Component& component) const {
  for (const Entity* nearer = first_; nearer && nearer != entity_; nearer = nearer->Blueprint()) {
    if (nearer->types_[component.Type().id]) return true;
  }
  return false;
}

}  // namespace game
