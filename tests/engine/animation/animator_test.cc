/*
 * Drives state machines written as YAML and checks which state they are in, which values they
 * write and which notes their events and behaviours leave. A test sets parameters or triggers on
 * the `Animator`, lets time pass, and then looks at the puppet, because transitions, blends and
 * events happen as time passes. The actor's rest values, 1 for `a` and 2 for `b`, and the shared
 * ramp clip are the base for the numbers in the tests.
 */
#include "engine/animation/animator.h"

#include <gmock/gmock.h>

#include "tests/engine/animation/stage.h"

namespace game {
namespace {

/// Runs a controller with these fields.
struct AnimatorStage : Stage {
  // The ramp takes `a` from 0 to 100 within a second, so `a` shows directly how many percent of
  // the clip have run.
  explicit AnimatorStage(const std::string& controller)
      : Stage({{"actor.yaml", "{Animator: {controller: states.yaml}, Puppet: {a: 1, b: 2}, /Lamp: {active: false}}"},
               {"ramp.yaml", "AnimationClip: {length: 1, tracks: {.: {Puppet.a: {linear: [0, 100]}}}}"},
               {"states.yaml", "AnimatorController: " + controller}}) {}

  std::string StateAfter(double seconds) {
    Pass(seconds);
    return std::string(Machine->CurrentStateName());
  }
};

TEST(AnimatorTest, BlendsBetweenStatesAndReturnsToTheRestValues) {
  AnimatorStage stage(R"(
  blend: 1
  states:
    Normal:
    Pressed: {tracks: {.: {Puppet.a: 9, Puppet.caption: down}, Lamp: {active: true}}}
  transitions: [{to: Pressed, when: Pressed}, {to: Normal}])");
  const SceneObject& lamp = stage.Bone("Lamp").Owner();
  stage.Machine->SetBool("Pressed", true);
  // A quarter of the way from the rest value 1 to 9 is 3. The lamp can't be blended and is lit
  // from the start of the transition.
  stage.Pass(0.25);
  EXPECT_EQ(stage.Doll->A, 3);
  EXPECT_TRUE(lamp.IsActive());
  stage.Pass(0.25);
  EXPECT_EQ(stage.Doll->Caption, "down");

  stage.Machine->SetBool("Pressed", false);
  // The blend was cut off half way, at 5. Half of the way back from there to 1 is 3, and the lamp
  // stays on until the blend is over.
  stage.Pass(0.5);
  EXPECT_EQ(stage.Doll->A, 3);  // from where the interrupted blend stood
  EXPECT_TRUE(lamp.IsActive());
  stage.Pass(0.5);
  EXPECT_EQ(stage.Doll->A, 1);
  EXPECT_EQ(stage.Doll->Caption, "");
  EXPECT_FALSE(lamp.IsActive());

  // What code sets while a field is at rest is the new rest value.
  stage.Doll->A = 4;
  for (const bool isPressed : {true, false}) {
    stage.Machine->SetBool("Pressed", isPressed);
    stage.Pass(2);
  }
  EXPECT_EQ(stage.Doll->A, 4);
}

TEST(AnimatorTest, APoseThatIsHeldIsWrittenOnce) {
  AnimatorStage stage("{states: {Ramp: {clip: ramp.yaml}}}");
  // The first frame reaches the end of the ramp. The four after it hold the same pose and must not
  // write it, and so notify, again.
  stage.Client.Frames(5, 1);
  EXPECT_EQ(stage.Doll->A, 100);
  EXPECT_EQ(stage.Doll->Notices, 1);
}

TEST(AnimatorTest, TransitionsFromAnyStateAreAListOfPriorities) {
  // The first transition in the list whose condition holds wins, whatever the current state is.
  // `Ready` starts as true, or else `Locked` would win from the start.
  AnimatorStage stage(R"(
  parameters: {Ready: true}
  states: {Idle: , Locked: {behaviours: CountEntries}, Two: , Far: , Near: }
  transitions:
  - {to: Locked, when: not Ready}
  - {to: Two, when: State == 2}
  - {to: Far, when: [State != 0, Distance > 1.5]}
  - {to: Near, when: Distance < -1}
  - {to: Idle})");
  EXPECT_TRUE(stage.Machine->GetBool("Ready"));
  stage.Machine->SetFloat("Distance", -2);
  EXPECT_EQ(stage.StateAfter(0.1), "Near");
  stage.Machine->SetFloat("Distance", 2);
  // The distance alone would allow `Far`, but both of its conditions have to hold, and `State` is
  // still 0.
  EXPECT_EQ(stage.StateAfter(0.1), "Idle");
  stage.Machine->SetInteger("State", 1);
  EXPECT_EQ(stage.StateAfter(0.1), "Far");
  stage.Machine->SetInteger("State", 2);
  // `Far` would fit as well, but `Two` stands before it.
  EXPECT_EQ(stage.StateAfter(0.1), "Two");
  stage.Machine->SetBool("Ready", false);
  // The condition holds in all three frames, but a state that is already current is not entered
  // again: the behaviour counts one entry.
  stage.Client.Frames(3);
  EXPECT_EQ(stage.Doll->TakeNotes(), "Locked#1");
}

TEST(AnimatorTest, ATriggerWaitsAndIsUsedOnceByEachLayer) {
  AnimatorStage stage(R"(
  states: {Wait: {length: 1}, A: , B: , C: }
  transitions: [{from: Wait, to: A, exit: 1}, {from: A, to: B, trigger: Go}, {from: B, to: C, trigger: Go}]
  layers:
    Flash:
      states: {Dark: , Lit: {behaviours: [CountEntries]}}
      transitions: [{to: Lit, trigger: Go, when: Armed}])");
  stage.Machine->SetTrigger("Go");
  EXPECT_EQ(stage.StateAfter(0.5), "Wait");
  // The trigger was set while no transition could use it, and it has waited. At 1 second the
  // machine goes on to A and, within the same frame, by the trigger to B. That uses it up, so C is
  // not reached.
  EXPECT_EQ(stage.StateAfter(0.5), "B");
  stage.Machine->SetTrigger("Go");
  // Setting the trigger's name to false takes it back before a transition sees it.
  stage.Machine->SetBool("Go", false);
  EXPECT_EQ(stage.StateAfter(0.5), "B");

  stage.Machine->SetBool("Armed", true);
  // The first trigger serves both layers: B goes to C and `Dark` to `Lit`. The second finds no way
  // out of C, but enters `Lit` anew, which a trigger may do and a mere condition may not. The
  // second frame of each round shows that neither layer uses a trigger twice.
  for (int i = 0; i < 2; ++i) {
    stage.Machine->SetTrigger("Go");
    stage.Client.Frames(2);
  }
  EXPECT_TRUE(stage.Machine->IsInState("C"));
  EXPECT_TRUE(stage.Machine->IsInState("Lit", "Flash"));
  EXPECT_EQ(stage.Doll->TakeNotes(), "Lit#1 Lit#2");
}

TEST(AnimatorTest, ALongFrameDoesWhatManyShortOnesWould) {
  for (const int frames : {1, 4, 11, 240}) {
    AnimatorStage stage(R"(
  states:
    Intro: {events: [[0, Note, intro], [0.7, Note, done]], speed: 0.7}
    Pass: {events: [[0, Note, pass]]}
    Twice: {loop: true, events: [[0, Note, s], [1, Note, e]], behaviours: CountEntries}
    Outro: {clip: ramp.yaml, speed: 0.5}
  transitions: [{from: Intro, to: Pass, exit: 1}, {from: Pass, to: Twice, exit: 1}, {from: Twice, to: Outro, exit: 2}])");
    // `Intro` is as long as its last event, 0.7, and takes 1 second at speed 0.7. `Pass` takes no
    // time, and `Twice` leaves after two passes of 1 second. That leaves 1 second for the ramp at
    // half speed, hence 50.
    stage.Client.Frames(frames, 4.0 / frames);
    EXPECT_EQ(stage.Doll->TakeNotes(), "intro done pass Twice#1 s e s e") << frames;
    EXPECT_NEAR(stage.Doll->A, 50, 1e-3) << frames;
  }
}

TEST(AnimatorTest, AStateStillFiresEventsWhileItIsBlendedOut) {
  AnimatorStage stage(R"(
  states: {Outro: {length: 2, events: [[1.25, Note, heard], [2, Note, late]]}, Gone: }
  transitions: [{from: Outro, to: Gone, exit: 0.5, blend: 0.5}])");
  // The exit comes at 1 second, half of the length, and the blend lasts until 1.5. The event at
  // 1.25 falls into it, while the one at 2 is never reached, even though a single step covers all
  // 5 seconds.
  stage.Pass(5);
  EXPECT_EQ(stage.Doll->TakeNotes(), "heard");
}

TEST(AnimatorTest, ALoopIsLeftAtTheEndOfThePassInWhichItsConditionHolds) {
  AnimatorStage stage(R"(
  states: {Spin: {clip: ramp.yaml, loop: true}, Done: }
  transitions: [{from: Spin, to: Done, exit: 1, when: Loaded}])");
  stage.Pass(2.25);
  EXPECT_EQ(stage.Doll->A, 25);
  // The condition comes true at 2.25. The machine still finishes the pass, so it is in `Spin` at
  // 2.75 and leaves at 3. The exit thus counts for the end of every pass and not just the first.
  stage.Machine->SetBool("Loaded", true);
  EXPECT_EQ(stage.StateAfter(0.5), "Spin");
  EXPECT_EQ(stage.StateAfter(0.25), "Done");
}

TEST(AnimatorTest, TransitionsInACircleDontHang) {
  // The first circle takes no time at all, and the second would change states a billion times
  // within the million seconds. The call has to return; in which of the two states is left open.
  for (const char* states : {"{A: , B: }", "{A: {length: 0.001}, B: {length: 0.001}}"}) {
    AnimatorStage stage(
        fmt::format("{{states: {}, transitions: [{{from: A, to: B, exit: 1}}, {{from: B, to: A, exit: 1}}]}}", states));
    EXPECT_THAT(stage.StateAfter(1e6), testing::AnyOf("A", "B"));
  }
}

TEST(AnimatorTest, LayersOverrideOnlyWhatTheyAnimate) {
  AnimatorStage stage(R"(
  states: {Base: {tracks: {.: {Puppet.a: 10, Puppet.b: 20}}}}
  layers:
    New Layer:
      states: {Disabled: , Active: {tracks: {.: {Puppet.b: 40}}}}
      transitions: [{to: Active, when: New, blend: 1}, {to: Disabled}])");
  stage.Machine->SetBool("New", true);
  // Half of the blend from the base layer's 20 to 40 gives 30. The layer has no track for `a`, so
  // the base's 10 stays.
  stage.Pass(0.5);
  EXPECT_EQ(stage.Doll->A, 10);
  EXPECT_EQ(stage.Doll->B, 30);
  stage.Machine->SetBool("New", false);
  stage.Pass(0.5);
  // The layer gives `b` back to the layer below, so it is 20 again and not the rest value 2.
  EXPECT_EQ(stage.Doll->B, 20);
}

TEST(AnimatorTest, SpeedsMultiplyAndTimeMayBeUnscaled) {
  AnimatorStage stage("{states: {Timer: {clip: ramp.yaml, speed: Speed}}}");
  stage.Machine->SetFloat("Speed", 0.125f);
  stage.Machine->SetSpeed(2);
  // The state's speed comes from a parameter and is multiplied by the animator's: 0.125 * 2 moves
  // the ramp by a quarter per second. The next second adds nothing, because the clock stands
  // still.
  stage.Pass(1);
  stage.Client->GetClock().SetTimeScale(0);
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 25);
  stage.Machine->SetUsesUnscaledTime(true);
  stage.Pass(1);
  EXPECT_EQ(stage.Machine->CurrentNormalizedTime(), 0.5f);

