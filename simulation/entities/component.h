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

/// A part of an entity: its place, its health, a weapon, an effect. Each class derives from ComponentOf.
class Component {
 public:
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;
  virtual ~Component() = default;

  const ComponentType& Type() const { return type_; }

  /// The entity that holds the component; none before it is added and after it is destroyed.
  Entity* Owner() const { return owner_; }
  virtual void SetOwner(Entity* owner) { owner_ = owner; }

  /// A copy for another entity or for the view: without owner, services, and handlers.
  virtual std::unique_ptr<Component> Clone() const = 0;

  /// Lets go of all that the component follows. May come twice, and the component still answers afterwards.
  virtual void Dispose() {}

  /// Finds what a match couldn't survive, before there is one.
  virtual void Check(DataCheck*) const {}

  /// The stored form, in and out.
  virtual void Parse(const std::string& bytes) = 0;
  virtual void PackInto(google::protobuf::Any* packed) const = 0;

 protected:
  explicit Component(const ComponentType& type) : type_(type) {}

  /// Called when the entity freezes: what is otherwise worked out at the first read has to be worked out here, because
  /// from now on several threads read.
  virtual void Warm() {}

  /// Gives a clone what the classes under ComponentOf keep. Those that keep something hide this one.
  void CopyBase(const Component&) {}

  bool IsFrozen() const { return isFrozen_; }

 private:
  friend Entity;  // for owned components and freezing

  const ComponentType& type_;
  Entity* owner_ = nullptr;
  std::unique_ptr<Component> nextOwned_;  // the entity's chain of all the components that it ever had
  bool isFrozen_ = false;
};

/// The component as a T, or none if it isn't one.
template <class T>
T* ComponentAs(Component* component) {
  const ComponentType& type = component->Type();
  return type.Is(component_type<T>) ? ComponentCast<T>(component, type) : nullptr;
}
template <class T>
const T* ComponentAs(const Component* component) {
  return ComponentAs<T>(const_cast<Component*>(component));
}

/// The view follows components that have this marker: it takes a clone at every change.
class IViewComponent {};

/// A component that tells about its changes.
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

  /// The message with all that belongs into it now.
  Message StoredForm() const {
    Message stored = *stored_;
    Save(&stored);
    return stored;
  }

  void MergeFrom(const Message& other) {
    Message* stored = MutableStored();
    Save(stored);
    stored->MergeFrom(other);
    Load();
  }

  std::unique_ptr<Component> Clone() const override {
    auto clone = std::make_unique<Class>();
    ComponentOf& copy = *clone;
    if (own_ && !this->IsFrozen()) {
      *copy.MutableStored() = *own_;
    } else {
      copy.stored_ = stored_;
    }
    copy.Base::CopyBase(*this);
    copy.CopyRuntime(static_cast<const Class&>(*this));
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
  // What changes every frame is kept in plain members. `Load` takes it out of the message that was just read, `Save`
  // puts it back.
  virtual void Load() {}
  virtual void Save(Message*) const {}

  /// Gives a clone what the original keeps in plain members.
  virtual void CopyRuntime(const Class&) {}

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
