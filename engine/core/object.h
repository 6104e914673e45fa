#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace game {

/// The name of a C++ type as the source has it, without our namespace. For messages to developers.
std::string GetClassName(const std::type_info& type);

/// The base of everything that a `Ref` can point to and that can subscribe to a `Signal`: scene objects, components,
/// assets, services. Objects belong to their `App`'s thread.
///
/// An object that is destroyed is dead at once, but its memory is freed only at the end of the frame. So `this` and
/// other plain pointers survive any call. Whatever is kept for longer than a frame must be a `Ref`.
class Object {
 public:
  Object() = default;
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object() { Die(); }

  bool IsAlive() const { return isAlive_; }
  /// How many `Ref`s point to it.
  int RefCount() const { return life_ ? life_->Refs : 0; }
  /// What the log calls it.
  virtual std::string DebugName() const { return GetClassName(typeid(*this)); }

  /// Ends the life of an object that was made with `new`. It is freed at the end of the current `App`'s frame, or at
  /// once if there is no `App`.
  struct Retire {
    void operator()(Object* object) const;
  };

 private:
  friend class RefBase;

  /// Shared by the object and its `Ref`s. The last of them frees it.
  struct Life {
    Object* Target;  // null once it is dead
    int Refs;
  };

  void Die();

  Life* life_ = nullptr;  // made for the first `Ref`
  bool isAlive_ = true;
};

/// Owns an object. Letting go of it is safe even while one of its own functions is running.
template <class T>
using Owned = std::unique_ptr<T, Object::Retire>;

template <class T, class... Args>
Owned<T> MakeOwned(Args&&... args) {
  return Owned<T>(new T(std::forward<Args>(args)...));
}

/// The part of `Ref` that doesn't depend on its type.
class RefBase {
 public:
  RefBase() = default;
  /// `pointer` is the base class or interface of the object that the reference gives out.
  RefBase(Object* object, void* pointer) {
    if (!object || !object->isAlive_) return;
    if (!object->life_) object->life_ = new Object::Life{object, 0};
    life_ = object->life_;
    pointer_ = pointer;
    ++life_->Refs;
  }
  RefBase(const RefBase& other) : life_(other.life_), pointer_(other.pointer_) {
    if (life_) ++life_->Refs;
  }
  RefBase(RefBase&& other) noexcept : life_(std::exchange(other.life_, nullptr)), pointer_(other.pointer_) {}
  RefBase& operator=(RefBase other) noexcept {
    std::swap(life_, other.life_);
    pointer_ = other.pointer_;
    return *this;
  }
  ~RefBase() {
    if (life_ && --life_->Refs == 0 && !life_->Target) Free(life_);
  }

  /// Null if it is empty or the object is dead.
  Object* Target() const { return life_ ? life_->Target : nullptr; }
  explicit operator bool() const { return Target() != nullptr; }
  /// All empty and dead references are equal.
  bool operator==(const RefBase& other) const { return Target() == other.Target(); }

  /// Has the processor fetch the object, for a loop that will soon get to it.
  void Prefetch() const {
    __builtin_prefetch(life_);
    __builtin_prefetch(pointer_);
  }

  /// Makes a living reference point to another object of exactly the same class.
  void Retarget(Object* twin);

 protected:
  void* Pointer() const { return Target() ? pointer_ : nullptr; }
  [[noreturn]] static void ThrowEmpty(const std::type_info& pointerType);

 private:
  static void Free(Object::Life* life);

  Object::Life* life_ = nullptr;
  void* pointer_ = nullptr;
};

/// A weak reference to an `Object`, by its class or by one of its interfaces. It is empty once the object is
/// destroyed, and `->` and `*` then throw.
template <class T>
class Ref : public RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* pointer) : RefBase(ToObject(pointer), pointer) {}
  /// Saves the cast from an interface to its object, where both are known.
  Ref(Object* object, T* pointer) : RefBase(object, pointer) {}
  template <class Derived>
  requires std::convertible_to<Derived*, T*> Ref(const Ref<Derived>& other) : Ref(other.Target(), other.Get()) {}

  /// Null if it is empty.
  T* Get() const { return static_cast<T*>(Pointer()); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!Target()) ThrowEmpty(typeid(T*));
    return *Get();
  }

  /// The same object by another class or interface. Empty if it is no such thing.
  template <class Other>
  Ref<Other> As() const {
    Other* other = dynamic_cast<Other*>(Target());
    return Ref<Other>(other ? Target() : nullptr, other);
  }

 private:
  static Object* ToObject(T* pointer) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return pointer;
    } else {
      return dynamic_cast<Object*>(pointer);
    }
  }
};

}  // namespace game
