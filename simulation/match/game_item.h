// The data that a match passes to the view: timestamped snapshots of components, never the live components.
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

/// A copy of a component at one point in time. The view may keep the copy longer than the GameItem that it came from.
struct ComponentSnapshot {
  enum class Type { First = 0, Change = 1, Final = 2 };  // the component was added, changed or removed

  Fixed Time;
  Type SnapshotType = Type::First;
  std::shared_ptr<const Component> ComponentValue;

  /// The component as a T. Throws if it isn't one.
  template <class T>
  const T* Get() const {
    if (const T* component = ComponentAs<T>(ComponentValue.get())) return component;
    throw std::logic_error("[ComponentSnapshot] " + std::string(ComponentValue->Type().name) +
                           " isn't what was asked for");
  }
};

/// The history of an entity: snapshots of its components, in one list for each class. Look-ups match the exact class T,
/// and return null if there is no such snapshot.
class GameItem {
 public:
  const std::string UID;
  const Fixed StartTime;
  std::optional<Fixed> EndTime;  // unset while the entity is alive

  GameItem(std::string id, Fixed startTime, std::optional<Fixed> endTime = std::nullopt,
           const std::vector<ComponentSnapshot>& snapshots = {});

  /// Replaces the last snapshot of the same class if that has the same time.
  void Add(ComponentSnapshot snapshot);

  /// The latest snapshot at or before the time.
  template <class T>
  const ComponentSnapshot* GetBefore(Fixed time) const {
    return GetBefore(component_type<T>, time);
  }
  /// The latest snapshot.
  template <class T>
  const ComponentSnapshot* GetLast() const {
    return GetBefore(component_type<T>, Fixed::MaxValue);
  }

  struct Neighbours {
    const ComponentSnapshot* before = nullptr;  // the latest at or before the time
    const ComponentSnapshot* after = nullptr;   // the earliest after the time
  };
  template <class T>
  Neighbours GetBeforeAfter(Fixed time) const {
    return GetBeforeAfter(component_type<T>, time);
  }

  /// The last snapshot added for each class, in the order in which the classes first appeared.
  std::vector<ComponentSnapshot> LastSnapshots() const;
  /// The class of every snapshot that was added, including snapshots that were replaced.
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
