/*
 * Tests how ClipPlayer mixes clips by weight, fade, layer and time, and how two components that
 * steer its clip times behave. The tests spawn an actor, start or fade clips, pass frames, and
 * then read the puppet's fields, the leg's transform or the clip states. Because the tracks are
 * mostly constant, a value on the puppet shows which clips took part and with what weight.
 */
#include "engine/animation/clip_player.h"

#include <gmock/gmock.h>

#include <limits>
#include <set>

#include "engine/math/rotations.h"
#include "engine/unused/unscaled_animation_player.h"
#include "tests/engine/animation/stage.h"
#include "tests/engine/math/matchers.h"

namespace game {
namespace {

constexpr const char* PLAYER_ACTOR = R"(
ClipPlayer: {clip: idle.yaml, clips: [walk.yaml, fire.yaml]}
Puppet: {b: 2}
/leg:
)";

// The value of a tells the clips apart: idle gives 100, walk 200, and fire ten times its own time
// up to 20. Only walk animates b, which rests at 2 on the default actor.
struct PlayerStage : Stage {
  explicit PlayerStage(const std::string& actor = PLAYER_ACTOR)
      : Stage({{"actor.yaml", actor},
               {"idle.yaml",
                "AnimationClip: {length: 1, loop: true, tracks: {.: {Puppet.a: 100}, leg: {rotation.x: 10}}}"},
               {"walk.yaml", R"(AnimationClip:
  loop: true
  tracks: {.: {Puppet.a: 200, Puppet.b: 10}, leg: {rotation.x: 350}}
  events: [[1, Note, step]])"},
               {"fire.yaml", "AnimationClip: {length: 2, tracks: {.: {Puppet.a: {linear: [0, 20]}}}}"}}) {}

  ClipState& State(std::string_view name) const { return *Player->FindState(name); }
};

TEST(ClipPlayerTest, PlaysItsDefaultClipWheneverItsObjectBecomesActive) {
  PlayerStage stage;
  stage.Player->Play("walk");
  EXPECT_FALSE(stage.Player->IsPlaying("idle"));
  stage.Actor->SetActive(false);
  EXPECT_FALSE(stage.Player->IsPlaying());
  stage.Actor->SetActive(true);
  stage.Pass(2.5);
  EXPECT_EQ(stage.Doll->A, 100);
  EXPECT_EQ(stage.State("idle").NormalizedTime(), 2.5f);

  stage.Player->SetEnabled(false);
  stage.Pass(1);
  stage.Player->SetEnabled(true);
  stage.Client->GetClock().SetTimeScale(0.5f);
  stage.Pass(1);
  // The second spent disabled adds nothing and the last one counts half: 2.5 + 0.5 = 3.
  EXPECT_EQ(stage.State("idle").Time(), 3);
}

TEST(ClipPlayerTest, AnAutomaticStartCanBeTakenBackBeforeItsFirstFrame) {
  PlayerStage stage;
  stage.Player->SetPlaysAutomatically(false);
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 0);
  stage.Player->PlayDefault();
  stage.Player->SetPlaysAutomatically(false);
  EXPECT_TRUE(stage.Player->IsPlaying("idle"));
}

TEST(ClipPlayerTest, AtTheEndAClipStopsLoopsOrHolds) {
  const struct {
    WrapMode Wrap;
    float Value, Time;
    bool IsPlaying;
  } cases[] = {{WrapMode::Once, 20, 0, false}, {WrapMode::Loop, 10, 3, true}, {WrapMode::ClampForever, 20, 3, true}};
  for (const auto& [wrap, value, time, isPlaying] : cases) {
    PlayerStage stage;
    stage.State("fire").Wrap = wrap;
    stage.State("fire").Speed = 2;
    stage.Player->Play("fire");
    // Two frames of 0.75 seconds at speed 2 move the clip to 3, past its length of 2. Once rewinds
    // to 0 but leaves the final 20, Loop shows time 1 of its second round, and ClampForever holds
    // 20 while its time runs on.
    stage.Client.Frames(2, 0.75);
    EXPECT_EQ(stage.Doll->A, value);
    EXPECT_EQ(stage.State("fire").Time(), time);
    EXPECT_EQ(stage.Player->IsPlaying(), isPlaying);
  }
}

