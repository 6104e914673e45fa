#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "base/event.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/component_type.h"

namespace game {

class DataCheck;
class Entity;

/// A part of an entity: its position, its health, a weapon, an effect. Every component class derives from ComponentOf.
class Component {
 public:
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;
  virtual ~Component() = default;

  const ComponentType& Type() const { return type_; }

  /// The entity that holds the component. Null before the component is added and after it is destroyed.
  Entity* Owner() const { return owner_; }
  virtual void SetOwner(Entity* owner) { owner_ = owner; }

  /// A copy for another entity or for the view, without the owner, services and event handlers.
  virtual std::unique_ptr<Component> Clone() const = 0;
  /// The same, in one allocation less. The view gets hundreds of copies in every frame.
  virtual std::shared_ptr<Component> SharedClone() const { return Clone(); }

  /// Unsubscribes from all events. May be called twice, and the component can still be read afterwards.
  virtual void Dispose() {}

  /// Validates the component's data at load time, and reports values that would break a match.
  virtual void Check(DataCheck*) const {}

  /// Reads and writes the serialised form.
  virtual void Parse(const std::string& bytes) = 0;
  virtual void PackInto(google::protobuf::Any* packed) const = 0;

 protected:
  explicit Component(const ComponentType& type) : type_(type) {}

  /// Called when the entity is frozen. Compute lazily cached values here, because afterwards several threads may read
  /// the component.
  virtual void Warm() {}

  /// Copies the state of the classes between Component and ComponentOf into a clone. Such a class hides this function
  /// with its own if it has state.
  void CopyBase(const Component&) {}

  bool IsFrozen() const { return isFrozen_; }

 private:
  friend Entity;  // sets nextOwned_ and isFrozen_

  const ComponentType& type_;
  Entity* owner_ = nullptr;
  std::unique_ptr<Component> nextOwned_;  // links all components that the entity has ever owned
  bool isFrozen_ = false;
};

/// Casts the component to T. Returns null if it isn't a T.
template <class T>
T* ComponentAs(Component* component) {
  const ComponentType& type = component->Type();
  return type.Is(component_type<T>) ? ComponentCast<T>(component, type) : nullptr;
}
template <class T>
const T* ComponentAs(const Component* component) {
  return ComponentAs<T>(const_cast<Component*>(component));
}

/// Marks components that the view displays. The view gets a snapshot of them at every change.
class IViewComponent {};

/// A component that raises an event when it changes.
class IObservable {
 public:
  Event<Component*> Changed;
};

/// The base of every component class: it wraps the stored message. A component reads its fields from `Stored()` and
/// writes them through `MutableStored()`. Clones of a frozen blueprint's component share its message until they write.
template <class Class, class Message, class Base = Component>
class ComponentOf : public Base {
 public:
  using StoredMessage = Message;

  const Message& Stored() const { return *stored_; }

  Message* MutableStored() {
    if (this->IsFrozen()) throw std::logic_error("[Entity] A blueprint can't be changed");
    if (!own_) {
      own_ = std::make_unique<Message>(*stored_);
      stored_ = own_.get();
    }
    return own_.get();
  }

  /// A copy of the stored message, updated with the runtime state.
  Message StoredForm() const {
    Message stored = *stored_;
    Save(&stored);
    return stored;
  }

  void MergeFrom(const Message& other) {
    if (other.ByteSizeLong() == 0) return;  // very common, and a message of one's own takes many allocations
    Message* stored = MutableStored();
    Save(stored);
    stored->MergeFrom(other);
    Load();
  }

  std::unique_ptr<Component> Clone() const override {
    auto clone = std::make_unique<Class>();
    CopyTo(clone.get());
    return clone;
  }
  std::shared_ptr<Component> SharedClone() const override {
    auto clone = std::make_shared<Class>();
    CopyTo(clone.get());
    return clone;
  }

  void Parse(const std::string& bytes) override {
    ProtoUtils::Parse(bytes, MutableStored());
    Load();
  }

  void PackInto(google::protobuf::Any* packed) const override { AnyUtils::Set(packed, StoredForm()); }

 protected:
  ComponentOf() : Base(component_type<Class>) {}

 private:
  // State that changes every frame is kept in plain members. `Load` fills them from the stored message, and `Save`
  // writes them back to a message.
  virtual void Load() {}
  virtual void Save(Message*) const {}

  /// Copies the original's plain members into a clone.
  virtual void CopyRuntime(const Class&) {}

  void CopyTo(ComponentOf* copy) const {
    if (own_ && !this->IsFrozen()) {
      *copy->MutableStored() = *own_;
    } else {
      copy->stored_ = stored_;
    }
    copy->Base::CopyBase(*this);
    copy->CopyRuntime(static_cast<const Class&>(*this));
  }

  const Message* stored_ = &Message::default_instance();
  std::unique_ptr<Message> own_;
};

/// The base of a component that has no message, such as one that the view makes for itself. Game data can't contain it,
/// and an entity leaves it out of its stored form. The class implements `Clone` itself.
template <class Class>
class UnstoredComponent : public Component {
 public:
  void Parse(const std::string&) final {
    throw std::logic_error("[UnstoredComponent] There is no stored form to read");
  }
  void PackInto(google::protobuf::Any*) const final {
    throw std::logic_error("[UnstoredComponent] There is no stored form to write");
  }

 protected:
  UnstoredComponent() : Component(component_type<Class>) {}
};

}  // namespace game
