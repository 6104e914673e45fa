/*
 * Plays clips written as YAML on a small actor and checks what arrives in its components and
 * transforms. `ClipStage` puts the clip and the actor together; a test then lets time pass and
 * reads the fields, or takes the notes that the actor's puppet made of the clip's events. Further
 * tests let callbacks destroy or stop things in the middle of a pass, load faulty clips for their
 * error messages, and look at when assets are released.
 */
#include "engine/animation/animation_clip.h"

#include <gmock/gmock.h>

#include "engine/canvas/rect_transform.h"
#include "engine/math/rotations.h"
#include "tests/engine/animation/missing_targets.h"
#include "tests/engine/animation/stage.h"
#include "tests/engine/math/matchers.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The expectations below are worked out from this rest pose, so a change here shifts their
// numbers. The body is moved, turned and scaled so that absolute and relative tracks give
// different results, and the arm has two puppets so that `Puppet#2` has something to pick.
constexpr const char* CLIP_ACTOR = R"(
ClipPlayer: {clip: clip.yaml}
Puppet:
/body:
  Transform: {position: [1, 2, 3], rotation: [0, 90, 0], scale: 2}
  /arm:
    Puppet:
    Puppet#2:
/Panel:
  RectTransform: {position: [5, 6], size: [10, 10]}
)";

/// Plays a clip with these fields.
struct ClipStage : Stage {
  // The text follows "AnimationClip: " directly, so it is either a mapping in braces or a block
  // that starts with a line break and is indented.
  explicit ClipStage(const std::string& clip)
      : Stage({{"actor.yaml", CLIP_ACTOR}, {"clip.yaml", "AnimationClip: " + clip}, {"word.txt", "asset"}}) {}
};

TEST(AnimationClipTest, WritesEachKindOfField) {
  ClipStage stage(R"(
  length: 2
  tracks:
    .:
      Puppet.a: [0, 10]
      Puppet.tint: ["#000000", "#FF000000"]
      Puppet.isLit: [[0, false], [0.9, true], [1.1, false]]
      Puppet.caption: [one, two, three]
    body: {position.y: [0, 8], scale: [[0, 1], [2, [3, 5, 7]]]}
    body/arm: {active: [true, false, true], Puppet#2.enabled: false, Puppet#2.tint.a: 0.25}
    Panel: {position: [[0, [0, 0]], [2, [20, 40]]], size.x: 30, anchors: [BottomLeft, Fill]})");
  // One second is the middle of the clip. Keys without times are spread evenly over its length, so
  // [0, 10] gives 5, and the second of three texts has just begun. Keys with times work as
  // written: `isLit` is true from 0.9 to 1.1.
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 5);
  // Alpha is blended like the other channels: opaque black to a red with alpha 0 is half of each
  // in the middle.
  EXPECT_EQ(stage.Doll->Tint, (Color{0.5f, 0, 0, 0.5f}));
  EXPECT_TRUE(stage.Doll->IsLit);
  EXPECT_EQ(stage.Doll->Caption, "two");
  // Four fields of this puppet were written, but it is notified once for all of them.
  EXPECT_EQ(stage.Doll->Notices, 1);
  EXPECT_EQ(stage.Bone("arm").Position(), Vector3(1, 4, 3));
  // A single number stands for all three coordinates, so this is the middle between (1, 1, 1) and
  // (3, 5, 7).
  EXPECT_EQ(stage.Bone("body").LocalScale(), Vector3(2, 3, 4));
  EXPECT_FALSE(stage.Bone("arm").Owner().IsActive());
  const auto puppets = stage.Bone("arm").GetComponents<Puppet>();
  EXPECT_TRUE(puppets[0]->IsEnabled());
  EXPECT_FALSE(puppets[1]->IsEnabled());
  EXPECT_EQ(puppets[1]->Tint, (Color{1, 1, 1, 0.25f}));
  const RectTransform& panel = GetRectTransform(stage.Bone("Panel"));
  EXPECT_EQ(panel.AnchoredPosition(), Vector2(10, 20));
  EXPECT_EQ(panel.SizeDelta(), Vector2(30, 10));
  // The anchors go from the corner, with a maximum of 0, to the full area, with a maximum of 1.
  EXPECT_EQ(panel.AnchorMax(), Vector2(0.5f));
}

