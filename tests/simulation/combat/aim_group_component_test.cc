#include "simulation/combat/aim_group_component.h"

#include <gmock/gmock.h>

#include <set>

#include "simulation/abilities/status_effects.h"
#include "tests/simulation/combat/bombardment.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// The X positions of each group's members.
std::vector<std::string> Groups(const Battle& battle) {
  std::vector<std::string> groups;
  for (const Entity* entity : battle.ActiveEntities) {
    const auto* group = entity->TryGetComponent<AimGroupComponent>();
    if (!group) continue;
    const std::unique_ptr<Component> shown = group->Clone();
    std::string members;
    for (const std::string& id : static_cast<AimGroupComponent*>(shown.get())->MemberIDs()) {
      members += GetPosition(battle.ActiveEntities.Get(id)).X.ToString() + " ";
    }
    groups.push_back(members);
  }
  return groups;
}

TEST(AimGroup, HoldsNeighboursOfOneKindAndSide) {
  Bombardment battle;
  for (const int32_t x : {0, 6, 12, 19}) battle.PlaceCatapult({x, 0, 0});
  battle.Place("catapult", &battle.Defenders, {3, 0, 0});
  auto* other = Bombardment::Engine(battle.PlaceCatapult({9, 0, 0}));
  other->MutableStored()->mutable_saimgroupdata()->set_sgroupmask(2);
  battle.Wait(1);
  EXPECT_THAT(Groups(battle), ElementsAre("0 6 12 ", "19 ", "3 ", "9 "));
}

TEST(AimGroup, MergesAndFallsApart) {
  Bombardment battle;
  // Place them mid-frame, as players do.
  const auto place = [&](int32_t x) {
    Entity* catapult = nullptr;
    battle.Time.Record(battle.Time.CurrentTime() + Fixed(0.0625), [&] { catapult = battle.PlaceCatapult({x, 0, 0}); });
    battle.Wait(1);
    return catapult;
  };
  Entity* left = place(0);
  place(12);
  EXPECT_THAT(Groups(battle), ElementsAre("0 ", "12 "));

  Entity* middle = place(6);
  EXPECT_THAT(Groups(battle), ElementsAre("0 6 12 "));
  EXPECT_EQ(GetPosition(battle.GroupOf(middle)), Fixed3(6, 0, 0));
  EXPECT_EQ(battle.GroupOf(middle)->TryGetComponent<AimGroupComponent>()->GetDistance({6, 4, 0}), 3);

  middle->AddComponent<DeadComponent>();
  battle.Wait(1);
  EXPECT_THAT(Groups(battle), UnorderedElementsAre("0 ", "12 "));
  left->Dispose();
  battle.Wait(1);
  EXPECT_THAT(Groups(battle), ElementsAre("12 "));

  // At the end of a match, groups may be disposed before their engines.
  battle.ActiveEntities.Dispose();
  battle.Dead.Dispose();
}

TEST(AimGroup, AimsAtTheNearestPointWithinItsDistances) {
  Bombardment battle;
  Entity* catapult = battle.PlaceCatapult({100, 0, 0});
  battle.Wait(1);
  Entity* group = battle.GroupOf(catapult);
  for (const auto& [target, aim] : std::initializer_list<std::pair<Fixed3, Fixed3>>{
           {{100, 0, 0}, {100, 0, 8}},  // no direction, so it aims forward
           {{95, 0, 0}, {92, 0, 0}},
           {{100, 0, 20}, {100, 0, 20}},
           {{100, 0, -400}, {100, 0, -32}},
       }) {
    Bombardment::Aim(group, target);
    EXPECT_EQ(group->TryGetComponent<AimGroupComponent>()->DesiredTarget(), aim);
  }
}

TEST(AimGroup, KeepsItsTargetUntilItIsAimedAgain) {
  Bombardment battle;
  Entity* catapult = battle.PlaceCatapult({0, 0, 0});
  battle.Wait(1);
  Entity* entity = battle.GroupOf(catapult);
  const auto* group = entity->TryGetComponent<AimGroupComponent>();
  SetAim(entity, {0, 0, 20});
  EXPECT_EQ(group->DesiredTarget(), std::nullopt);

  Bombardment::Aim(entity, {0, 0, 20});
  SetAim(entity, {0, 0, 25});
  const auto copy = entity->FlattenedCopy("copy");
  const AimGroupComponent* shown = copy->TryGetComponent<AimGroupComponent>();
  for (const auto* each : {group, shown}) {
    EXPECT_TRUE(each->Fireing());
    EXPECT_EQ(each->DesiredTarget(), Fixed3(0, 0, 20));
  }

  StartAiming(entity);
  EXPECT_FALSE(group->Fireing());
  EXPECT_EQ(group->DesiredTarget(), std::nullopt);
}

