#include "simulation/match/action_queue.h"

#include <algorithm>
#include <utility>

namespace game {

int32_t ActionQueue::Add(Fixed time, IRecordable* recordable, const GameAction& action) {
  if (recordable) ++recordable->actionCount_;
  GetMoment(time)->Entries.push_back({nextId_, recordable, action});
  return nextId_++;
}

ActionQueue::Moment* ActionQueue::GetMoment(Fixed time) {
  const auto next = moments_.lower_bound(time);
  if (next != moments_.end() && next->first == time) return &next->second;
  if (spare_.empty()) return &moments_.emplace_hint(next, time, Moment())->second;
  MomentTable::node_type node = std::move(spare_.back());
  spare_.pop_back();
  node.key() = time;
  return &moments_.insert(next, std::move(node))->second;
}

ActionQueue::Entry ActionQueue::TakeFirst() {
  Moment& moment = moments_.begin()->second;
  const Entry first = moment.Entries[moment.Taken++];
  if (first.Recordable) --first.Recordable->actionCount_;
  if (moment.Taken == moment.Entries.size()) {
    moment.Entries.clear();
    moment.Taken = 0;
    spare_.push_back(moments_.extract(moments_.begin()));
  }
  return first;
}

bool ActionQueue::Delete(int32_t id) {
  return DeleteIf([=](const Entry& entry) { return entry.Id == id; });
}

bool ActionQueue::Delete(const IRecordable* recordable) {
  if (recordable->actionCount_ == 0) return false;  // nearly always
  return DeleteIf([=](const Entry& entry) { return entry.Recordable == recordable; });
}

template <class Condition>
bool ActionQueue::DeleteIf(Condition condition) {
  const auto deletes = [&](const Entry& entry) {
    if (!condition(entry)) return false;
    if (entry.Recordable) --entry.Recordable->actionCount_;
    return true;
  };
  bool isAnyDeleted = false;
  for (auto each = moments_.begin(); each != moments_.end();) {
    auto& [entries, taken] = each->second;
    const auto rest = std::remove_if(entries.begin() + static_cast<std::ptrdiff_t>(taken), entries.end(), deletes);
    isAnyDeleted |= rest != entries.end();
    entries.erase(rest, entries.end());
    each = entries.size() == taken ? moments_.erase(each) : std::next(each);
  }
  return isAnyDeleted;
}

void ActionQueue::AddTo(FixedHash* hash) const {
  for (const auto& [time, moment] : moments_) {
    for (size_t i = moment.Taken; i < moment.Entries.size(); ++i) hash->Add(time);
  }
}

}  // namespace game
