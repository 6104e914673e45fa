/*
 * Stores an entity's snapshots so that those of one class form an unbroken run. Add appends to the
 * run of its class, in a small inline array until that is full and then in a vector that takes
 * over everything. Look-ups find the run through Snapshots and compare the times of all its
 * entries, so they don't need it to be sorted.
 */
#include "simulation/match/game_item.h"

#include <algorithm>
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
  const std::span<const ComponentSnapshot> sameClass = Snapshots(snapshot.ComponentValue->Type());
  // This is the position just after the run of the class. For a class not seen yet, the empty run
  // lies at the end of the list, and a new run starts there.
  const auto end = static_cast<size_t>(sameClass.data() + sameClass.size() - AllSnapshots().data());
  if (!sameClass.empty() && sameClass.back().Time == snapshot.Time) {
    (many_.empty() ? few_.data() : many_.data())[end - 1] = std::move(snapshot);
  } else if (many_.empty() && fewCount_ < few_.size()) {
    // Opens a gap by shifting the later runs up by one, from the back because source and target
    // overlap.
    std::move_backward(few_.begin() + end, few_.begin() + fewCount_, few_.begin() + fewCount_ + 1);
    few_[end] = std::move(snapshot);
    ++fewCount_;
  } else {
    if (many_.empty()) {
      many_.reserve(8);  // when an entity comes or goes, all its components follow
      // The array is full at this point, so only real snapshots move. From here on AllSnapshots
      // reads the vector.
      many_.assign(std::move_iterator(few_.begin()), std::move_iterator(few_.end()));
    }
    many_.insert(many_.begin() + static_cast<ptrdiff_t>(end), std::move(snapshot));
  }
}

std::span<const ComponentSnapshot> GameItem::Snapshots(const ComponentType& type) const {
  const ComponentSnapshot* first = AllSnapshots().data();
  const ComponentSnapshot* const end = first + AllSnapshots().size();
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

// With snapshots at times 1, 2 and 4, time 2 finds 2 before and 4 after, while time 0.5 finds
// nothing before and 1 after.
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
