#pragma once

#include <array>
#include <cassert>
#include <iterator>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "schemas/entities.pb.h"
#include "simulation/entities/component.h"

namespace game {

class IReadOnlyEntitySet;
class InstanceComponent;

/// A text that no other entity has, such as "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewEntityId();

/// The components of an entity that are a T, for a range-based loop.
template <class T>
class ComponentRange;

/// An ordered list of components under an id: a unit, a building, a projectile, a blueprint, a set of objectives.
///
/// An entity with an InstanceComponent also shows the components of its blueprint, as long as it has none of the same
/// kind. The stored components are unpacked when somebody first asks for one.
///
/// Components live as long as their entity, also those that were destroyed, so that whoever still knows one may ask it.
class Entity final {
 public:
  explicit Entity(std::string id) : uid_(std::move(id)) {}
  explicit Entity(const core::Entity& stored) : uid_(stored.uid()), packed_(stored.scomponents()) {}
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  ~Entity();

  const std::string& UID() const { return uid_; }

  Event<Entity*> BeforeDestroy;
  Event<Entity*, Component*> ComponentAdded;
  Event<Entity*, Component*> ComponentRemoved;

  /// Where the ids of blueprints are looked up.
  IReadOnlyEntitySet* EntityLibrary() const { return library_; }
  void SetEntityLibrary(IReadOnlyEntitySet* library) { library_ = library; }

  // Look-ups. T is a component class, a base of several, or an interface. A filter takes a T* and says whether it
  // counts.

  template <class T>
  bool HasComponent() const {
    return Find(component_type<T>) != nullptr;  // T may be incomplete here
  }
  bool HasComponent(const ComponentType* type) const { return TryGetComponent(type) != nullptr; }

  /// The first component that is a T: an own one, otherwise one of the blueprint, otherwise none.
  template <class T>
  T* TryGetComponent() const {
    Component* found = Find(component_type<T>);
    return found ? ComponentCast<T>(found, found->Type()) : nullptr;
  }
  template <class T, class Filter>
  T* TryGetComponent(Filter filter) const {
    for (const Entity* entity = this; entity; entity = entity->Blueprint()) {
      for (T* component : entity->GetOwnComponents<T>()) {
        if (filter(component)) return component;
      }
    }
    return nullptr;
  }
  Component* TryGetComponent(const ComponentType* type) const { return type ? Find(*type) : nullptr; }

  /// The own components that are a T, then those of the blueprint whose exact class the entity doesn't have itself.
  /// A loop visits the components that were there when it began. Destroying one meanwhile is an error at the next step.
  template <class T>
  ComponentRange<T> GetComponents() const {
    return {this, true};
  }

  // The same without the blueprint.

  template <class T>
  T* TryGetOwnComponent() const {
    Component* found = FindOwn(component_type<T>);
    return found ? ComponentCast<T>(found, found->Type()) : nullptr;
  }
  template <class T>
  ComponentRange<T> GetOwnComponents() const {
    return {this, false};
  }

  // Changes. An initializer gets the new component before anybody hears of it.

  template <class T>
  T* AddComponent() {
    return AddComponent<T>([](T*) {});
  }
  template <class T, class Initializer>
  T* AddComponent(Initializer initialize) {
    T* component = static_cast<T*>(Attach(std::make_unique<T>()));
    initialize(component);
    ComponentAdded.Raise(this, component);
    return component;
  }
  Component* AddComponentClone(const Component& original) {
    return AddComponentClone(original, [](Component*) {});
  }
  template <class Initializer>
  Component* AddComponentClone(const Component& original, Initializer initialize) {
    Component* component = Attach(original.Clone());
    initialize(component);
    ComponentAdded.Raise(this, component);
    return component;
  }
  /// False if the entity doesn't hold the component itself.
  bool DestroyComponent(Component* component);

  // The stored form. It follows changes of the components only when they are written.

  core::Entity StoredForm() const;
  void WriteComponents();
  /// Unpacks the stored components, if that didn't happen yet.
  void ParseInitialize();

  // Copies. The first two hold what is stored, the last what the entity shows.