TEST(AnimationClipTest, ALoopSpinsEvenlyAndKeepsTheOtherAngles) {
  // Two ways to write the same turn: with a length and plain keys, or with timed keys, the last of
  // which sets the length.
  for (const char* clip : {"{length: 4, loop: true, tracks: {body: {rotation.z: [0, 360]}}}",
                           "{loop: true, tracks: {body: {rotation.z: [[0, 0], [4, 360]]}}}"}) {
    ClipStage stage(clip);
    // Half a second is an eighth of the turn, 45 degrees. The eighth step ends at 360, which is 0
    // again, and the ninth must go on to 45 without a jump.
    for (const float angle : {45.0f, 90.0f, 135.0f, 180.0f, 225.0f, 270.0f, 315.0f, 0.0f, 45.0f}) {
      stage.Pass(0.5);
      EXPECT_THAT(stage.Bone("body").Up(), IsNear(FromEulerAngles({0, 90, angle}) * WORLD_UP)) << angle;
    }
  }
}

TEST(AnimationClipTest, RelativeTracksBuildOnTheRestPoseWithoutDrifting) {
  ClipStage stage(R"(
  {length: 1, relative: true, tracks: {body: {position.y: [0, 1], rotation.x: [0, 90], scale: [[0, 1], [1, 3]]}}})");
  // Sampling adds half the track to the rest height: 2 + 0.5. This pose must not become the new
  // base for the rounds below.
  stage.Player->SampleClip(*stage.Player->DefaultClip(), 0.5f);
  EXPECT_THAT(stage.Bone("body").LocalPosition(), IsNear(Vector3(1, 2.5f, 3)));
  // Each round runs 1.25 seconds, past the end, and has to arrive at the same pose: height 2 + 1
  // and scale 2 * 3. If the second round built on the first, it would end at height 4.
  for (int round = 0; round < 2; ++round) {
    stage.Player->PlayDefault();
    stage.Client.Frames(5, 0.25);
    EXPECT_THAT(stage.Bone("body").LocalPosition(), IsNear(Vector3(1, 3, 3)));
    EXPECT_THAT(stage.Bone("body").Up(), IsNear(WORLD_RIGHT));  // it bows the way that it faces
    EXPECT_THAT(stage.Bone("body").LocalScale(), IsNear(Vector3(6)));
  }
}

TEST(AnimationClipTest, UsesAnotherClip) {
  Stage stage({{"actor.yaml", CLIP_ACTOR},
               {"base.yaml", "AnimationClip: {length: 1, tracks: {.: {Puppet.a: [0, 10], Puppet.b: 3}}}"},
               {"clip.yaml", "{use: base.yaml, AnimationClip: {length: 4, tracks: {.: {Puppet.b: ~}}}}"}});
  // The clip's own length replaces that of its base and stretches the evenly spread keys, so 2 of
  // 4 seconds give 5. The `~` removes the inherited track, and `b` keeps its 0.
  stage.Pass(2);
  EXPECT_EQ(stage.Doll->A, 5);
  EXPECT_EQ(stage.Doll->B, 0);
}

TEST(AnimationClipTest, FollowsTargetsThatComeAndGo) {
  // No "hat" exists at first, which must do no harm. One appears below the arm later, so a bare
  // name also finds an object deeper down.
  ClipStage stage("{tracks: {hat: {position.x: 4, Puppet.a: 5}}, loop: true}");
  stage.Pass(0.1);
  for (int round = 0; round < 2; ++round) {
    const Ref<SceneObject> hat = SceneObject::Create("hat", &stage.Bone("arm").Owner());
    stage.Pass(0.1);
    EXPECT_EQ(hat->GetTransform().LocalPosition().x, 4);
    // The same for the component: each new puppet on the hat has to be found, even right after the
    // previous one was destroyed.
    for (int i = 0; i < 2; ++i) {
      const Ref<Puppet> puppet = hat->AddComponent<Puppet>();
      stage.Pass(0.1);
      EXPECT_EQ(puppet->A, 5);
      puppet->DestroyImmediate();
    }
    hat->DestroyImmediate();
    stage.Pass(0.1);
  }
  const Ref<SceneObject> thrown = SceneObject::Create("hat", stage.Actor.Get());
  stage.Pass(0.1);
  // Once the hat has left the actor, the player must let go of it although it still exists: the 9
  // set here has to survive the next sampling.
  thrown->SetParent(nullptr);
  thrown->GetTransform().SetLocalPosition(Vector3(9));
  stage.Player->Sample();
  EXPECT_EQ(thrown->GetTransform().LocalPosition().x, 9);
}