/// The times at which stones were launched.
std::set<Fixed> Volleys(const Bombardment& battle) {
  std::set<Fixed> times;
  for (const ProjectileComponent* stone : battle.Stones) times.insert(stone->LaunchTime());
  return times;
}

TEST(AimGroup, FiresAsItsCooldownAndItsSlowestMemberAllow) {
  struct Case {
    Fixed cooldown, speedScale;
    std::set<Fixed> volleys;
  };
  for (const auto& [cooldown, speedScale, volleys] : std::initializer_list<Case>{
           {1, 1, {1, 2, Fixed(2.875), Fixed(3.75)}},
           {Fixed(0.5), 1, {1, Fixed(1.5), Fixed(1.875), Fixed(2.25), Fixed(2.625), 3, Fixed(3.375), Fixed(3.75)}},
           {1, 2, {1, 2, Fixed(2.875), Fixed(3.75)}},
           {1, Fixed(0.5), {1, Fixed(2.9375)}},
       }) {
    core::ZozizEngineComponent stored = Catapult();
    *stored.mutable_saimgroupdata()->mutable_scooldown() = ToStored(cooldown);
    Bombardment battle(stored);
    Entity* catapult = battle.PlaceCatapult({0, 0, 0});
    battle.PlaceCatapult({5, 0, 0})->AddComponent<SlowedComponent>([scale = speedScale](SlowedComponent* slowed) {
      *slowed->MutableStored()->mutable_sduration() = Levels({9});
      *slowed->MutableStored()->mutable_sspeedscale() = Levels({scale});
    });
    battle.RunUntil(1);
    Bombardment::Aim(battle.GroupOf(catapult), {0, 0, 20});
    battle.RunUntil(4);
    EXPECT_EQ(Volleys(battle), volleys) << cooldown.ToString() << " at " << speedScale.ToString();
  }
}

TEST(AimGroup, WaitsForItsStunnedMembers) {
  Bombardment battle;
  Entity* catapult = battle.PlaceCatapult({0, 0, 0});
  battle.PlaceCatapult({5, 0, 0})->AddComponent<StunnedComponent>([](StunnedComponent* stun) {
    *stun->MutableStored()->mutable_sduration() = Levels({2});  // the last stunned frame ends at 2.125
  });
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(catapult), {0, 0, 20});
  battle.RunUntil(7);
  EXPECT_THAT(Volleys(battle), ElementsAre(Fixed(5.125)));
}

TEST(AimGroup, PassesItsAimOn) {
  Bombardment battle;
  Entity* left = battle.PlaceCatapult({0, 0, 0});
  Entity* right = battle.PlaceCatapult({12, 0, 0});
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(right), {12, 0, 20});
  battle.RunUntil(2);

  // The left group takes over the right group's aim.
  Entity* middle = battle.PlaceCatapult({6, 0, 0});
  battle.Wait(Fixed(0.125));
  const auto* group = battle.GroupOf(left)->TryGetComponent<AimGroupComponent>();
  EXPECT_EQ(group->Size(), 3U);
  EXPECT_EQ(group->DesiredTarget(), Fixed3(12, 0, 20));
  EXPECT_EQ(group->RemainingCooldown(), Fixed(1.875));

  // After the split, both halves keep firing. A group that fires in its first frame deals no damage with that volley.
  battle.RunUntil(Fixed(3.875));
  middle->Dispose();
  battle.RunUntil(7);
  EXPECT_THAT(Volleys(battle), ElementsAre(1, 4, Fixed(6.875)));
  std::vector<Fixed> forces;
  for (const ProjectileComponent* stone : battle.Stones) forces.push_back(stone->DamagePower);
  EXPECT_THAT(forces, ElementsAre(60, 0, 0, 60, 60));
}

}  // namespace
}  // namespace game
