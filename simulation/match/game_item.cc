#include "simulation/match/game_item.h"

#include <iterator>
#include <utility>

namespace game {

GameItem::GameItem(std::string id, Fixed startTime, std::optional<Fixed> endTime,
                   const std::vector<ComponentSnapshot>& snapshots)
    : UID(std::move(id)), StartTime(startTime), EndTime(endTime) {
  for (const ComponentSnapshot& snapshot : snapshots) Add(snapshot);
}

void GameItem::Add(ComponentSnapshot snapshot) {
  if (!snapshot.ComponentValue) throw std::invalid_argument("[GameItem] A snapshot needs a component");
  // When an entity comes or goes, all its components follow. Otherwise it has mostly just moved.
  if (snapshots_.empty() && snapshot.SnapshotType != ComponentSnapshot::Type::Change) snapshots_.reserve(8);
  const std::span<const ComponentSnapshot> sameClass = Snapshots(snapshot.ComponentValue->Type());
  const auto end = snapshots_.begin() + (sameClass.data() + sameClass.size() - snapshots_.data());
  if (!sameClass.empty() && sameClass.back().Time == snapshot.Time) {
    *std::prev(end) = std::move(snapshot);
  } else {
    snapshots_.insert(end, std::move(snapshot));
  }
}

std::span<const ComponentSnapshot> GameItem::Snapshots(const ComponentType& type) const {
  const ComponentSnapshot* first = snapshots_.data();
  const ComponentSnapshot* const end = first + snapshots_.size();
  while (first != end && !IsOf(*first, type)) ++first;
  const ComponentSnapshot* last = first;
  while (last != end && IsOf(*last, type)) ++last;
  return {first, last};
}

const ComponentSnapshot* GameItem::GetBefore(const ComponentType& type, Fixed time) const {
  const ComponentSnapshot* before = nullptr;
  for (const ComponentSnapshot& each : Snapshots(type)) {
    if (each.Time <= time && (!before || each.Time > before->Time)) before = &each;
  }
  return before;
}

GameItem::Neighbours GameItem::GetBeforeAfter(std::span<const ComponentSnapshot> snapshots, Fixed time) {
  Neighbours found;
  for (const ComponentSnapshot& each : snapshots) {
    if (each.Time <= time) {
      if (!found.before || each.Time >= found.before->Time) found.before = &each;
    } else {
      if (!found.after || each.Time <= found.after->Time) found.after = &each;
    }
  }
  return found;
}

}  // namespace game
