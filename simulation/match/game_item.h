// The data that a match passes to the view: timestamped snapshots of components, never the live components.
#pragma once

#include <memory>
#include <optional>
#include <span>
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

/// The history of an entity: snapshots of its components. Look-ups match the exact class T,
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
    return GetBeforeAfter(Snapshots(component_type<T>), time);
  }

  /// All snapshots of a class, in the order in which they were added.
  std::span<const ComponentSnapshot> Snapshots(const ComponentType& type) const;
  /// Picks from snapshots of one class.
  static Neighbours GetBeforeAfter(std::span<const ComponentSnapshot> snapshots, Fixed time);

  /// Visits the last snapshot added for each class, in the order in which the classes first appeared.
  template <class Visitor>
  void LastSnapshots(const Visitor& visit) const {
    for (size_t i = 0; i < snapshots_.size(); ++i) {
      if (i + 1 == snapshots_.size() || !IsOf(snapshots_[i + 1], snapshots_[i].ComponentValue->Type())) {
        visit(snapshots_[i]);
      }
    }
  }

  bool ExistsAt(Fixed time) const { return StartTime <= time && !ExpiredAt(time); }
  bool ExpiredAt(Fixed time) const { return EndTime && *EndTime < time; }

 private:
  static bool IsOf(const ComponentSnapshot& snapshot, const ComponentType& type) {
    return &snapshot.ComponentValue->Type() == &type;
  }
  const ComponentSnapshot* GetBefore(const ComponentType& type, Fixed time) const;

  // Those of one class are next to each other. One list for all, because most units get a new item in every frame.
  std::vector<ComponentSnapshot> snapshots_;
};

/// One simulated frame for the view.
struct ObjectStateBuffer {
  Fixed StartTime;
  Fixed EndTime;
  std::vector<std::shared_ptr<const GameItem>> GameItems;
  std::optional<core::GameInputFrame> InputFrame;
};

}  // namespace game
