// The data that a match passes to the view: timestamped snapshots of components, never the live components.
#pragma once

#include <array>
#include <cstddef>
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
  size_t Number = 0;             // the entity's, for look-ups that are faster than by its id; 0 if it has none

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

  size_t SnapshotCount() const { return AllSnapshots().size(); }
  /// All snapshots of a class, in the order in which they were added.
  std::span<const ComponentSnapshot> Snapshots(const ComponentType& type) const;
  /// Picks from snapshots of one class.
  static Neighbours GetBeforeAfter(std::span<const ComponentSnapshot> snapshots, Fixed time);

  /// Visits the last snapshot added for each class, in the order in which the classes first appeared.
  template <class Visitor>
  void LastSnapshots(const Visitor& visit) const {
    const std::span<const ComponentSnapshot> all = AllSnapshots();
    for (size_t i = 0; i < all.size(); ++i) {
      if (i + 1 == all.size() || !IsOf(all[i + 1], all[i].ComponentValue->Type())) visit(all[i]);
    }
  }

  bool ExistsAt(Fixed time) const { return StartTime <= time && !ExpiredAt(time); }
  bool ExpiredAt(Fixed time) const { return EndTime && *EndTime < time; }

 private:
  static bool IsOf(const ComponentSnapshot& snapshot, const ComponentType& type) {
    return &snapshot.ComponentValue->Type() == &type;
  }
  const ComponentSnapshot* GetBefore(const ComponentType& type, Fixed time) const;
  std::span<const ComponentSnapshot> AllSnapshots() const {
    return many_.empty() ? std::span(few_).first(fewCount_) : std::span(many_);
  }

  // All snapshots are in one of these two, and those of one class are next to each other. Most units get a new item in
  // every frame, and have only moved, so that should take no second allocation.
  std::array<ComponentSnapshot, 2> few_;
  size_t fewCount_ = 0;
  std::vector<ComponentSnapshot> many_;
};

/// One simulated frame for the view.
struct ObjectStateBuffer {
  Fixed StartTime;
  Fixed EndTime;
  std::vector<std::shared_ptr<const GameItem>> GameItems;
  std::optional<core::GameInputFrame> InputFrame;
};

}  // namespace game
