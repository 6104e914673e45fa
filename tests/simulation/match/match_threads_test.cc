/*
 * Checks that matches on separate threads can share blueprints and objectives without affecting
 * each other's outcome. Each thread owns its match, publishes a pointer to it in its Run and wraps
 * each frame in StartWork and StopWork. The main thread reads that match between Interupt and
 * Resume, and equal hashes at the end show that neither sharing nor reading changed anything.
 */
#include <gmock/gmock.h>

#include <thread>

#include "simulation/match/thread_interupter.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

/// Two matches run concurrently on shared blueprints, while a third thread repeatedly interrupts and reads one of them.
TEST(MatchThreads, DontDisturbEachOther) {
  Duel duel;
  const EntityLibrary blueprints(duel.Blueprints);
  Entity objectives(duel.Objectives);
  objectives.Freeze();
  struct Run {
    ThreadInterupter Interupter;
    std::atomic<GameModel*> Match = nullptr;
    uint64_t Hash = 0;
  };
  const auto play = [&](Run* run) {
    GameModel match(1, duel.Map, &objectives, duel.Players, blueprints, GameConfig(duel.Rules));
    core::GameInputFrame input;
    for (const int32_t player : {0, 1}) {
      Add(&input, InputOf<GameCommand>(player, {At<core::DeployCommand>("archer", {0, 0, player == 0 ? -26 : 26})}));
    }
    run->Match = &match;
    while (match.CurrentTime() < 10) {
      run->Interupter.StartWork();
      match.SimulateFrame(match.CurrentFrame() == 3 ? &input : nullptr, &run->Interupter);
      run->Interupter.StopWork();
    }
    run->Hash = match.StateHash();
    run->Interupter.StartWork();  // waits until nobody reads the match
    // The match is a local variable, so the pointer has to be withdrawn before this function
    // returns.
    run->Match = nullptr;
    run->Interupter.StopWork();
  };
  Run watched, alone;
  // Holds the match back, so that it cannot finish before the main thread has seen its pointer.
  watched.Interupter.Interupt();  // before its first frame
  std::thread first(play, &watched), second(play, &alone);
  while (!watched.Match) std::this_thread::yield();
  watched.Interupter.Resume();
  for (bool isRunning = true; isRunning;) {
    watched.Interupter.Interupt();
    GameModel* match = watched.Match;
    isRunning = match && match->CurrentTime() < 9;
    if (isRunning) match->StateHash();
    watched.Interupter.Resume();
  }
  first.join();
  second.join();
  EXPECT_EQ(watched.Hash, alone.Hash);
}

}  // namespace
}  // namespace game
