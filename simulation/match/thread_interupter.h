#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>

#include "simulation/match/recordable.h"

namespace game {

/// Lets another thread have a match to itself for a moment, while the match's own thread waits at a safe point of its
/// frame. One thread at a time may ask for that.
class ThreadInterupter final : public IThreadInteruptable {
 public:
  // For the thread that simulates the match, around every frame.

  void StartWork();
  void MarkSafe() override {
    if (interupt_) WaitForResume();
  }
  /// Returns how often the frame was interrupted. Has to be called also if the frame failed.
  int StopWork();

  // For the other thread, in pairs.

  /// Returns when the match stands still.
  void Interupt();
  void Resume();

 private:
  void WaitForResume();

  std::atomic<bool> interupt_ = false;  // is written under the lock, as everything else
  std::mutex mutex_;
  std::condition_variable changed_;
  bool working_ = false;
  bool isWaiting_ = false;
  int interupts_ = 0;
};

}  // namespace game