TEST(AnimationClipTest, SurvivesWhatNotifiedComponentsDo) {
  const std::function<void(Stage&)> deeds[] = {
      [](Stage& stage) { stage.Actor->DestroyImmediate(); },
      [](Stage& stage) { stage.Bone("arm").Owner().DestroyImmediate(); },
      [](Stage& stage) { stage.Player->DestroyImmediate(); },
      [](Stage& stage) { stage.Player->SampleClip(*stage.Player->DefaultClip(), 0); },
  };
  for (const auto& deed : deeds) {
    ClipStage stage("{length: 1, tracks: {.: {Puppet.a: [0, 1]}, arm: {Puppet.a: [0, 1]}, Panel: {active: false}}}");
    stage.Doll->OnNotice = [&] {
      // Acts on the first notice only, so a deed that writes to the puppet again can't call itself
      // without end.
      if (stage.Doll->Notices == 1) deed(stage);
    };
    stage.Client.Frames(3);
    // If the actor is still there, its panel must be hidden: the clip's other tracks take effect
    // even if the deed destroyed the arm or the player.
    EXPECT_TRUE(!stage.Actor || !stage.Bone("Panel").Owner().IsActive());
  }
}

TEST(AnimationClipTest, EventsCarryTheirConstants) {
  ClipStage stage(R"(
  events: [[0.5, NoteEvent], [0, Beep], [0.1, Note, 12], [0.2, NoteNumber, 7], [0.2, NoteAsset, word.txt]])");
  // Events must reach a puppet that is disabled, too.
  stage.Doll->SetEnabled(false);
  stage.Pass(1);
  // Events fire by time and not in the order of the list, and the two at 0.2 keep their order.
  // `NoteEvent` gets the event itself and notes its time.
  EXPECT_EQ(stage.Doll->TakeNotes(), "beep 12 7 asset at0.5");
}

TEST(AnimationClipTest, EventsFireOncePerPassHoweverTheFramesFall) {
  const struct {
    const char* Loop;
    float Speed, Start;
    const char* Notes;
  } cases[] = {
      {"false", 1, 0, "s m e"},
      {"false", 1, 0.3f, "m e"},
      {"false", -1, 1, "e m s"},
      {"true", 1, 0, "s m e s m e s m e"},
      {"true", 1, 0.5f, "e s m e s m e s m"},
      {"true", -1, 1, "e m s e m s e m s"},
  };
  for (const auto& [loop, speed, start, notes] : cases) {
    // The same three seconds are cut into 1 to 180 frames, and the notes must not differ. With a
    // loop from 0.5, for instance, time runs to 3.5: the rest of one pass gives "e", two full ones
    // follow, and the last gets as far as "m".
    for (const int frames : {1, 3, 7, 30, 180}) {
      ClipStage stage(fmt::format("{{loop: {}, events: [[0, Note, s], [0.3, Note, m], [1, Note, e]]}}", loop));
      stage.Player->DefaultState()->Speed = speed;
      stage.Player->DefaultState()->SetTime(start);
      stage.Client.Frames(frames, 3.0 / frames);
      stage.Pass(0);
      EXPECT_EQ(stage.Doll->TakeNotes(), notes) << frames << " frames, loop " << loop << ", speed " << speed;
    }
  }
}

TEST(AnimationClipTest, AnEventThatStopsTheClipEndsTheLaterOnes) {
  const std::pair<std::function<void(Stage&)>, const char*> cases[] = {
      {[](Stage& stage) { stage.Player->Stop(); }, "a b"},
      {[](Stage& stage) { stage.Actor->SetActive(false); }, "a b"},
      {[](Stage& stage) { stage.Actor->DestroyImmediate(); }, "a"},
  };
  for (const auto& test : cases) {
    ClipStage stage("{loop: true, events: [[0.2, Note, a], [0.2, Note, b], [0.4, Note, c]]}");
    // Kept outside the puppet, because the last case destroys it before the notes are read.
    std::string notes;
    stage.Doll->OnNote = [&](const std::string& note) {
      notes += (notes.empty() ? "" : " ") + note;
      if (note == "a") test.first(stage);
    };
    // Two frames of 5 seconds hold many passes, yet all must end with the first "a". After a stop
    // or a deactivation, "b" still fires because it shares that moment, but "c" doesn't.
    // Destroying the actor silences "b" as well.
    stage.Client.Frames(2, 5);
    EXPECT_EQ(notes, test.second);
  }
}

