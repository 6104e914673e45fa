/*
 * Checks in which order a timeline runs component updates and recorded actions, and at which time
 * each of them sees the clock. A frame first updates the registered components, then runs the
 * actions due up to its end. The fixture's actors and actions write their name and the current
 * time into a shared trace, which its Update clears before each frame and returns. Tests that call
 * the timeline directly add to the trace instead.
 */
#include "simulation/match/timeline.h"

#include <gmock/gmock.h>

#include <deque>

#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

/// Calls the test's callback at each update.
class Actor final : public TestComponent<Actor>, public IRecordable {
 public:
  void Update() override { OnUpdate(); }

  std::function<void()> OnUpdate;
};

/// A scene whose first frame runs from time 1 to 2. Events are logged with their times.
class TimelineTest : public testing::Test, public IThreadInteruptable {
 protected:
  TimelineTest() { RegisterTestComponent<Actor>(); }

  Actor* Join(std::function<void()> onUpdate) {
    // A deque keeps its elements in place as it grows, so the pointers held by the scene stay
    // valid even when an actor joins during an update.
    Entity* entity = &entities_.emplace_back(std::to_string(entities_.size()));
    Actor* actor = entity->AddComponent<Actor>([&](Actor* added) { added->OnUpdate = std::move(onUpdate); });
    scene.Register(entity);
    return actor;
  }
  void Leave(Actor* actor) { scene.Unregister(actor->Owner()); }

  void Note(const char* what) { trace.push_back(what + (" " + timeline.CurrentTime().ToString("0.###"))); }
  int32_t Record(double time, const char* what) {
    return timeline.Record(Fixed(time), [this, what] { Note(what); });
  }
  std::vector<std::string> Update() {
    trace.clear();
    timeline.Update();
    return trace;
  }

  void MarkSafe() override { Note("safe"); }

  EntitySet scene{false};
  Timeline timeline{&scene, 1};
  std::vector<std::string> trace;

 private:
  std::deque<Entity> entities_;
};

TEST_F(TimelineTest, RunsActionsByTimeAndEqualTimesAsRecorded) {
  Record(1.5, "b");
  // One raw step past the frame's end at 2, so it waits for the next frame, though it prints as 2.
  // The action at exactly 2 still belongs to this frame.
  timeline.Record(Fixed::FromRaw(2 * Fixed::ONE + 1), [this] { Note("a moment late"); });
  Record(2, "at the end");
  Record(1.25, "a");
  Record(1.5, "c");
  Record(0, "overdue");
  Record(1.5, "d");
  EXPECT_THAT(Update(), ElementsAre("overdue 0", "a 1.25", "b 1.5", "c 1.5", "d 1.5", "at the end 2"));
  EXPECT_THAT(Update(), ElementsAre("a moment late 2"));
}

TEST_F(TimelineTest, SortsInWhatRunningActionsRecord) {
  // What a running action records is sorted in among the waiting ones, behind those of equal time.
  // A time already passed runs next and turns the clock back, here from 1.5 to 1.25.
  timeline.Record(Fixed(1.5), [this] {
    Note("first");
    Record(1.75, "behind all of that time");
    Record(1.5, "behind the second");
    Record(1.25, "back in time");
    Record(2.5, "next frame");
  });
  Record(1.5, "second");
  Record(1.75, "last");
  EXPECT_THAT(Update(), ElementsAre("first 1.5", "back in time 1.25", "second 1.5", "behind the second 1.5",
                                    "last 1.75", "behind all of that time 1.75"));
  // The clock ends at the frame's end, not at the last action's 1.75.
  EXPECT_EQ(timeline.CurrentTime(), 2);
  EXPECT_THAT(Update(), ElementsAre("next frame 2.5"));
}

TEST_F(TimelineTest, DeletesOnlyWhatIsWaiting) {
  int32_t running = 0, waiting = 0;
  const int32_t done = Record(1.25, "done");
  // The ids are captured by reference, because they are assigned only after this action is
  // recorded. Delete returns false for an action that has run, is running or was deleted before.
  running = timeline.Record(Fixed(1.5), [&] {
    Note(timeline.Delete(done) || timeline.Delete(running) ? "wrong" : "out of reach");
    Note(timeline.Delete(waiting) && !timeline.Delete(waiting) ? "deleted once" : "wrong");
  });
  waiting = Record(1.75, "deleted");
  Record(1.75, "kept");
  EXPECT_THAT(Update(), ElementsAre("done 1.25", "out of reach 1.5", "deleted once 1.5", "kept 1.75"));
}

