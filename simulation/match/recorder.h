#pragma once

#include <vector>

#include "base/event.h"
#include "simulation/match/action_queue.h"

namespace game {

/// The match clock and its queue of scheduled actions. Actions run in time order; those with equal times run in the
/// order in which they were recorded.
///
/// An action belongs to the recordable that was running when it was recorded, and is deleted when that recordable is
/// unregistered.
class Recorder : public IGameTimeProvider {
 public:
  explicit Recorder(Fixed frameDuration) : frameDuration_(frameDuration) { ResetTime(); }
  virtual ~Recorder() = default;

  Event<Recorder*, IRecordable*> RecordableAdded;
  Event<Recorder*, IRecordable*> RecordableRemoved;

  int32_t CurrentFrame() const override { return currentFrame_; }
  int32_t NextFrame() const { return currentFrame_ + 1; }
  Fixed FrameDuration() const override { return frameDuration_; }
  Fixed FrameStartTime() const override { return frameStartTime_; }
  Fixed FrameEndTime() const override { return frameEndTime_; }
  /// The time of the running action; otherwise the end of the last frame, or zero before there was one.
  Fixed CurrentTime() const override { return currentTime_; }
  Fixed CurrentRelativeTime() const override {
    return Fixed::InverseLerp(currentTime_, frameStartTime_, frameEndTime_);
  }

  /// Whether actions are currently running.
  bool IsExecuting() const { return isExecuting_; }

  /// Schedules an action and returns its id. An action with a past time runs as soon as possible, and CurrentTime goes
  /// back to that time while it runs.
  int32_t Record(Fixed time, const GameAction& action) { return actions_.Add(time, actionContext_, action); }
  /// These return false if there is no such pending action.
  bool Delete(int32_t actionId) { return actions_.Delete(actionId); }
  bool Delete(const IRecordable* recordable) { return actions_.Delete(recordable); }

  /// Recordables are updated in registration order. One that is registered while actions are running is updated
  /// immediately, so that it doesn't miss the rest of the frame.
  void Register(IRecordable* recordable);
  void Unregister(IRecordable* recordable);

  /// Simulates the next frame: updates all recordables, then runs the actions that are due by the end of the frame.
  /// Calls MarkSafe on the handle after each update and each action.
  ///
  /// An exception from a recordable or an action ends the match. If actions were running, every later Update throws.
  void Update(IThreadInteruptable* interuptHandle = nullptr);

  /// Resets the clock to before the first frame. Pending actions keep their times.
  void ResetTime();

  /// Hashes the current time and the times of all pending actions.
  void AddTo(FixedHash* hash) const;

  virtual void Dispose();

 private:
  void UpdateRecordable(IRecordable* recordable);

  Fixed frameDuration_;
  Fixed frameStartTime_, frameEndTime_, currentTime_;
  int32_t currentFrame_ = -1;

  std::vector<IRecordable*> recordables_;
  ActionQueue actions_;
  IRecordable* actionContext_ = nullptr;
  bool isExecuting_ = false;
};

}  // namespace game