TEST(AnimationClipTest, NamesTheLineOfEachMistake) {
  const std::pair<const char*, const char*> cases[] = {
      {"lenght: 1", "AnimationClip has no field 'lenght'"},
      {"tracks: {.: {Muppet.a: 1}}", "there is no component 'Muppet'"},
      {"tracks: {.: {Puppet.c: 1}}", "has no field 'c'"},
      {"tracks: {.: {alpha: 1}}", "a transform has no field 'alpha'"},
      {"tracks: {.: {position.w: 1}}", "'position' has no coordinate 'w'"},
      {"tracks: {.: {Puppet.a.x: 1}}", "'a' has no coordinate 'x'"},
      {"tracks: {.: {Puppet.a: [0, 1]}}", "need a 'length'"},
      {"tracks: {.: {Puppet.a: []}}", "at least one key"},
      {"tracks: {.: {active: 3}}", "expects"},
      {"tracks: {.: {Animator.controller: [[0, ~]]}}", "another controller"},
      {"events: [[0, Bleep]]", "no component has an operation 'Bleep'"},
      {"events: [[0, Beep, 1]]", "'Beep' takes no constant"},
      {"events: [[0, NoteNumber]]", "'NoteNumber' needs a constant"},
      {"events: [[0, NoteNumber, one]]", "a number"},
      {"events: [[0, NoteAsset, gone.txt]]", "gone.txt"},
      {"events: [[2, Beep]]\n  length: 1", "after the end"},
  };
  for (const auto& [fields, problem] : cases) {
    // The fields start on the second line, which each message must name. The last case has a third
    // line, but its mistake is the event on the second.
    TestApp app({{"clip.yaml", fmt::format("AnimationClip:\n  {}", fields)}}, RegisterPuppet);
    EXPECT_THAT([&] { app->GetAssets().Load<AnimationClip>("clip.yaml"); },
                testing::ThrowsMessage<SourceError>(AllOf(testing::StartsWith("clip.yaml:2:"), HasSubstr(problem))));
  }
}

TEST(AnimationClipTest, KeepsTheAssetsOfItsEventsLoadedAndNoLonger) {
  ClipStage stage("{events: [[1, NoteAsset, word.txt]]}");
  // Asks and marks in one step: the text is replaced by "marked", and the old text tells whether
  // this is the object marked by an earlier call. One that was loaded afresh holds "asset" again.
  const auto isWordLoaded = [&] {
    Ref<TextAsset> word = stage.Client->GetAssets().Load<TextAsset>("word.txt");
    return std::exchange(word->Text, "marked") == "marked";
  };
  const auto unload = [&] {
    stage.Client->GetAssets().UnloadUnused();
    stage.Pass(0);
  };
  // The result is of no use here; this call just leaves the mark.
  isWordLoaded();
  unload();
  EXPECT_TRUE(isWordLoaded());
  // With the actor, the last user of the clip is gone, so the clip and the asset of its event may
  // be unloaded.
  stage.Actor->DestroyImmediate();
  stage.Pass(0);
  unload();
  EXPECT_FALSE(isWordLoaded());
}

TEST(AnimationClipTest, TheCheckListsTracksWithoutATarget) {
  ClipStage stage(R"(
  tracks:
    arm: {position.x: 1, Puppet#2.a: 1}
    leg: {position.x: 1}
    body: {size.x: 1, Puppet.a: 1})");
  // Checks the asset itself, without an instance. The arm's tracks fit, and "leg" stands on the
  // fourth line, counted from "AnimationClip:".
  EXPECT_THAT(FindMissingAnimationTargets(*stage.Client->GetAssets().Load<SceneObject>("actor.yaml")),
              ElementsAre("clip.yaml:4: 'position.x' of 'leg' has no object in 'actor'",
                          HasSubstr("'size.x' of 'body' has no component"), HasSubstr("'Puppet.a' of 'body'")));
  // With a second "arm" below the panel, the bare name no longer tells which object is meant.
  SceneObject::Create("arm", &stage.Bone("Panel").Owner());
  EXPECT_THAT(FindMissingAnimationTargets(*stage.Actor), Contains(HasSubstr("of 'arm' fits several objects")));
}

}  // namespace
}  // namespace game
