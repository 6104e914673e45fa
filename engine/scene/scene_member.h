#pragma once

#include <vector>

#include "engine/assets/described_object.h"
#include "engine/scene/caster.h"

namespace game {

class SceneObject;
class Transform;

/// Whether a search also looks at inactive objects and all that is below them.
enum class Inactive { Skip, Include };

/// What scene objects and their components have in common: both search from their object, and can be destroyed.
///
/// Searches take a class or an interface, and find disabled components too. They look at the object itself first, at
/// components in their order, and at children depth first. Lists are snapshots: if a loop over one runs code that may
/// destroy something, test each `Ref`.
class SceneMember : public DescribedObject {
 public:
  /// The object of a component. For an object, itself.
  SceneObject& Owner() const { return *owner_; }
  Transform& GetTransform() const;

  template <class T>
  Ref<T> GetComponent() const {
    return FindFirst<T>(Range::Own);
  }
  template <class T>
  std::vector<Ref<T>> GetComponents() const {
    return FindAll<T>(Range::Own);
  }
  template <class T>
  Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
    return FindFirst<T>(inactive == Inactive::Skip ? Range::ActiveBelow : Range::Below);
  }
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
    return FindAll<T>(inactive == Inactive::Skip ? Range::ActiveBelow : Range::Below);
  }
  /// The nearest one on this object or above it, active or not.
  template <class T>
  Ref<T> GetComponentInParents() const {
    return FindFirst<T>(Range::Above);
  }
  /// Nearest first.
  template <class T>
  std::vector<Ref<T>> GetComponentsInParents() const {
    return FindAll<T>(Range::Above);
  }

  /// Destroys it at the end of this frame, or of the first frame after a delay in game time. Until then it lives on as
  /// before, and searches find it.
  void Destroy(double delay = 0);
  /// Destroys it now. Does nothing if it is destroyed already, or being destroyed.
  virtual void DestroyImmediate() = 0;

 private:
  friend class SceneObject;

  enum class Range { Own, ActiveBelow, Below, Above };
  /// Takes a component, and its address as the wanted type. Returns whether the search goes on.
  using Collector = bool (*)(void* results, Object* component, void* cast);
  struct Query;

  void Search(Range range, Caster& caster, void* results, Collector collect) const;

  template <class T>
  Ref<T> FindFirst(Range range) const {
    Ref<T> first;
    Search(range, Caster::To<T>(), &first, [](void* result, Object* component, void* cast) {
      *static_cast<Ref<T>*>(result) = Ref<T>(component, static_cast<T*>(cast));
      return false;
    });
    return first;
  }
  template <class T>
  std::vector<Ref<T>> FindAll(Range range) const {
    std::vector<Ref<T>> all;
    Search(range, Caster::To<T>(), &all, [](void* results, Object* component, void* cast) {
      static_cast<std::vector<Ref<T>>*>(results)->emplace_back(component, static_cast<T*>(cast));
      return true;
    });
    return all;
  }

  SceneObject* owner_ = nullptr;
};

}  // namespace game
