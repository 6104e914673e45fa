#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>

#include "simulation/match/recordable.h"

namespace game {

/// Gives another thread exclusive access to a match for a moment, by pausing the simulation thread at a safe point in
/// its frame. Only one thread may interrupt at a time.
class ThreadInterupter final : public IThreadInteruptable {
 public:
  // Called by the simulation thread, around every frame.

  void StartWork();
  void MarkSafe() override {
    if (interupt_) WaitForResume();
  }
  /// Returns how often the frame was interrupted. Must be called even if the frame threw.
  int StopWork();

  // Called by the other thread, in pairs.

  /// Blocks until the simulation is paused or idle.
  void Interupt();
  void Resume();

 private:
  void WaitForResume();

  std::atomic<bool> interupt_ = false;  // written under the lock like the other members, but also read without it
  std::mutex mutex_;
  std::condition_variable changed_;
  bool working_ = false;
  bool isWaiting_ = false;
  int interupts_ = 0;
};

}  // namespace game
