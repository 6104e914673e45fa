/*
 * Starts coroutines on a component, moves time forward by explicit frames and reads from the
 * string Trace what ran and in which order. The Performer's routines wait, act, sleep or wrap
 * another routine, and the tests combine them. They show when waits end, how errors reach the
 * awaiting routine, and what stopping or destroying an object ends.
 */
#include "engine/core/routine.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "base/scope_exit.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

class Performer final : public SceneComponent {
 public:
  Routine Await(Wait wait) {
    co_await wait;
    Trace += fmt::format("{} ", Time().FrameCount());
  }

  /// Runs the action between two notes, and once more waits.
  Routine Act(std::function<void()> action) {
    co_await NextFrame();
    action();
    Trace += "acted ";
    co_await NextFrame();
    Trace += "later ";
  }
  Routine ActAndEnd(std::function<void()> action) {
    action();
    Trace += "acted ";
    co_return;
  }

  // The guard lives in the coroutine's frame, so cleanUp also runs when the routine is dropped in
  // the middle of its sleep.
  Routine Sleep(std::function<void()> cleanUp) const {
    const ScopeExit guard(cleanUp);
    co_await Seconds(100);
  }

  Routine Wrap(Routine inner) {
    try {
      co_await inner;
    } catch (const std::runtime_error& error) {
      Trace += error.what();
    }
    Trace += "caller ";
  }

  std::string Trace;
};

// A coroutine copies its parameters into its frame but not what they refer to, so references,
// pointers and views could dangle after the first wait.
static_assert(!ARE_ROUTINE_PARAMETERS<Performer&, const std::string&>);
static_assert(!ARE_ROUTINE_PARAMETERS<Performer&, Performer*>);
static_assert(!ARE_ROUTINE_PARAMETERS<std::string_view>);
static_assert(!ARE_ROUTINE_PARAMETERS<Performer&, std::span<const int>>);
static_assert(!ARE_ROUTINE_PARAMETERS<Performer&, std::initializer_list<int>>);
static_assert(!ARE_ROUTINE_PARAMETERS<const std::string&>, "nor a member of what is no Object, such as a lambda");

struct Routines : testing::Test {
  TestApp app;
  Ref<Performer> actor = SceneObject::Create("Actor")->AddComponent<Performer>();
};

TEST_F(Routines, WakeInTheFrameInWhichTheirWaitEnds) {
  // Each row takes 120 frames, which at half speed are 2 real seconds but 1 game second. The third
  // row starts at frame 240 and waits 60 frames for a real second; the fourth starts at 360 and
  // needs all 120.
  Time().SetTimeScale(0.5);
  const std::pair<Wait, std::string> rows[] = {
      {NextFrame(), "1 "},  {Seconds(0), "121 "},      {RealSeconds(1), "300 "},
      {Seconds(1), "480 "}, {NextFixedStep(), "483 "},
  };
  for (const auto& [wait, frame] : rows) {
    actor->Start(actor->Await(wait));
    app.Frames(120, 1.0 / 60);
    EXPECT_EQ(std::exchange(actor->Trace, {}), frame);
  }
}

TEST_F(Routines, RunThoseTheyAwaitInTheSameStepAndGetTheirErrors) {
  EXPECT_FALSE(actor->Start(actor->Wrap(actor->Wrap(actor->ActAndEnd([] {})))).IsRunning());
  EXPECT_EQ(std::exchange(actor->Trace, {}), "acted caller caller ");
  actor->Start(actor->Wrap(actor->Act([] { throw std::runtime_error("broken "); })));
  app.Frames(1);
  EXPECT_EQ(actor->Trace, "broken caller ");
}

TEST_F(Routines, StoppedInTheirOwnStepRunToTheirNextWaitOrEnd) {
  // The action stops its own routine while that runs. The routine still notes 'acted ', but
  // neither 'later ' nor the wrapper's 'caller ' follows.
  const auto stop = [this] { actor->StopAllRoutines(); };
  const RoutineHandle waiting = actor->Start(actor->Wrap(actor->Act(stop)));
  app.Frames(3);
  EXPECT_FALSE(waiting.IsRunning());
  actor->Start(actor->Wrap(actor->ActAndEnd(stop)));
  app.Frames(3);
  EXPECT_EQ(actor->Trace, "acted acted ");
}

TEST_F(Routines, StopWithTheirObjectButNotWhenDisabled) {
  actor->CallLater(1, [this] { actor->Trace += "disabled "; });
  actor->CallLater(1, [this] { actor->Trace += "cancelled "; }).Stop();
  actor->CallLater(2, [this] { actor->Trace += "inactive "; });
  // Disabling the component lets the first call run. Deactivating the object ends the third for
  // good, although it is active again before the 2 seconds are over.
  actor->SetEnabled(false);
  app.Frames(1, 1);
  actor->Owner().SetActive(false);
  EXPECT_FALSE(actor->Start(actor->ActAndEnd([] {})).IsRunning());
  actor->Owner().SetActive(true);
  app.Frames(1, 1);
  EXPECT_EQ(actor->Trace, "disabled ");
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre(testing::HasSubstr("'Actor' can't start a routine")));
}

TEST_F(Routines, EndWithTheObjectWhoseMemberTheyAre) {
  const Ref<Performer> guest = SceneObject::Create("Guest")->AddComponent<Performer>();
  const RoutineHandle direct = actor->Start(guest->Act([] { FAIL(); }));
  // The wrapper belongs to the actor, so it goes on after the guest's routine is gone, as if that
  // had ended normally.
  actor->Start(actor->Wrap(guest->Act([] { FAIL(); })));
  guest->DestroyImmediate();
  app.Frames(2);
  EXPECT_FALSE(direct.IsRunning());
  EXPECT_EQ(actor->Trace, "caller ");
}

TEST_F(Routines, CleanUpBeforeTheirObjectIsFreed) {
  Performer* guest = SceneObject::Create("Guest")->AddComponent<Performer>().Get();
  // This reads the guest through a raw pointer, so both sleeping routines have to be dropped while
  // the guest and its owner still exist.
  const auto cleanUp = [this, guest] { actor->Trace += guest->Owner().Name(); };
  const RoutineHandle direct = actor->Start(guest->Sleep(cleanUp));
  actor->Start(actor->Wrap(guest->Sleep(cleanUp)));
  guest->Destroy();
  app.Frames(1);
  EXPECT_FALSE(direct.IsRunning());
  EXPECT_EQ(actor->Trace, "GuestGuest");
}

TEST_F(Routines, CanBeSteppedByHand) {
  Routine routine = actor->Wrap(actor->Await(RealSeconds(3)));
  // Step runs to the next wait and returns whether there is one. It doesn't check that the 3
  // seconds have passed, and after the end it does nothing.
  ASSERT_TRUE(routine.Step());
  EXPECT_EQ(routine.CurrentWait().Duration, 3);
  EXPECT_EQ(actor->Trace, "");
  EXPECT_FALSE(routine.Step());
  EXPECT_FALSE(routine.Step());
  EXPECT_EQ(actor->Trace, "0 caller ");

  // The action steps the routine that is just running it. The error passes through the action and
  // out of the outer Step.
  routine = actor->ActAndEnd([&] { routine.Step(); });
  EXPECT_THROW(routine.Step(), std::logic_error);
}

}  // namespace
}  // namespace game
