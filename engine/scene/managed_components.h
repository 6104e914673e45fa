// A manager is a component that is in charge of other components on its object and below it. Managers can be nested:
// the inner one is then in charge of its own object and of all below that.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace game {

/// Appends the components of class or interface `T` that the manager is in charge of, depth first from `object`. The
/// manager itself is left out. A nested manager is listed if it is a `T`, and hides all else on its object and below.
template <class T, class Manager>
void GetManagedComponents(const SceneObject& object, const Manager& manager, Inactive inactive,
                          std::vector<Ref<T>>* managed) {
  // Nothing in a template is ever active. As in other searches, what would be active in a copy counts.
  const bool isActive = object.IsTemplate() ? object.IsActiveSelf() : object.IsActive();
  if (inactive == Inactive::Skip && !isActive) return;

  for (const Ref<Manager>& other : object.GetComponents<Manager>()) {
    if (other.Target() == &manager) continue;
    if (const Ref<T> nested = other.template As<T>()) managed->push_back(nested);
    return;
  }
  for (const Ref<T>& component : object.GetComponents<T>()) {
    if (component.Target() != &manager) managed->push_back(component);
  }
  for (const SceneObject* child : object.Children()) GetManagedComponents(*child, manager, inactive, managed);
}

/// A snapshot of all that the manager is in charge of. Every component of class `Manager` counts as a nested manager.
/// That is the declared class of the argument, unless a base of it is named: `<IDisplay, CompoundDisplay>(*this)`.
template <class T, class Manager>
std::vector<Ref<T>> GetManagedComponentsInChildren(const Manager& manager, Inactive inactive = Inactive::Skip) {
  std::vector<Ref<T>> managed;
  GetManagedComponents(manager.Owner(), manager, inactive, &managed);
  return managed;
}

}  // namespace game