  stage.Machine->SetSpeed(0);
  // Even at speed 0, a jump must show the pose of its new time.
  stage.Machine->Play("Timer", 0, 0.75f);
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 75);
}

TEST(AnimatorTest, AnEventCanHoldAStoryAtItsPausePoints) {
  AnimatorStage stage(R"(
  states:
    Story: {length: 4, tracks: {.: {Puppet.a: {linear: [0, 4]}}}, events: [[1, NoteEvent], [3, NoteEvent]]})");
  // Stops the story and steps 0.001 seconds past the event, so that it doesn't fire again when the
  // story goes on. `Play` takes a share of the length, hence the division. `a` equals the time in
  // seconds, which shows where the story stands.
  stage.Doll->OnNote = [&](const std::string&) {
    Animator& animator = *stage.Machine;
    animator.SetSpeed(0);
    animator.Play(animator.CurrentStateName(), 0,
                  animator.CurrentNormalizedTime() + 0.001f / animator.CurrentStateLength());
  };
  for (const int pause : {1, 3}) {
    stage.Machine->SetSpeed(1);
    // Ten seconds would run past the end; the stop made inside the event has to take effect at
    // once, within the same step.
    stage.Pass(10);
    EXPECT_NEAR(stage.Doll->A, pause + 0.001, 1e-5);
    stage.Pass(10);
    EXPECT_EQ(stage.Doll->TakeNotes(), fmt::format("at{}", pause));
  }
}

