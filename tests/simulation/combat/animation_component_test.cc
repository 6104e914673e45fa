/*
 * Plays sample clips on a single unit and checks when their triggers fire, what restarts them, how
 * they follow the time scale and what a clone keeps. The fixture owns a recorder with fixed frames
 * and a unit registered with it. Each `Update` moves time on by a frame, and listeners on the
 * animation note the triggers fired and count the changes. Tests zero that count just before the
 * step they examine.
 */
#include "simulation/combat/animation_component.h"

#include <gmock/gmock.h>

#include "simulation/abilities/capabilities.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::Pair;
using testing::ThrowsMessage;

// `duration` is in seconds, but `triggers` are fractions of the clip: 0.5 in a clip of 0.25 s is
// due after 0.125 s.
core::AnimationData TriggeringClip(const std::string& name, Fixed duration, std::initializer_list<double> triggers) {
  core::AnimationData clip;
  clip.set_identifier(name);
  *clip.mutable_sduration() = ToStored(duration);
  for (const double time : triggers) *clip.add_triggers()->mutable_stime() = ToStored(Fixed(time));
  return clip;
}

core::AnimationComponent SampleClips() {
  core::AnimationComponent stored;
  *stored.add_animations() = TriggeringClip("attack", 1, {0, 0.5, 1});
  *stored.add_animations() = TriggeringClip("short", Fixed(0.0625), {0.5, 1});
  *stored.add_animations() = TriggeringClip("walk", Fixed(0.25), {0.1875, 0.625});
  // Indices follow the order of the additions, so 2 is "walk" here and 3 is "fall" below. A clip
  // inserted before them would shift both flags.
  stored.mutable_animations(2)->set_looping(true);
  *stored.add_animations() = TriggeringClip("fall", Fixed(0.25), {1});
  stored.mutable_animations(3)->set_clamp(true);
  return stored;
}

class Haste final : public TestComponent<Haste>, public ITimeModifier {
 public:
  // Scales what it is given, so the initial factor of 1 changes nothing until a test raises it.
  Fixed ModifyTimeScale(Fixed timeScale) const override { return timeScale * factor; }
  Fixed factor = 1;
};

/// A unit in a match with frames of 1/8 s. The next one begins at `START`.
class AnimationComponentTest : public testing::Test {
 protected:
  static constexpr Fixed START = Fixed::FromRaw(Fixed::ONE / 4);

  AnimationComponentTest() {
    RegisterTestComponent<Haste>();
    animation_ = unit_->TryGetComponent<AnimationComponent>();
    recorder_.Register(animation_);
    recorder_.Update();
    // The listeners come after the first frame, so nothing raised while setting up ends up in
    // `fired_` or `changes_`.
    animation_->TriggerFired.Add<&AnimationComponentTest::OnTrigger>(this);
    animation_->Changed.Add<&AnimationComponentTest::OnChanged>(this);
  }

  void OnTrigger(AnimationComponent*, const core::AnimationData*, const core::AnimationTrigger* trigger) {
    fired_.push_back(
        {static_cast<double>(ToFixed(trigger->stime())), static_cast<double>(recorder_.CurrentTime() - START)});
  }
  void OnChanged(Component*) { ++changes_; }

  // Declared before `unit_` and therefore destroyed after it: the registered component goes first.
  Recorder recorder_{Fixed(0.125)};
  std::unique_ptr<Entity> unit_ = std::make_unique<Entity>(StoredEntity("unit", SampleClips()));
  // Belongs to `unit_` and dangles once a test resets that.
  AnimationComponent* animation_;
  std::vector<std::pair<double, double>> fired_;  // the trigger's normalised time, and when it fired after START
  int changes_ = 0;
};