TEST(ClipPlayerTest, CrossFadesAndBringsWhatTheNewClipLacksToRest) {
  PlayerStage stage;
  stage.Player->CrossFade("walk", 1);
  stage.Pass(0.5);
  // Halfway through the fade, a is 100 * 0.5 + 200 * 0.5. Idle has no track for b, so its share
  // goes to the rest value: 2 * 0.5 + 10 * 0.5 = 6.
  EXPECT_EQ(stage.Doll->A, 150);
  EXPECT_EQ(stage.Doll->B, 6);
  EXPECT_THAT(stage.Bone("leg").Up(), IsNear(WORLD_UP));  // the short way from 10 to 350

  stage.Player->CrossFade("idle", 1);
  stage.Pass(0.5);
  // The new fade starts from the current weights of one half, so idle has reached 0.75 and walk
  // 0.25: 75 + 50.
  EXPECT_EQ(stage.Doll->A, 125);
  stage.Pass(0.6);
  EXPECT_EQ(stage.Doll->A, 100);
  EXPECT_EQ(stage.Doll->B, 2);
  EXPECT_FALSE(stage.Player->IsPlaying("walk"));
}

TEST(ClipPlayerTest, BlendsClipsThatMoveAnObjectAlongDifferentAxes) {
  Stage stage({{"actor.yaml", "{ClipPlayer: {clip: rise.yaml, clips: [step.yaml]}, /leg: ~}"},
               {"rise.yaml", "AnimationClip: {length: 1, loop: true, tracks: {leg: {position.y: 2}}}"},
               {"step.yaml", "AnimationClip: {length: 1, loop: true, tracks: {leg: {position.x: 10}}}"}});
  stage.Pass(0.5);
  // Rise doesn't animate x, so 4 is the rest value that step fades in from, while y still rests at
  // the 0 it had before rise. Halfway, x is 10 * 0.5 + 4 * 0.5 = 7 and y is 2 * 0.5 = 1.
  stage.Bone("leg").SetLocalPosition({4, 2, 0});
  stage.Player->CrossFade("step", 1);
  stage.Pass(0.5);
  EXPECT_THAT(stage.Bone("leg").LocalPosition(), IsNear(Vector3(7, 1, 0)));
}

TEST(ClipPlayerTest, StoppingLeavesThePoseUntilTheNextFade) {
  PlayerStage stage;
  stage.Player->Play("walk");
  stage.Pass(0.5);
  stage.Player->Stop();
  stage.Pass(0.5);
  EXPECT_EQ(stage.Doll->B, 10);
  // The rest value of b outlasts the stop, so fading in a clip without that track can still bring
  // it back to 2.
  stage.Player->Blend("idle");
  stage.Pass(0.5);
  EXPECT_EQ(stage.Doll->B, 2);
}

TEST(ClipPlayerTest, WeightsAboveOneAreSharedOut) {
  PlayerStage stage;
  // Idle keeps its full weight, so the sum is 1.25 and a is (100 + 50) / 1.25 = 120. Once idle has
  // fallen to 0.75 the weights add up to one: 75 + 50 = 125.
  stage.Player->Blend("walk", 0.25f, 0);
  stage.Pass(0.1);
  EXPECT_FLOAT_EQ(stage.Doll->A, 120);
  stage.Player->Blend("idle", 0.75f, 0.15f);
  stage.Pass(0.15);
  EXPECT_FLOAT_EQ(stage.Doll->A, 125);
}

TEST(ClipPlayerTest, AHigherLayerHidesAndSilencesTheLowerOnes) {
  PlayerStage stage;
  stage.Player->Play("walk");
  stage.State("fire").Layer = 100;
  stage.State("fire").Wrap = WrapMode::ClampForever;
  stage.Player->CrossFade("fire", 2);
  stage.Pass(1);
  // Fire is at half weight and worth 10 at time 1, and walk below fills the other half: 5 + 100.
  // Walk's event still gets through.
  EXPECT_EQ(stage.Doll->A, 105);
  EXPECT_EQ(stage.Doll->TakeNotes(), "step");
  // At full weight the upper layer hides walk even on the leg, which fire doesn't animate, so the
  // leg goes back to rest.
  stage.Client.Frames(3, 1);
  EXPECT_EQ(stage.Doll->A, 20);
  EXPECT_THAT(stage.Bone("leg").Up(), IsNear(WORLD_UP));
  EXPECT_EQ(stage.Doll->TakeNotes(), "");

  stage.Player->Blend("fire", 0, 0.25f);
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 200);
  EXPECT_EQ(stage.Doll->TakeNotes(), "step");
}

