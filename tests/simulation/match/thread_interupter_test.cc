#include "simulation/match/thread_interupter.h"

#include <gmock/gmock.h>

#include <thread>

namespace game {
namespace {

/// One thread takes 1000 steps a frame, while another repeatedly interrupts it and reads its state.
TEST(ThreadInterupterThreads, NeverWorkAtTheSameTime) {
  ThreadInterupter interupter;
  int64_t steps = 0;  // not locked, so that the thread sanitizer reports any overlap
  std::atomic<bool> isDone = false;
  std::thread match([&] {
    do {
      interupter.StartWork();
      for (int i = 0; i < 1000; ++i) {
        ++steps;
        interupter.MarkSafe();
      }
      interupter.StopWork();
      std::this_thread::yield();
    } while (!isDone);
  });
  for (int i = 0; i < 20000; ++i) {
    interupter.Interupt();
    const int64_t before = steps;
    if (i % 16 == 0) std::this_thread::yield();
    EXPECT_EQ(steps, before);
    interupter.Resume();
  }
  isDone = true;
  match.join();
  EXPECT_GT(steps, 0);
}

TEST(ThreadInterupterThreads, CountTheInterruptionsOfAFrame) {
  ThreadInterupter interupter;
  interupter.Interupt();  // before the frame
  std::atomic<bool> isRunning = false;
  std::atomic<bool> hasBegun = false;
  int interupts = 0;
  std::thread match([&] {
    isRunning = true;
    interupter.StartWork();
    hasBegun = true;
    while (hasBegun) interupter.MarkSafe();
    interupts = interupter.StopWork();
  });
  // Give the thread time to reach StartWork, where it must block.
  while (!isRunning) std::this_thread::yield();
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  EXPECT_FALSE(hasBegun);
  interupter.Resume();
  while (!hasBegun) std::this_thread::yield();
  for (int i = 0; i < 3; ++i) {
    interupter.Interupt();
    interupter.Resume();
  }
  hasBegun = false;
  match.join();
  EXPECT_EQ(interupts, 4);
}

TEST(ThreadInterupter, TakesOneInterruptionAtATime) {
  ThreadInterupter interupter;
  EXPECT_THROW(interupter.Resume(), std::logic_error);
  interupter.Interupt();
  EXPECT_THROW(interupter.Interupt(), std::logic_error);
  interupter.Resume();
}

}  // namespace
}  // namespace game
