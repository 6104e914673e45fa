// What the view gets to know of a match: copies of components, each from a known time, and never the components
// themselves.
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "schemas/input.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/fixed.h"

namespace game {

/// A component as it was at a time. Who shows it may keep the copy longer than the history that it came with.
struct ComponentSnapshot {
  enum class Type { First = 0, Change = 1, Final = 2 };  // it appeared, changed, disappeared

  Fixed Time;
  Type SnapshotType = Type::First;
  std::shared_ptr<const Component> ComponentValue;

  /// The component as a T, which it has to be.
  template <class T>
  const T* Get() const {
    if (const T* component = ComponentAs<T>(ComponentValue.get())) return component;
    throw std::logic_error("[ComponentSnapshot] " + std::string(ComponentValue->Type().name) +
                           " isn't what was asked for");
  }
};

/// The history of an entity: the snapshots of its components, in one list for each class. Look-ups are for exactly the
/// class T, and give none if there is no such snapshot.
class GameItem {
 public:
  const std::string UID;
  const Fixed StartTime;
  std::optional<Fixed> EndTime;  // none as long as the entity lives

  GameItem(std::string id, Fixed startTime, std::optional<Fixed> endTime = std::nullopt,
           const std::vector<ComponentSnapshot>& snapshots = {});

  /// Replaces the last snapshot of the same class if that has the same time.
  void Add(ComponentSnapshot snapshot);

  /// The latest at the time or before it.
  template <class T>
  const ComponentSnapshot* GetBefore(Fixed time) const {
    return GetBefore(component_type<T>, time);
  }
  /// The latest of all.
  template <class T>
  const ComponentSnapshot* GetLast() const {
    return GetBefore(component_type<T>, Fixed::MaxValue);
  }

  struct Neighbours {
    const ComponentSnapshot* before = nullptr;  // the latest at the time or before it
    const ComponentSnapshot* after = nullptr;   // the earliest behind it
  };
  template <class T>
  Neighbours GetBeforeAfter(Fixed time) const {
    return GetBeforeAfter(component_type<T>, time);
  }

  /// What was added last for each class, in the order in which the classes came.
  std::vector<ComponentSnapshot> LastSnapshots() const;
  /// The class of each snapshot that was added, also of those that were replaced.
  const std::vector<const ComponentType*>& ComponentTypes() const { return componentTypes_; }

  bool ExistsAt(Fixed time) const { return StartTime <= time && !ExpiredAt(time); }
  bool ExpiredAt(Fixed time) const { return EndTime && *EndTime < time; }

 private:
  using Snapshots = std::vector<ComponentSnapshot>;

  const Snapshots* Find(const ComponentType& type) const;
  const ComponentSnapshot* GetBefore(const ComponentType& type, Fixed time) const;
  Neighbours GetBeforeAfter(const ComponentType& type, Fixed time) const;

  std::vector<Snapshots> snapshots_;  // one list for each class, never empty
  std::vector<const ComponentType*> componentTypes_;
};

/// One simulated frame for the view.
struct ObjectStateBuffer {
  Fixed StartTime;
  Fixed EndTime;
  std::vector<std::shared_ptr<const GameItem>> GameItems;
  std::optional<core::GameInputFrame> InputFrame;
};

}  // namespace game