TEST(ClipPlayerTest, PosesWithoutPlaying) {
  PlayerStage stage;
  stage.Player->Stop();
  ClipState& state = stage.State("fire");
  state.SetNormalizedTime(1);
  state.Weight = 1;
  state.IsEnabled = true;
  // Sample writes the pose without a frame. Disabling the state afterwards keeps later frames from
  // advancing it.
  stage.Player->Sample();
  state.IsEnabled = false;
  EXPECT_EQ(stage.Doll->A, 20);
  stage.Pass(1);
  EXPECT_EQ(stage.Doll->A, 20);
  EXPECT_EQ(state.NormalizedTime(), 1);

  // At speed 0 only the test moves the time. Play isn't repeated in the loop, so a time past the
  // end must not stop the clip.
  state.Speed = 0;
  stage.Player->Play("fire");
  for (const float time : {5.0f, -1.0f, 0.5f}) {
    state.SetTime(time);
    stage.Pass(1);
    EXPECT_EQ(stage.Doll->A, std::clamp(time * 10, 0.0f, 20.0f));
  }
}

TEST(ClipPlayerTest, NamesItsStatesAndTakesMoreClips) {
  PlayerStage stage("{ClipPlayer: {clip: idle.yaml, clips: {run: walk.yaml, stand: idle.yaml}}, Puppet: }");
  EXPECT_EQ(stage.Player->DefaultState()->Name(), "stand");
  stage.Player->AddClip(*stage.Client->GetAssets().Load<AnimationClip>("fire.yaml"));
  const Ref<ClipPlayer> copy = Instantiate(*stage.Player);
  std::vector<std::string> names;
  for (const ClipState& state : copy->States()) names.push_back(state.Name());
  EXPECT_THAT(names, testing::ElementsAre("run", "stand", "fire"));

  stage.Player->Play("walk");
  EXPECT_THAT(stage.Client.TakeErrors(), testing::ElementsAre("[ClipPlayer] 'actor' has no clip 'walk'."));
  EXPECT_TRUE(stage.Player->IsPlaying("stand"));
}

TEST(ClipPlayerTest, SurvivesAbsurdSpeeds) {
  for (const float speed : {std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN(), -1e30f}) {
    PlayerStage stage;
    stage.State("walk").Speed = speed;
    stage.Player->Play("walk");
    stage.Client.Frames(2);
    EXPECT_EQ(stage.Doll->A, 200);
  }
}

TEST(UnscaledAnimationPlayerTest, PlaysWhileTheGameIsPausedAndRestartsLoopsAtZero) {
  for (const char* actor : {"{UnscaledAnimationPlayer: , ClipPlayer: {clip: idle.yaml}, Puppet: }",
                            "{ClipPlayer: {clip: idle.yaml}, UnscaledAnimationPlayer: , Puppet: }"}) {
    PlayerStage stage(actor);
    stage.Client->GetClock().SetTimeScale(0);
    stage.Pass(0.75);
    EXPECT_EQ(stage.State("idle").Time(), 0.75f);
    EXPECT_EQ(stage.Doll->A, 100);
    stage.Pass(0.75);
    // At 1.5 the clip is past its length of 1, and the loop restarts at exactly 0 instead of
    // carrying over 0.5.
    EXPECT_EQ(stage.State("idle").Time(), 0);

    stage.Client->GetClock().SetTimeScale(1);
    stage.Pass(0.25);
    const Ref<UnscaledAnimationPlayer> unscaled = stage.Actor->GetComponent<UnscaledAnimationPlayer>();
    unscaled->SetEnabled(false);
    stage.Pass(0.25);
    // The clip advanced by 0.25 once, not once for each component, and it stands still while the
    // unscaled player is disabled.
    EXPECT_EQ(stage.State("idle").Time(), 0.25f);
    unscaled->RestartAnimation();
    EXPECT_EQ(stage.State("idle").Time(), 0);
  }
}

TEST(RandomizeAnimationOffsetTest, PutsPlayersOutOfStepAndWarnsOfOnesWithoutTheClip) {
  PlayerStage stage(R"(
RandomizeAnimationOffset:
/Odd: {ClipPlayer: {clip: walk.yaml}}
/A: {ClipPlayer: {clip: idle.yaml}}
/B: {ClipPlayer: {clip: idle.yaml}})");
  std::vector<std::string> log;
  stage.Client->LogReceived.Subscribe(stage.Actor.Get(),
                                      [&](LogType, const std::string& text) { log.push_back(text); });
  stage.Pass(0);
  const auto timeOf = [&](const char* name) {
    return stage.Bone(name).GetComponent<ClipPlayer>()->DefaultState()->Time();
  };
  // The set is sorted and drops duplicates, so two elements mean two different times, both between
  // 0 and 1.
  EXPECT_THAT((std::set{timeOf("A"), timeOf("B")}), testing::ElementsAre(testing::Gt(0), testing::Lt(1)));
  EXPECT_THAT(log,
              testing::ElementsAre("[RandomizeAnimationOffset] Animation with name 'idle' not found, on: 'actor'"));
}

}  // namespace
}  // namespace game