TEST(AnimatorTest, StartsOverWithItsParametersAfterBeingInactive) {
  AnimatorStage stage(R"(
  states: {First: {behaviours: CountEntries}, Ramp: {clip: ramp.yaml}, Shown: }
  transitions: [{to: Ramp, trigger: Go}, {from: First, to: Shown, when: Show}])");
  stage.Machine->SetTrigger("Go");
  stage.Pass(0.5);
  // This trigger must be forgotten with the deactivation. If it were kept, the machine would go to
  // `Ramp` afterwards and not to `Shown`.
  stage.Machine->SetTrigger("Go");
  stage.Actor->SetActive(false);
  stage.Machine->SetBool("Show", true);
  // The first whole number that a float can't hold, so it would come back changed if integers were
  // stored as floats. No condition uses the name, and it is kept all the same.
  stage.Machine->SetInteger("Unknown", 16'777'217);
  EXPECT_FALSE(stage.Machine->IsInitialized());
  EXPECT_EQ(stage.StateAfter(1), "First");

  stage.Actor->SetActive(true);
  EXPECT_EQ(stage.StateAfter(1), "Shown");
  EXPECT_EQ(stage.Doll->A, 1);
  EXPECT_EQ(stage.Machine->GetInteger("Unknown"), 16'777'217);
  // The behaviour keeps its count over the restart and goes on to 2.
  EXPECT_EQ(stage.Doll->TakeNotes(), "First#1 First#2");

  // A second actor with the same controller counts from 1, so behaviours belong to each animator
  // and not to the shared asset.
  const Ref<SceneObject> other = stage.Client.Spawn("actor.yaml");
  stage.Pass(1);
  EXPECT_EQ(other->GetComponent<Puppet>()->TakeNotes(), "First#1");
}