TEST_F(TimelineTest, UpdatesThoseWhoJoinInTheSameFrame) {
  Join([this] {
    Note("first");
    if (timeline.CurrentFrame() == 0) Join([this] { Note("joined in the updates"); });
  });
  Join([this] { Note("second"); });
  timeline.Record(Fixed(1.5), [this] {
    // Who joins in an action is updated at once, inside Join, before the action goes on. Who joins
    // during the updates gets its turn behind those already there.
    Join([this] {
      Note("joined in an action");
      Record(1.75, "its action");
    });
    Note("rest of the action");
  });
  EXPECT_THAT(Update(), ElementsAre("first 0", "second 0", "joined in the updates 0", "joined in an action 1.5",
                                    "rest of the action 1.5", "its action 1.75"));
  // The action recorded for 1.75 is overdue in this frame, so it runs with the clock set back to
  // 1.75.
  EXPECT_THAT(Update(), ElementsAre("first 2", "second 2", "joined in the updates 2", "joined in an action 2",
                                    "its action 1.75"));
}

TEST_F(TimelineTest, LetsNewcomersChangeTheComponentsOfTheirEntity) {
  Entity unit("unit");
  const auto add = [&](std::function<void()> onUpdate) {
    return unit.AddComponent<Actor>([&](Actor* added) { added->OnUpdate = std::move(onUpdate); });
  };
  Actor* third = nullptr;
  add([&] {
    Note("first");
    // Destroys the third component before its first update. The new one is updated inside this
    // call and registered ahead of the second, so it keeps that place in the next frame.
    if (unit.DestroyComponent(third)) add([this] { Note("added"); });
  });
  add([&] {
    Note("second");
    if (timeline.CurrentFrame() == 1) unit.Dispose();
  });
  third = add([this] { Note("destroyed"); });
  // Registering the unit within an action updates its components at once, at the action's time of
  // 1.
  timeline.Record(1, [&] { scene.Register(&unit); });
  EXPECT_THAT(Update(), ElementsAre("first 1", "added 1", "second 1"));
  EXPECT_THAT(Update(), ElementsAre("first 2", "added 2", "second 2"));
  EXPECT_THAT(Update(), IsEmpty());
}

TEST_F(TimelineTest, SkipsTheNextWhenOneLeavesThatHadItsTurn) {
  Actor* first = Join([this] { Note("first"); });
  Actor* last = nullptr;
  Join([&] {
    Note("second");
    // With the first gone, the third moves up into a place that was already passed and misses this
    // frame. In frame 2 the last leaves before its turn, which skips nobody else.
    if (timeline.CurrentFrame() == 0) Leave(first);
    if (timeline.CurrentFrame() == 2) Leave(last);
  });
  Join([this] { Note("third"); });
  last = Join([this] { Note("last"); });
  EXPECT_THAT(Update(), ElementsAre("first 0", "second 0", "last 0"));
  EXPECT_THAT(Update(), ElementsAre("second 2", "third 2", "last 2"));
  EXPECT_THAT(Update(), ElementsAre("second 3", "third 3"));
}

TEST_F(TimelineTest, DropsTheActionsOfThoseWhoLeave) {
  Actor* leaver = nullptr;
  leaver = Join([&] {
    if (timeline.CurrentFrame() > 0) return;
    Record(3.5, "recorded two frames ago");
    // Actions belong to the component whose update or action recorded them, so the one for 3.25 is
    // dropped with the leaver. Joining another actor ends this ownership, so the one for 3.75
    // survives.
    timeline.Record(Fixed(1.25), [this] {
      Record(3.25, "recorded by its action");
      Join([] {});
      Record(3.75, "recorded behind a registration, so by nobody");
    });
    timeline.Record(Fixed(3.125), [&] {
      // Leaving drops the leaver's waiting actions for 3.25 and 3.5, but the running one still
      // finishes.
      Leave(leaver);
      Note("running while it leaves");
    });
  });
  Join([this] {
    if (timeline.CurrentFrame() == 0) Record(3.5, "of somebody else");
  });
  EXPECT_THAT(Update(), IsEmpty());
  EXPECT_THAT(Update(), IsEmpty());
  EXPECT_THAT(Update(), ElementsAre("running while it leaves 3.125", "of somebody else 3.5",
                                    "recorded behind a registration, so by nobody 3.75"));
}

