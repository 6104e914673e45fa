#pragma once

#include <map>
#include <vector>

#include "simulation/match/recordable.h"
#include "simulation/math/fixed_hash.h"

namespace game {

/// The actions that are still to run, in the order of their times. Those with equal times are in the order in which
/// they were added.
class ActionQueue {
 public:
  struct Entry {
    int32_t Id;
    IRecordable* Recordable;  // the one that the action belongs to, or null
    GameAction Action;
  };

  bool IsEmpty() const { return moments_.empty(); }
  /// The time of the first action. There must be one.
  Fixed NextTime() const { return moments_.begin()->first; }

  /// Returns the action's id.
  int32_t Add(Fixed time, IRecordable* recordable, const GameAction& action);
  Entry TakeFirst();

  /// These return false if there is no such action.
  bool Delete(int32_t id);
  bool Delete(const IRecordable* recordable);
  void Clear() { moments_.clear(); }

  /// Hashes the times of all actions.
  void AddTo(FixedHash* hash) const;

 private:
  /// The actions of one time. Most actions are due when a frame begins or ends, so there are few moments, and adding an
  /// action mostly just appends it.
  struct Moment {
    std::vector<Entry> Entries;
    size_t Taken = 0;  // how many of them have been taken
  };
  using MomentTable = std::map<Fixed, Moment>;

  Moment* GetMoment(Fixed time);
  template <class Condition>
  bool DeleteIf(Condition condition);

  MomentTable moments_;                        // none is without actions
  std::vector<MomentTable::node_type> spare_;  // former moments, for reuse with their memory
  int32_t nextId_ = INT32_MIN;
};

}  // namespace game