// Triggers are placed by their share of the progress made in a frame. "walk" starts at 0.03125 and
// is at 0.375 when the frame ends, so its trigger at 0.1875 is halfway: 0.03125 + 0.5 * 0.125 =
// 0.09375. The trigger at 0 of "attack" isn't expected to fire, and a duration of 0 still fires
// the others in order, 2^-24 s apart.
TEST_F(AnimationComponentTest, FiresTriggersAtTheirTime) {
  const struct {
    const char* clip;
    double playedAt;
    double duration;
    std::vector<std::pair<double, double>> fired;
    bool isPlayingAfterwards;
  } cases[] = {
      {"attack", 0, 1, {{0.5, 0.5}, {1, 1}}, false},
      {"attack", 0, 0.5, {{0.5, 0.25}, {1, 0.5}}, false},
      {"attack", 0, 0, {{0.5, 0x1p-24}, {1, 0x1p-23}}, false},
      // A clip started mid-frame: its trigger times are scaled by a whole frame, so one fires after the frame's end.
      {"short", 0.0625, 0.0625, {{0.5, 0.125}, {1, 0.1875}}, false},
      // The first trigger fires only in the first loop: later loops wrap mid-frame and skip past it.
      {"walk",
       0.03125,
       0.25,
       {{0.1875, 0.09375}, {0.625, 0.1875}, {0.625, 0.4375}, {0.625, 0.6875}, {0.625, 0.9375}, {0.625, 1.1875}},
       true},
      {"fall", 0, 0.25, {{1, 0.25}}, true},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.clip);
    SCOPED_TRACE(each.duration);
    fired_.clear();
    animation_->Stop();
    // Rewinding and running one frame brings every case back to where the constructor left off,
    // with the next frame at `START`.
    recorder_.ResetTime();
    recorder_.Update();
    const Fixed duration(each.duration);
    // Recording the start lets a clip begin inside a frame, which a direct call between two
    // updates couldn't do. `each` is captured by reference, which holds because the action runs
    // within this iteration.
    recorder_.Record(START + Fixed(each.playedAt),
                     [this, &each, duration] { PlayAnimationIn(unit_.get(), duration, each.clip, 0); });
    // Ten frames are 1.25 s, enough for five loops of "walk".
    for (int frame = 0; frame < 10; ++frame) recorder_.Update();
    EXPECT_THAT(fired_, ElementsAreArray(each.fired));
    EXPECT_EQ(IsPlayingAnimation(unit_.get(), each.clip), each.isPlayingAfterwards);
  }
}

TEST_F(AnimationComponentTest, RestartsOnlyWhatDoesNotLoop) {
  animation_->PlayAnimation("walk");
  recorder_.Update();
  changes_ = 0;
  animation_->PlayAnimation("walk");
  // Playing a looping clip again is no change, and its start stays a frame in the past.
  EXPECT_EQ(changes_, 0);
  EXPECT_EQ(animation_->StartTime(), START);

  animation_->PlayAnimation("attack");
  recorder_.Update();
  changes_ = 0;
  animation_->PlayAnimation("attack");
  EXPECT_EQ(changes_, 1);
  // Two frames have passed since `START`, one with "walk" and one with "attack", so the start is
  // that of the second call.
  EXPECT_EQ(animation_->StartTime(), START + Fixed(0.25));
  EXPECT_EQ(animation_->NormalizedTime(), 0);
}

TEST_F(AnimationComponentTest, FollowsTheTimeScaleInSteps) {
  auto* haste = unit_->AddComponent<Haste>();
  animation_->PlayAnimation("attack");
  changes_ = 0;
  // One raw unit below `SmallNumber`: a deviation this small must not count as a change of speed.
  haste->factor = 1 + Fixed::FromRaw(Fixed::SmallNumber.RawValue - 1);
  recorder_.Update();
  EXPECT_EQ(changes_, 0);
  EXPECT_EQ(animation_->NormalizedTime(), Fixed(0.125));
  haste->factor = 2;
  recorder_.Update();
  EXPECT_EQ(changes_, 1);
  // The second frame counts double: 0.125 + 2 * 0.125.
  EXPECT_EQ(animation_->NormalizedTime(), Fixed(0.375));
}

TEST_F(AnimationComponentTest, KeepsTheClipInACloneThatOutlivesIt) {
  animation_->PlayAnimation("fall", Fixed(0.5));
  const auto clone = animation_->Clone();
  // Destroys the original component, so from here on only the clone may be used.
  unit_.reset();
  const auto& snapshot = static_cast<const AnimationComponent&>(*clone);
  EXPECT_TRUE(snapshot.IsPlaying("fall"));
  EXPECT_EQ(snapshot.StartTime(), START);
  EXPECT_EQ(snapshot.AlternativeBlend(), Fixed(0.5));
  EXPECT_EQ(snapshot.FinalSpeed(), 1);
}

TEST_F(AnimationComponentTest, RefusesWhatItCannotPlay) {
  animation_->PlayAnimation("attack");
  EXPECT_THAT([&] { animation_->PlayAnimation("dance"); },
              ThrowsMessage<std::runtime_error>("Animation with id dance not found."));
  // The failed call must leave the running clip alone.
  EXPECT_TRUE(animation_->IsPlaying("attack"));

  Entity stone("stone");
  EXPECT_THAT([&] { PlayAnimation(&stone, "attack"); },
              ThrowsMessage<std::runtime_error>("[AnimationComponent] Unable to play animation: Entity 'stone' doesn't "
                                                "have a 'AnimationComponent'"));
}

}  // namespace
}  // namespace game