TEST(AnimatorTest, OneThatAClipActivatesIsPosedInTheSameFrame) {
  AnimatorStage stage("{states: {On: {tracks: {Lamp: {active: true}, .: {Puppet.a: 7}}}}}");
  // The inner actor sits below the lamp, which is inactive until the outer clip lights it. Its own
  // animator then has to run within the same step.
  const Ref<SceneObject> inner = stage.Client.Spawn("actor.yaml", &stage.Bone("Lamp").Owner());
  stage.Pass(0.1);
  EXPECT_EQ(inner->GetComponent<Puppet>()->A, 7);
}

TEST(AnimatorTest, SurvivesWhatBehavioursAndEventsDo) {
  const std::function<void(Stage&)> deeds[] = {
      [](Stage& stage) { stage.Actor->DestroyImmediate(); },
      [](Stage& stage) { stage.Machine->DestroyImmediate(); },
      [](Stage& stage) { stage.Actor->SetActive(false); },
      [](Stage& stage) { stage.Machine->Play("C"); },
  };
  for (const auto& deed : deeds) {
    // Each deed is done once while a state is being entered and once from an event of that state.
    for (const std::string moment : {"A#1", "a"}) {
      AnimatorStage stage(R"(
  states: {A: {behaviours: CountEntries, events: [[1, Note, a]]}, B: {events: [[0, Note, b]]}, C: }
  transitions: [{from: A, to: B, exit: 1}])");
      std::string last;
      stage.Doll->OnNote = [&](const std::string& note) {
        last = note;
        if (note == moment) deed(stage);
      };
      stage.Client.Frames(2, 5);
      // Nothing may be noted after the deed. If the machine still went on to B, "b" would have
      // replaced the note.
      EXPECT_EQ(last, moment);
    }
  }
}

