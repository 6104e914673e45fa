#include "simulation/match/recorder.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace game {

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
    // With hundreds of units, none is still in the processor's cache from the last frame. So fetch them in advance.
    if (i + 4 < recordables_.size()) __builtin_prefetch(recordables_[i + 4]);
    UpdateRecordable(recordables_[i]);
    if (interuptHandle) interuptHandle->MarkSafe();
  }

  isExecuting_ = true;
  while (!actions_.IsEmpty() && actions_.NextTime() <= frameEndTime_) {
    currentTime_ = actions_.NextTime();
    ActionQueue::Entry next = actions_.TakeFirst();
    actionContext_ = next.Recordable;
    next.Action();
    actionContext_ = nullptr;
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
  actions_.AddTo(hash);
}

void Recorder::Dispose() {
  recordables_.clear();
  actions_.Clear();
}

}  // namespace game
