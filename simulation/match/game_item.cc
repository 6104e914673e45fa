#include "simulation/match/game_item.h"

#include <algorithm>
#include <utility>

namespace game {

GameItem::GameItem(std::string id, Fixed startTime, std::optional<Fixed> endTime,
                   const std::vector<ComponentSnapshot>& snapshots)
    : UID(std::move(id)), StartTime(startTime), EndTime(endTime) {
  for (const ComponentSnapshot& snapshot : snapshots) Add(snapshot);
}

void GameItem::Add(ComponentSnapshot snapshot) {
  if (!snapshot.ComponentValue) throw std::invalid_argument("[GameItem] A snapshot needs a component");
  const ComponentType& type = snapshot.ComponentValue->Type();
  componentTypes_.push_back(&type);

  auto* sameClass = const_cast<Snapshots*>(Find(type));
  if (!sameClass) sameClass = &snapshots_.emplace_back();
  if (!sameClass->empty() && sameClass->back().Time == snapshot.Time) sameClass->pop_back();
  sameClass->push_back(std::move(snapshot));
}

std::vector<ComponentSnapshot> GameItem::LastSnapshots() const {
  std::vector<ComponentSnapshot> last;
  for (const Snapshots& sameClass : snapshots_) last.push_back(sameClass.back());
  return last;
}

const GameItem::Snapshots* GameItem::Find(const ComponentType& type) const {
  const auto found = std::find_if(snapshots_.begin(), snapshots_.end(), [&](const Snapshots& sameClass) {
    return &sameClass.front().ComponentValue->Type() == &type;
  });
  return found == snapshots_.end() ? nullptr : &*found;
}

const ComponentSnapshot* GameItem::GetBefore(const ComponentType& type, Fixed time) const {
  const ComponentSnapshot* before = nullptr;
  if (const Snapshots* sameClass = Find(type)) {
    for (const ComponentSnapshot& each : *sameClass) {
      if (each.Time <= time && (!before || each.Time > before->Time)) before = &each;
    }
  }
  return before;
}

GameItem::Neighbours GameItem::GetBeforeAfter(const ComponentType& type, Fixed time) const {
  Neighbours found;
  if (const Snapshots* sameClass = Find(type)) {
    for (const ComponentSnapshot& each : *sameClass) {
      if (each.Time <= time) {
        if (!found.before || each.Time >= found.before->Time) found.before = &each;
      } else {
        if (!found.after || each.Time <= found.after->Time) found.after = &each;
      }
    }
  }
  return found;
}

}  // namespace game