TEST(AnimatorTest, IsHarmlessWithoutAControllerAndReportsUnknownStates) {
  AnimatorStage stage("{states: {A: }}");
  // An animator without a controller still keeps parameters, has no current state, and ignores
  // `Play` without a report: both errors below come from the other one.
  const Ref<Animator> bare = SceneObject::Create("Bare")->AddComponent<Animator>();
  bare->SetBool("Show", true);
  bare->Play("A");
  stage.Machine->Play("B");
  stage.Machine->Play("A", 1);
  stage.Pass(1);
  EXPECT_TRUE(bare->GetBool("Show"));
  EXPECT_EQ(bare->CurrentStateName(), "");
  EXPECT_THAT(stage.Client.TakeErrors(), testing::ElementsAre("[Animator] 'actor' has no state 'B' on layer 0.",
                                                              "[Animator] 'actor' has no state 'A' on layer 1."));
}

TEST(AnimatorTest, NamesTheLineOfEachMistake) {
  const std::pair<const char*, const char*> cases[] = {
      {"{}", "needs at least one state"},
      {"{states: {A: }, transition: []}", "has no field 'transition'"},
      {"{states: {A: {sped: 2}}}", "has no field 'sped'"},
      {"{states: {A: {clip: clip.yaml, length: 2}}}", "has no field 'length'"},
      {"{states: {A: {tracks: {.: {Puppet.c: 1}}}}}", "has no field 'c'"},
      {"{states: {A: {behaviours: Puppet}}}", "no state behaviour 'Puppet'"},
      {"{states: {A: }, transitions: [{to: B}]}", "has no state 'B'"},
      {"{states: {A: }, transitions: [{from: A}]}", "needs a 'to'"},
      {"{states: {A: }, transitions: [{to: A, if: X}]}", "has no field 'if'"},
      {"{states: {A: }, transitions: [{to: A, when: X==1}]}", "a condition is written like"},
      {"{states: {A: }, transitions: [{to: A, blend: -1}]}", "negative"},
      {"{states: {A: }, layers: {Top: {stats: }}}", "has no field 'stats'"},
  };
  for (const auto& [fields, problem] : cases) {
    // The line break in front puts the controller on the second line, which each message must
    // name. The empty clip is there for the case that gives a state both a clip and fields of its
    // own.
    TestApp app({{"bad.yaml", fmt::format("\nAnimatorController: {}", fields)}, {"clip.yaml", "AnimationClip:"}},
                RegisterPuppet);
    EXPECT_THAT(
        [&] { app->GetAssets().Load<AnimatorController>("bad.yaml"); },
        testing::ThrowsMessage<SourceError>(AllOf(testing::StartsWith("bad.yaml:2:"), testing::HasSubstr(problem))));
  }
}

}  // namespace
}  // namespace game
