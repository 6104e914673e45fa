#pragma once

#include <map>
#include <vector>

#include "base/event.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_hash.h"

namespace game {

/// The clock of a match, and all that is going to happen in it: actions that run at their exact time, equal times in
/// the order in which they were recorded.
///
/// An action belongs to the recordable that was running when it was recorded, and goes with it.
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

  /// Actions are running.
  bool IsExecuting() const { return isExecuting_; }

  /// Returns the action's id. A time that has passed already is as good as now, and turns the clock back.
  int32_t Record(Fixed time, const GameAction& action);
  /// False if no such action is waiting.
  bool Delete(int32_t actionId);
  bool Delete(const IRecordable* recordable);

  /// Recordables are updated in the order in which they were registered. One that comes while actions run is updated at
  /// once, so that it doesn't miss the rest of the frame.
  void Register(IRecordable* recordable);
  void Unregister(IRecordable* recordable);

  /// Goes through the next frame: updates all recordables, then runs what is due up to the frame's end. After each step
  /// the handle is told that the match may be touched.
  ///
  /// What a recordable or an action throws ends the match: if actions were running, every later update fails.
  void Update(IThreadInteruptable* interuptHandle = nullptr);

  /// Puts the clock to the time before the first frame. What is recorded keeps its time.
  void ResetTime();

  /// Adds the time, and the times of all that waits.
  void AddTo(FixedHash* hash) const;

  virtual void Dispose();

 private:
  struct ActionKey {
    Fixed Time;
    int32_t SequenceId;
    auto operator<=>(const ActionKey&) const = default;
  };
  struct ActionInfo {
    IRecordable* Recordable;
    GameAction Action;
  };
  using ActionTable = std::map<ActionKey, ActionInfo>;

  void UpdateRecordable(IRecordable* recordable);
  ActionTable::node_type Take(ActionTable::iterator action);

  Fixed frameDuration_;
  Fixed frameStartTime_, frameEndTime_, currentTime_;
  int32_t currentFrame_ = -1;

  std::vector<IRecordable*> recordables_;
  ActionTable actions_;                              // those that didn't run yet
  std::vector<ActionTable::node_type> doneActions_;  // to be used again: units record several in every frame
  int32_t nextSequenceId_ = INT32_MIN;
  IRecordable* actionContext_ = nullptr;
  bool isExecuting_ = false;
};

}  // namespace game
