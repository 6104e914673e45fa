#include "simulation/match/recorder.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace game {

int32_t Recorder::Record(Fixed time, const GameAction& action) {
  const ActionKey key{time, nextSequenceId_++};
  const ActionInfo info{actionContext_, action};
  if (actionContext_) ++actionContext_->actionCount_;
  if (doneActions_.empty()) {
    actions_.emplace(key, info);
  } else {
    ActionTable::node_type node = std::move(doneActions_.back());
    doneActions_.pop_back();
    node.key() = key;
    node.mapped() = info;
    actions_.insert(std::move(node));
  }
  return key.SequenceId;
}

bool Recorder::Delete(int32_t actionId) {
  const auto found =
      std::ranges::find_if(actions_, [&](const auto& each) { return each.first.SequenceId == actionId; });
  if (found == actions_.end()) return false;
  Take(found);
  return true;
}

bool Recorder::Delete(const IRecordable* recordable) {
  if (recordable->actionCount_ == 0) return false;
  for (auto action = actions_.begin(); action != actions_.end() && recordable->actionCount_ > 0;) {
    const auto next = std::next(action);
    if (action->second.Recordable == recordable) Take(action);
    action = next;
  }
  return true;
}

Recorder::ActionTable::node_type Recorder::Take(ActionTable::iterator position) {
  ActionTable::node_type action = actions_.extract(position);
  if (IRecordable* recordable = action.mapped().Recordable) --recordable->actionCount_;
  return action;
}

void Recorder::Register(IRecordable* recordable) {
  recordable->SetRecorder(this);
  recordables_.push_back(recordable);
  RecordableAdded.Raise(this, recordable);
  if (isExecuting_) UpdateRecordable(recordable);
}

void Recorder::Unregister(IRecordable* recordable) {
  const auto found = std::find(recordables_.rbegin(), recordables_.rend(), recordable);
  if (found == recordables_.rend()) return;
  recordables_.erase(std::next(found).base());
  Delete(recordable);
  RecordableRemoved.Raise(this, recordable);
}

void Recorder::Update(IThreadInteruptable* interuptHandle) {
  if (isExecuting_) {
    throw std::logic_error("[Recorder] Unable to run update while still performing a previous update.");
  }
  ++currentFrame_;
  frameStartTime_ = frameEndTime_;
  frameEndTime_ += frameDuration_;

  // The list can change during this loop. If a recordable that was already updated is removed, the rest shift down and
  // the next one is skipped for this frame. Don't fix this: recorded matches depend on it.
  for (size_t i = 0; i < recordables_.size(); ++i) {
    UpdateRecordable(recordables_[i]);
    if (interuptHandle) interuptHandle->MarkSafe();
  }

  isExecuting_ = true;
  while (!actions_.empty() && actions_.begin()->first.Time <= frameEndTime_) {
    ActionTable::node_type action = Take(actions_.begin());
    actionContext_ = action.mapped().Recordable;
    currentTime_ = action.key().Time;
    action.mapped().Action();
    actionContext_ = nullptr;
    doneActions_.push_back(std::move(action));
    if (interuptHandle) interuptHandle->MarkSafe();
  }
  currentTime_ = frameEndTime_;
  isExecuting_ = false;
}

// The context is cleared, not restored: if this is called from a running action, whatever that action records
// afterwards belongs to no recordable.
void Recorder::UpdateRecordable(IRecordable* recordable) {
  actionContext_ = recordable;
  recordable->Update();
  actionContext_ = nullptr;
}

void Recorder::ResetTime() {
  if (isExecuting_) throw std::logic_error("[Recorder] Unable to reset while still performing an update.");
  currentFrame_ = -1;
  currentTime_ = 0;
  frameStartTime_ = 0;
  frameEndTime_ = frameDuration_;
}

void Recorder::AddTo(FixedHash* hash) const {
  hash->Add(currentTime_);
  for (const auto& action : actions_) hash->Add(action.first.Time);
}

void Recorder::Dispose() {
  recordables_.clear();
  actions_.clear();
}

}  // namespace game