TEST_F(TimelineTest, FollowsTheComponentsOfItsScene) {
  Actor* actor = Join([this] { Note("of the start"); });
  // A timeline made later picks up the components already in the scene. The trace still shows 0
  // because Note reads the clock of the fixture's timeline, not of this one.
  Timeline late(&scene, 1);
  Entity* entity = actor->Owner();
  Actor* added = entity->AddComponent<Actor>([this](Actor* each) { each->OnUpdate = [this] { Note("added"); }; });
  late.Update();
  EXPECT_THAT(trace, ElementsAre("of the start 0", "added 0"));
  EXPECT_EQ(added->Recorder(), &late);

  entity->DestroyComponent(actor);
  EXPECT_THAT(Update(), ElementsAre("added 0"));
  timeline.Dispose();
  // This actor has no callback, so updating it would throw. A disposed timeline neither takes it
  // in nor updates the one added before.
  entity->AddComponent<Actor>();
  EXPECT_THAT(Update(), IsEmpty());
}

TEST_F(TimelineTest, UpdatesWhoIsRegisteredTwiceTwice) {
  Actor* actor = Join([this] { Note("twice"); });
  Join([this] { Note("between"); });
  timeline.Register(actor);
  EXPECT_THAT(Update(), ElementsAre("twice 0", "between 0", "twice 0"));
  // Removes one registration, the later one: the actor keeps its turn ahead of the other.
  timeline.Unregister(actor);
  EXPECT_THAT(Update(), ElementsAre("twice 2", "between 2"));
}

TEST_F(TimelineTest, IsSafeToTouchBehindEachStep) {
  Join([this] {
    Note("update");
    Record(1.5, "action");
  });
  // Passing the test as interruptable gets MarkSafe called after each update and each action,
  // while the clock still shows that step's time.
  timeline.Update(this);
  EXPECT_THAT(trace, ElementsAre("update 0", "safe 0", "action 1.5", "safe 1.5"));
}

TEST_F(TimelineTest, KeepsTheTimeOfFrames) {
  const auto clock = [this] {
    return std::tuple(timeline.CurrentFrame(), timeline.FrameStartTime(), timeline.FrameEndTime(),
                      timeline.CurrentTime(), timeline.CurrentRelativeTime());
  };
  // Frame number, frame start, frame end, current time and time since the frame's start. Before
  // the first update the frame is -1 and runs from 0 to 1.
  const std::tuple<int32_t, Fixed, Fixed, Fixed, Fixed> start{-1, 0, 1, 0, 0};
  const std::tuple<int32_t, Fixed, Fixed, Fixed, Fixed> first{0, 1, 2, 2, 1};
  EXPECT_EQ(clock(), start);
  timeline.Update();
  EXPECT_EQ(clock(), first);
  timeline.Update();
  Record(1.75, "kept");
  // Turns the clock back but keeps waiting actions, so the one for 1.75 runs in the new first
  // frame.
  timeline.ResetTime();
  EXPECT_EQ(clock(), start);
  timeline.Record(Fixed(1.25), [this] { Note(timeline.CurrentRelativeTime() == Fixed(0.25) ? "a quarter" : "wrong"); });
  EXPECT_THAT(Update(), ElementsAre("a quarter 1.25", "kept 1.75"));
  EXPECT_EQ(clock(), first);
}

TEST_F(TimelineTest, GoesOnBehindAFailedUpdateButNotBehindAFailedAction) {
  Join([this] {
    if (timeline.CurrentFrame() == 0) throw std::runtime_error("update");
  });
  Record(1.5, "left over");
  // The failed update ends the frame before its actions, so the one for 1.5 runs overdue in the
  // next frame.
  EXPECT_THAT([this] { timeline.Update(); }, ThrowsMessage<std::runtime_error>("update"));
  EXPECT_THAT(Update(), ElementsAre("left over 1.5"));

  timeline.Record(3, [] { throw std::runtime_error("action"); });
  EXPECT_THAT([this] { timeline.Update(); }, ThrowsMessage<std::runtime_error>("action"));
  EXPECT_THAT(
      [this] { timeline.Update(); },
      ThrowsMessage<std::logic_error>("[Recorder] Unable to run update while still performing a previous update."));
  EXPECT_THAT([this] { timeline.ResetTime(); },
              ThrowsMessage<std::logic_error>("[Recorder] Unable to reset while still performing an update."));
  // The failed action was in frame 2. The refused update didn't advance the frame.
  EXPECT_EQ(timeline.CurrentFrame(), 2);
}

}  // namespace
}  // namespace game
