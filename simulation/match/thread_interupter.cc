#include "simulation/match/thread_interupter.h"

#include <stdexcept>

namespace game {

void ThreadInterupter::StartWork() {
  {
    const std::lock_guard lock(mutex_);
    working_ = true;
    interupts_ = 0;
  }
  MarkSafe();
}

int ThreadInterupter::StopWork() {
  {
    const std::lock_guard lock(mutex_);
    working_ = false;
    changed_.notify_all();
  }
  MarkSafe();
  return interupts_;
}

void ThreadInterupter::WaitForResume() {
  std::unique_lock lock(mutex_);
  if (!interupt_) return;
  isWaiting_ = true;
  changed_.notify_all();
  changed_.wait(lock, [this] { return !isWaiting_; });
}

void ThreadInterupter::Interupt() {
  std::unique_lock lock(mutex_);
  if (interupt_) throw std::logic_error("[ThreadInterupter] Unable to interupt: Was allready interupted");
  interupt_ = true;
  changed_.wait(lock, [this] { return isWaiting_ || !working_; });
}

void ThreadInterupter::Resume() {
  const std::lock_guard lock(mutex_);
  if (!interupt_) throw std::logic_error("[ThreadInterupter] Unable to resume: Was not interupted");
  interupt_ = false;
  if (!isWaiting_) return;
  // Clear the flag here, so that the simulation reaches its next safe point even if it is interrupted again at once.
  isWaiting_ = false;
  ++interupts_;
  changed_.notify_all();
}

}  // namespace game