  /// The same entity again, without a library.
  std::unique_ptr<Entity> Copy() const { return std::make_unique<Entity>(StoredForm()); }
  /// Another entity with the same library.
  std::unique_ptr<Entity> Clone() const { return Clone(NewEntityId()); }
  std::unique_ptr<Entity> Clone(std::string id) const;
  /// An entity that owns copies of all that this one shows, and needs no blueprint.
  std::unique_ptr<Entity> FlattenedCopy(std::string id) const;

  /// Ends the entity's part in the game: sets let go of it, and it has no components any more.
  void Dispose();

  /// Makes a blueprint of the entity: it is unpacked, can't change any more, and may be read by several threads.
  void Freeze();
  bool IsFrozen() const { return isFrozen_; }

 private:
  friend class ComponentWalk;

  Component* Find(const ComponentType& type) const {
    Component* own = FindOwn(type);
    return own || !instance_ ? own : FindInBlueprint(type);
  }
  Component* FindOwn(const ComponentType& type) const {
    if (!isUnpacked_) Unpack();
    assert(type.id != 0);  // missing in the list of types
    if (!types_[type.id]) return nullptr;
    const Finding& known = findings_[type.id % findings_.size()];
    return known.typeId == type.id ? known.component : Search(type);
  }
  Component* Search(const ComponentType& type) const;
  Component* FindInBlueprint(const ComponentType& type) const;
  /// The entity that shows its components through this one, or none.
  Entity* Blueprint() const;

  void Unpack() const { const_cast<Entity*>(this)->ParseInitialize(); }  // no visible change
  Component* Attach(std::unique_ptr<Component> component);
  void CheckComplete() const;

  /// The first component of a type. It stays the first until one is destroyed.
  struct Finding {
    size_t typeId = 0;
    Component* component = nullptr;
  };

  std::string uid_;
  google::protobuf::RepeatedPtrField<google::protobuf::Any> packed_;
  IReadOnlyEntitySet* library_ = nullptr;

  std::vector<Component*> components_;
  ComponentType::Set types_;  // of all components together
  // What was found last, each in a place that its type shares with some others. Rules ask for the same few components
  // in every frame. A blueprint's don't change any more, because several threads read them.
  mutable std::array<Finding, 8> findings_;
  std::unique_ptr<Component> owned_;
  InstanceComponent* instance_ = nullptr;
  int version_ = 0;  // goes up when components are removed
  bool isUnpacked_ = false;
  bool isDamaged_ = false;
  bool isFrozen_ = false;
};

/// Goes through the components of an entity that are of one type.
class ComponentWalk {
 public:
  ComponentWalk(const Entity* entity, const ComponentType& type, bool withBlueprint)
      : first_(entity), type_(&type), withBlueprint_(withBlueprint) {
    if (!entity->isUnpacked_) entity->Unpack();
    assert(type.id != 0);  // missing in the list of types
    // Most rules ask most entities for what they don't have.
    if (entity->types_[type.id] || (withBlueprint && entity->instance_)) Enter(entity);
  }

  /// The next component, or none behind the last.
  Component* Next() { return entity_ ? Advance() : nullptr; }

 private:
  void Enter(const Entity* entity);
  Component* Advance();
  bool IsHidden(const Component& component) const;

  const Entity* first_;             // whose components are asked for
  const Entity* entity_ = nullptr;  // it or one of its blueprints
  const ComponentType* type_;
  size_t index_ = 0;
  size_t end_ = 0;
  int version_ = 0;
  bool withBlueprint_;
};

template <class T>
class ComponentRange {
 public:
  ComponentRange(const Entity* entity, bool withBlueprint) : entity_(entity), withBlueprint_(withBlueprint) {}

  class Iterator {
   public:
    explicit Iterator(const ComponentWalk& walk) : walk_(walk), component_(walk_.Next()) {}
    T* operator*() const { return ComponentCast<T>(component_, component_->Type()); }
    Iterator& operator++() {
      component_ = walk_.Next();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return !component_; }

   private:
    ComponentWalk walk_;
    Component* component_;
  };

  Iterator begin() const { return Iterator(ComponentWalk(entity_, component_type<T>, withBlueprint_)); }
  std::default_sentinel_t end() const { return {}; }

 private:
  const Entity* entity_;
  bool withBlueprint_;
};

}  // namespace game
