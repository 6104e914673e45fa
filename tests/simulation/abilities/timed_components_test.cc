#include "simulation/abilities/timed_components.h"

#include <gmock/gmock.h>
#include <google/protobuf/empty.pb.h>

#include "simulation/abilities/stat_modifiers.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/components.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

using testing::ElementsAre;

core::StunnedComponent Stun(Fixed duration) {
  core::StunnedComponent stored;
  *stored.mutable_sduration() = Levels({duration});
  return stored;
}

class Fuse final : public ComponentOf<Fuse, google::protobuf::Empty, ExpiringComponent> {
 public:
  Fixed duration;
  bool removesItself = false;
  std::vector<Fixed> ends;

  Fixed Duration() const override { return duration; }

 private:
  void OnExpired() override {
    ends.push_back(Recorder()->CurrentTime());
    if (removesItself) Owner()->DestroyComponent(this);
  }
};

TEST(ExpiringComponent, EndsOnceAndAtTheExactTime) {
  RegisterTestComponent<Fuse>();
  struct Case {
    std::optional<Fixed> hitTime;  // if unset, the component is added between two frames, at time 1
    Fixed duration;
    Fixed end;
    bool removesItself = false;
  };
  const Case cases[] = {
      {std::nullopt, 0, 1},
      {std::nullopt, Fixed(0.5), Fixed(1.5)},
      {std::nullopt, Fixed(1.125), Fixed(2.125)},
      {Fixed(1.25), 0, Fixed(1.25)},
      {Fixed(1.25), Fixed(0.125), Fixed(1.375)},
      {Fixed(1.25), Fixed(0.5), Fixed(1.75)},  // two consecutive updates both schedule the expiry
      {Fixed(1.25), 3, Fixed(4.25)},
      {Fixed(1.25), 3, Fixed(4.25), true},  // as when the unit's death removes the effect that killed it
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.end.ToString());
    UnitInMatch match;
    Fuse* fuse = nullptr;
    const auto add = [&] {
      fuse = match.unit.AddComponent<Fuse>([&](Fuse* added) {
        added->duration = each.duration;
        added->removesItself = each.removesItself;
      });
    };
    if (each.hitTime) {
      match.timeline.Record(*each.hitTime, add);
    } else {
      add();
    }
    match.timeline.Update();
    match.RunUntil(each.end);
    EXPECT_FALSE(match.unit.HasComponent<ExpiringComponent>());
    match.RunUntil(6);
    EXPECT_THAT(fuse->ends, ElementsAre(each.end));
  }
}

TEST(ExpiringComponent, ProgressesFromItsStartToItsEnd) {
  UnitInMatch match;
  const auto* stun = match.Add<StunnedComponent>(Stun(2));
  EXPECT_EQ(stun->GetProgress(2), 0);
  match.timeline.Update();
  const std::pair<Fixed, Fixed> cases[] = {{0, Fixed(-0.5)}, {1, 0}, {2, Fixed(0.5)}, {3, 1}, {9, 1}};
  for (const auto& [time, progress] : cases) EXPECT_EQ(stun->GetProgress(time), progress) << time.ToString();
  EXPECT_EQ(StunnedComponent().GetProgress(1), 1);  // zero duration
}

TEST(StatusEffect, TakesThePlaceOfTheOlderOneOfItsKind) {
  UnitInMatch match;
  core::SlowedComponent slow;
  *slow.mutable_sduration() = Levels({9});
  match.Add<SlowedComponent>(slow);
  const auto* older = match.Add<StunnedComponent>(Stun(Fixed(0.4)));
  // By then the older stun's expiry is already scheduled.
  match.timeline.Record(Fixed(1.25), [&] { match.Add<StunnedComponent>(Stun(1)); });
  match.RunUntil(2);
  EXPECT_EQ(older->Owner(), nullptr);
  EXPECT_TRUE(IsStunned(&match.unit));
  EXPECT_TRUE(IsSlowed(&match.unit));
  match.RunUntil(Fixed(2.5));
  EXPECT_FALSE(IsStunned(&match.unit));
  EXPECT_TRUE(IsSlowed(&match.unit));

  match.Add<StunnedComponent>(Stun(9));
  match.RunUntil(3);
  match.Add<StunnedComponent>(Stun(1));
  match.RunUntil(5);
  EXPECT_FALSE(IsStunned(&match.unit));  // also if the older one would last longer
}

TEST(StatusEffect, ClonesGoOnWhereThoseOfModifiersBeginAgain) {
  UnitInMatch match;
  core::DamageModifierComponent modifier;
  modifier.set_limitedtime(true);
  *modifier.mutable_sduration() = Levels({2, 4});
  core::StunnedComponent stun;
  *stun.mutable_sduration() = Levels({2, 4});
  const auto effectClone = [&] {
    const Component* effect = match.Add<StunnedComponent>(stun, 2);
    match.timeline.Update();
    return effect->Clone();
  }();
  EXPECT_EQ(static_cast<StunnedComponent&>(*effectClone).GetProgress(3), Fixed(0.5));
  const auto modifierClone = [&] {
    const Component* added = match.Add<DamageModifierComponent>(modifier, 2);
    match.timeline.Update();
    return added->Clone();
  }();
  EXPECT_EQ(static_cast<DamageModifierComponent&>(*modifierClone).GetTimeRemaining(3), 4);
}

}  // namespace
}  // namespace game
