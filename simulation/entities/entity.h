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

/// A new random UUID, such as "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewEntityId();

/// What happens to an entity.
enum class EntityChange { ComponentAdded, ComponentRemoved, BeforeDestroy };

/// An entity's components of type T, for use in a range-based for loop.
template <class T>
class ComponentRange;

/// An id and an ordered list of components: a unit, a building, a projectile, a blueprint, a set of objectives.
///
/// An entity with an InstanceComponent inherits its blueprint's components, except for classes that it has itself.
/// Stored components are unpacked on first access.
///
/// Components, even destroyed ones, are freed only with their entity, so pointers to them stay valid until then.
class Entity final {
 public:
  explicit Entity(std::string id) : uid_(std::move(id)) {}
  explicit Entity(const core::Entity& stored) : uid_(stored.uid()), packed_(stored.scomponents()) {}
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  ~Entity();

  const std::string& UID() const { return uid_; }

  /// With the component that was added or removed, or null. One event for all changes, because each set that the entity
  /// joins follows them all.
  Event<Entity*, EntityChange, Component*> Changed;
  /// Raised when the entity has left a set, after the set's own event. To follow a single entity, subscribe here: a
  /// handler of the set's event would be called for every other member too.
  Event<IReadOnlyEntitySet*, Entity*> Departed;

  /// The set in which blueprint ids are looked up.
  IReadOnlyEntitySet* EntityLibrary() const { return library_; }
  void SetEntityLibrary(IReadOnlyEntitySet* library) { library_ = library; }

  // Look-ups. T is a component class, a base class or an interface. A filter takes a T* and returns true to accept it.

  template <class T>
  bool HasComponent() const {
    return Has(component_type<T>);  // T may be incomplete here
  }
  bool HasComponent(const ComponentType* type) const { return type && Has(*type); }

  /// The entity's first own component of type T, otherwise the blueprint's, otherwise null.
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

  /// The entity's own components of type T, then the blueprint's, except for classes that the entity has itself. A loop
  /// visits the components that were there when it began, and throws if one is destroyed meanwhile.
  template <class T>
  ComponentRange<T> GetComponents() const {
    return {this, true};
  }

  // The same look-ups, ignoring the blueprint.

  template <class T>
  T* TryGetOwnComponent() const {
    Component* found = FindOwn(component_type<T>);
    return found ? ComponentCast<T>(found, found->Type()) : nullptr;
  }
  template <class T>
  ComponentRange<T> GetOwnComponents() const {
    return {this, false};
  }

  // Adding and destroying. An initializer is called with the new component before Changed is raised.

  template <class T>
  T* AddComponent() {
    return AddComponent<T>([](T*) {});
  }
  template <class T, class Initializer>
  T* AddComponent(Initializer initialize) {
    T* component = static_cast<T*>(Attach(std::make_unique<T>()));
    initialize(component);
    Changed.Raise(this, EntityChange::ComponentAdded, component);
    return component;
  }
  Component* AddComponentClone(const Component& original) {
    return AddComponentClone(original, [](Component*) {});
  }
  template <class Initializer>
  Component* AddComponentClone(const Component& original, Initializer initialize) {
    Component* component = Attach(original.Clone());
    initialize(component);
    Changed.Raise(this, EntityChange::ComponentAdded, component);
    return component;
  }
  /// Returns false if the component isn't one of the entity's own.
  bool DestroyComponent(Component* component);

  // The serialised form. It reflects changes to the components only after WriteComponents.

  core::Entity StoredForm() const;
  void WriteComponents();
  /// Unpacks the stored components, unless they are unpacked already.
  void ParseInitialize();

  // Copies. Copy and Clone use the serialised form; FlattenedCopy uses the live components, inherited ones included.

  /// A copy with the same id and no library.
  std::unique_ptr<Entity> Copy() const { return std::make_unique<Entity>(StoredForm()); }
  /// A copy with a new id and the same library.
  std::unique_ptr<Entity> Clone() const { return Clone(NewEntityId()); }
  std::unique_ptr<Entity> Clone(std::string id) const;
  /// A copy that owns clones of all own and inherited components, and so needs no blueprint.
  std::unique_ptr<Entity> FlattenedCopy(std::string id) const;

  /// Takes the entity out of the game: it leaves all sets, and its components are disposed and removed.
  void Dispose();

  /// Unpacks the entity and makes it immutable, so that several threads can read it as a blueprint.
  void Freeze();
  bool IsFrozen() const { return isFrozen_; }

 private:
  friend class ComponentWalk;

  bool Has(const ComponentType& type) const {
    if (!isUnpacked_) Unpack();  // first, because it also registers the types
    assert(type.id != 0);
    return types_[type.id] || (instance_ && FindInBlueprint(type));
  }
  Component* Find(const ComponentType& type) const {
    Component* own = FindOwn(type);
    return own || !instance_ ? own : FindInBlueprint(type);
  }
  Component* FindOwn(const ComponentType& type) const {
    if (!isUnpacked_) Unpack();  // first, because it also registers the types
    assert(type.id != 0);
    if (!types_[type.id]) return nullptr;
    const Finding& known = findings_[type.id % findings_.size()];
    return known.typeId == type.id ? known.component : Search(type);
  }
  Component* Search(const ComponentType& type) const;
  Component* FindInBlueprint(const ComponentType& type) const;
  /// The entity that this one inherits components from, or null.
  Entity* Blueprint() const;

  void Unpack() const { const_cast<Entity*>(this)->ParseInitialize(); }  // logically const
  Component* Attach(std::unique_ptr<Component> component);
  void CheckComplete() const;

  /// A cache entry: the first component of a type. Valid until a component is destroyed.
  struct Finding {
    size_t typeId = 0;
    Component* component = nullptr;
  };

  // What every look-up reads lies together, because with hundreds of units it is rarely in the processor's cache.
  ComponentType::Set types_;  // the union of all components' types
  InstanceComponent* instance_ = nullptr;
  bool isUnpacked_ = false;
  bool isDamaged_ = false;
  bool isFrozen_ = false;
  int version_ = 0;  // goes up when components are removed
  // A direct-mapped cache of look-ups, indexed by type id: game logic looks up the same few components every frame. A
  // frozen entity doesn't update it, because several threads read it.
  mutable std::array<Finding, 8> findings_;

  std::string uid_;
  google::protobuf::RepeatedPtrField<google::protobuf::Any> packed_;
  IReadOnlyEntitySet* library_ = nullptr;
  std::vector<Component*> components_;
  std::unique_ptr<Component> owned_;
};

/// Iterates over an entity's components of one type.
class ComponentWalk {
 public:
  ComponentWalk(const Entity* entity, const ComponentType& type, bool withBlueprint)
      : first_(entity), type_(&type), withBlueprint_(withBlueprint) {
    if (!entity->isUnpacked_) entity->Unpack();
    assert(type.id != 0);  // the type isn't registered
    // Fast path: in most look-ups the entity has no such component.
    if (entity->types_[type.id] || (withBlueprint && entity->instance_)) Enter(entity);
  }

  /// The next component, or null at the end.
  Component* Next() { return entity_ ? Advance() : nullptr; }

 private:
  void Enter(const Entity* entity);
  Component* Advance();
  bool IsHidden(const Component& component) const;

  const Entity* first_;             // the entity being queried
  const Entity* entity_ = nullptr;  // the one being scanned: first_ or one of its blueprints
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
