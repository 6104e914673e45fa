/*
 * Drives a single unit through a jump with a recorder that advances half a second per update. The
 * fixture builds the unit with its clips and jump times, and each test starts a jump and counts
 * updates until it ends. Refused jumps are checked by their messages.
 */
#include "simulation/navigation/jump_component.h"

#include <gmock/gmock.h>

#include "simulation/combat/animation_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ThrowsMessage;

class JumpComponentTest : public testing::Test {
 protected:
  JumpComponentTest() {
    for (const char* clip : {"jump", "fly_up", "fly_down", "land"}) {
      core::AnimationData* stored = animation_->MutableStored()->add_animations();
      stored->set_identifier(clip);
      stored->set_looping(true);
    }
    core::JumpComponent* stored = jump_->MutableStored();
    *stored->mutable_schargetime() = ToStored(Fixed(1));
    *stored->mutable_slandtime() = ToStored(Fixed(1));
    *stored->mutable_sspeed() = ToStored(Fixed(2));
    *stored->mutable_sheight() = ToStored(Fixed(5));
    // The stored values are filled in before the components are registered and updated for the
    // first time.
    recorder_.Register(animation_);
    recorder_.Register(jump_);
    recorder_.Update();
  }

  // The order of these members matters: the components are created on the unit, so it must exist
  // first, and the recorder is destroyed before the unit whose components it was given.
  Entity unit_{"unit"};
  AnimationComponent* animation_ = unit_.AddComponent<AnimationComponent>();
  JumpComponent* jump_ = unit_.AddComponent<JumpComponent>();
  Recorder recorder_{Fixed::Half};
};

// Crouching takes 1 second, so the second update already shows the take-off. Four units at speed 2
// take 2 seconds, or four updates of one unit each, and landing takes two more. The eighth update
// ends the jump.
TEST_F(JumpComponentTest, CrouchesFliesAndLands) {
  SetPosition(&unit_, {10, 0, 0});
  Jump(&unit_, {14, 0});
  const struct {
    const char* clip;
    Fixed x;
    double height;
  } frames[] = {
      {"jump", 10, 0},        {"fly_up", 10, 0}, {"fly_up", 11, 4.00}, {"fly_down", 12, 4.90},
      {"fly_down", 13, 3.00}, {"land", 14, 0},   {"land", 14, 0},
  };
  for (const auto& [clip, x, height] : frames) {
    recorder_.Update();
    const Fixed3 position = GetPosition(&unit_);
    EXPECT_TRUE(IsJumping(&unit_));
    EXPECT_EQ(animation_->CurrentAnimation()->identifier(), clip);
    EXPECT_EQ(position.X, x);
    EXPECT_NEAR(double(position.Y), height, 0.01);
    EXPECT_NEAR(double(GetForward(&unit_).X), 1, 0.01);
  }
  recorder_.Update();
  EXPECT_FALSE(IsJumping(&unit_));
  EXPECT_TRUE(IsGrounded(&unit_));
}

// Without a distance there is no flight: two updates of crouching and two of landing make four.
TEST_F(JumpComponentTest, EndsOnTheSpotToo) {
  Jump(&unit_, {0, 0});
  for (int i = 0; i < 4; ++i) recorder_.Update();
  EXPECT_FALSE(IsJumping(&unit_));
}

TEST_F(JumpComponentTest, RefusesWhatCantJumpNow) {
  Jump(&unit_, {4, 0});
  EXPECT_THAT(
      [&] {
        Jump(&unit_, {8, 0});
      },
      ThrowsMessage<std::runtime_error>("[JumpComponent] Unable to jump: Allready jumping"));
  Entity wall("wall");
  EXPECT_THAT(
      [&] {
        Jump(&wall, {8, 0});
      },
      ThrowsMessage<std::runtime_error>(
          "[JumpingComponent] Entity 'wall' is unable to jump as it doesn't have a 'JumpComponent'"));
}

}  // namespace
}  // namespace game
