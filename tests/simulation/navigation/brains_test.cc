#include "simulation/navigation/brains.h"

#include <gmock/gmock.h>

#include "base/log.h"
#include "simulation/abilities/ability_units.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/animation_component.h"
#include "simulation/navigation/brain_components.h"
#include "tests/simulation/navigation/skirmish.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

core::AnimationData Loop(const char* name) {
  core::AnimationData clip = Clip(name, 1);
  clip.set_looping(true);
  return clip;
}

core::AnimationComponent FightClips() {
  core::AnimationComponent clips;
  for (const char* name : {"idle", "move", "stunned", "jump", "fly_up", "fly_down", "land"})
    *clips.add_animations() = Loop(name);
  *clips.add_animations() = Clip("attack", 1, {Fixed::Half});
  return clips;
}

/// A unit with animations and a navigation agent, which targets soldiers.
template <class Finder, class Weapon, class... Others>
core::Entity Fighter(const Weapon& weapon, const Others&... others) {
  core::NavigationAgentComponent legs;
  *legs.mutable_sspeed() = ToStored(4);
  core::FlockMemberComponent body;
  *body.mutable_sradius() = ToStored(Fixed::Half);
  *body.mutable_sweight() = ToStored(1);
  return StoredEntity("fighter", FightClips(), body, legs, weapon, Seeking<Finder>({Wish("BioComponent", 0)}),
                      others...);
}

template <class Finder = core::MeleeUnitTargetFinderComponent, class... Others>
core::Entity Knight(const Others&... others) {
  core::MeleeUnitComponent sword = Sword(2);
  sword.add_regularattackanimations("attack");
  *sword.mutable_sdamagepersecond() = Levels({10});
  sword.set_sexplosion("blow");
  *sword.mutable_sattack()->mutable_sdamageradius() = ToStored(Fixed::Half);
  sword.mutable_sattack()->set_falloff(core::NoFalloff);
  return Fighter<Finder>(sword, core::UnitBrainComponent(), others...);
}

core::Entity Archer(int32_t canHitCheckInterval) {
  core::RangedUnitComponent bow = Bow(15);
  bow.add_regularattackanimations("attack");
  bow.set_sprojectile("arrow");
  bow.mutable_sprojectiledata()->set_sexplosion("blow");
  core::UnitBrainComponent brain;
  brain.set_canhitcheckinterval(canHitCheckInterval);
  return Fighter<core::RangedUnitTargetFinderComponent>(bow, brain);
}

core::BoxColliderComponent Box(const Fixed3& size) {
  core::BoxColliderComponent box;
  *box.mutable_ssize() = ToStored(size);
  return box;
}

/// A battle that logs one attacker's clips, and when it starts and stops attacking.
struct Fight : Battle {
  Entity* Unit;
  std::vector<std::string> Deeds;

  explicit Fight(const core::Entity& fighter, const Fixed3& position = {})
      : Battle({fighter, StoredEntity("wall", Box({12, 4, 2}), core::NavigationBlockerComponent()),
                StoredEntity("soldier", Health(100), Body(Fixed::Half), core::BioComponent()), StoredEntity("blow"),
                StoredEntity("arrow"), StoredEntity("fence", Box({80, 1, 1}), Fence()),
                StoredEntity("barrier", Health(20), Box({80, 4, 1}), core::NavigationBlockerComponent())}),
        Unit(Place("fighter", &Attackers, position)) {
    Unit->TryGetComponent<AnimationComponent>()->AnimationChanged.Add<&Fight::OnAnimationChanged>(this);
    Component* brain = Unit->TryGetComponent(&component_type<ICombatBrainComponent>);
    ComponentAs<IObservable>(brain)->Changed.Add<&Fight::OnBrainChanged>(this);
  }
  Entity* PlaceSoldier(const Fixed3& position) { return Place("soldier", &Defenders, position); }

 private:
  static core::NavigationBlockerComponent Fence() {
    core::NavigationBlockerComponent fence;
    fence.set_jumpable(true);
    return fence;
  }
  void OnAnimationChanged(AnimationComponent* clips, const core::AnimationData*) {
    if (clips->CurrentAnimation()) Note(clips->CurrentAnimation()->identifier());
  }
  void OnBrainChanged(Component* brain) {
    Note(ComponentAs<ICombatBrainComponent>(brain)->IsAttacking() ? "fights" : "stops");
  }
  void Note(const std::string& deed) { Deeds.push_back(Time.CurrentTime().ToString() + " " + deed); }
};

core::StunnedComponent Stun(Fixed duration) {
  core::StunnedComponent stun;
  *stun.mutable_sduration() = Levels({duration});
  return stun;
}

TEST(Brains, UnitsWalkAroundWallsAndFight) {
  Fight fight(Knight(), {0, 0, -6});
  fight.Place("wall", nullptr, {0, 0, 0});
  Entity* soldier = fight.PlaceSoldier({0, 0, 6});
  fight.RunUntil(6);
  EXPECT_THAT(fight.Deeds, ElementsAre("0.25 move", "4.75 fights", "4.75 attack", "5.75 attack"));
  EXPECT_EQ(GetHealth(soldier), 90);
  soldier->AddComponent<DeadComponent>();
  fight.Deeds.clear();
  fight.RunUntil(8);
  EXPECT_THAT(fight.Deeds, ElementsAre("6.5 stops", "6.5 idle"));
}

TEST(Brains, UnitsTurnWhereTheyWalk) {
  Fight fight(Knight());
  fight.PlaceSoldier({20, 0, 0});
  std::vector<std::string> angles;
  for (const Fixed time : {Fixed(0.375), Fixed(0.5), Fixed(0.625), Fixed(3)}) {
    fight.RunUntil(time);
    angles.push_back((GetRotation(fight.Unit).Y * Fixed::Rad2Deg).ToString("0"));
  }
  EXPECT_THAT(angles, ElementsAre("0", "11", "21", "85"));
}

TEST(Brains, UnitsFollowTheirTargetWhenTheAttackIsOver) {
  Fight fight(Knight());
  Entity* soldier = fight.PlaceSoldier({0, 0, 2});
  fight.RunUntil(Fixed::Half);
  SetPosition(soldier, {0, 0, -8});
  fight.RunUntil(3);
  EXPECT_THAT(fight.Deeds,
              ElementsAre("0.25 fights", "0.25 attack", "1.125 stops", "1.125 move", "2.5 fights", "2.5 attack"));
}

TEST(Brains, UnitsDoNothingWhileTheyAreStunnedOrActivating) {
  Fight fight(Knight());
  Entity* soldier = fight.PlaceSoldier({0, 0, 2});
  fight.RunUntil(Fixed::Half);
  fight.Unit->AddComponent<StunnedComponent>()->MergeFrom(Stun(1));
  fight.RunUntil(Fixed(1.75));
  EXPECT_THAT(fight.Deeds,
              ElementsAre("0.25 fights", "0.25 attack", "0.5 stops", "0.5 stunned", "1.5 fights", "1.5 attack"));
  EXPECT_EQ(GetHealth(soldier), 100);

  core::ActivationDelayComponent delay;
  *delay.mutable_sactivationtime() = Levels({1});
  Fight late(Knight(delay, Stun(Fixed::Half)));
  late.PlaceSoldier({0, 0, 8});
  late.RunUntil(2);
  EXPECT_THAT(late.Deeds, ElementsAre("0.25 idle", "1.25 move"));
}

TEST(Brains, UnitsJumpOverLowWalls) {
  core::JumpComponent legs;
  *legs.mutable_sspeed() = ToStored(8);
  *legs.mutable_sheight() = ToStored(2);
  Fight fight(Knight(legs));
  fight.Place("fence", nullptr, {0, 0, 4});
  fight.PlaceSoldier({0, 0, 8});
  fight.RunUntil(Fixed(1.5));
  EXPECT_THAT(fight.Deeds, ElementsAre("0.25 move", "0.625 jump", "0.75 fly_up", "0.875 fly_down", "1.125 land",
                                       "1.25 move", "1.375 fights", "1.375 attack"));
}

TEST(Brains, UnitsBreakThroughWalls) {
  Fight fight(Knight<core::WallDestroyMeleeUnitTargetFinderComponent>());
  fight.Place("barrier", nullptr, {0, 0, 4});
  fight.PlaceSoldier({0, 0, 8});
  fight.RunUntil(6);
  EXPECT_THAT(fight.Deeds, ElementsAre("0.25 fights", "0.25 attack", "1.25 attack", "2 stops", "2 move", "3.375 fights",
                                       "3.375 attack", "4.375 attack", "5.25 attack"));
}

TEST(Brains, ArchersComeNearATargetThatNobodyCanWalkTo) {
  Fight fight(Archer(1), {0, 0, -30});
  fight.Place("wall", nullptr, {0, 0, 0});
  fight.PlaceSoldier({0, 5, 0})->AddComponent<MountedComponent>();
  fight.RunUntil(8);
  EXPECT_THAT(fight.Deeds, testing::Contains(testing::EndsWith("attack")));
}

TEST(Brains, ArchersAtTheFootOfATowerShootAtItInsteadOfItsRider) {
  Fight fight(Archer(1), {0, 0, Fixed(1.75)});
  fight.Place("wall", nullptr, {0, 0, 0});
  fight.PlaceSoldier({0, 3, 0})->AddComponent<MountedComponent>();
  fight.RunUntil(2);
  EXPECT_THAT(fight.Deeds, testing::Contains(testing::EndsWith("attack")));
}

TEST(Brains, ArchersDontShootAtARiderWhoIsOutOfReach) {
  Fight fight(Archer(1));
  for (const int32_t x : {-80, 0, 80}) fight.Place("fence", nullptr, {x, 0, 4});
  fight.PlaceSoldier({0, 5, 24})->AddComponent<MountedComponent>();
  fight.RunUntil(2);
  EXPECT_THAT(fight.Deeds, ElementsAre("0.25 move", testing::EndsWith("idle")));
}

TEST(Brains, ArchersTestTheirLineOfFireNowAndThen) {
  for (const auto& [interval, begin] :
       std::initializer_list<std::pair<int32_t, const char*>>{{-1, "1 attack"}, {1, "1 attack"}, {8, "1.25 attack"}}) {
    Fight fight(Archer(interval), {0, 0, -6});
    Entity* wall = fight.Place("wall", nullptr, {0, 0, 0});
    fight.PlaceSoldier({0, 0, 6});
    fight.RunUntil(1);
    wall->Dispose();
    fight.RunUntil(Fixed(1.5));
    EXPECT_THAT(fight.Deeds, ElementsAre("0.25 move", testing::_, begin));
  }
}

TEST(Brains, TriggerUnitsAttackWhoComesNear) {
  core::SpawnTriggerUnitComponent mine;
  mine.add_attackanimations("attack");
  *mine.mutable_striggerrange() = ToStored(4);
  *mine.mutable_schargeuptime() = ToStored(1);
  mine.set_sspawnentity("blow");
  mine.set_numberofattacks(1);
  Fight fight(Fighter<core::ProximityTargetFinderComponent>(mine, core::TriggerBrainComponent()));
  Entity* soldier = fight.PlaceSoldier({5, 0, 0});
  fight.RunUntil(1);
  SetPosition(soldier, {4, 0, 0});
  fight.RunUntil(Fixed(1.5));
  EXPECT_THAT(fight.Deeds, ElementsAre("0.25 idle", "1 fights", "1 attack"));
  EXPECT_EQ(GetRotation(fight.Unit), Fixed3::Zero);
}

TEST(Brains, UnitsWithoutLegsAreIdle) {
  Battle battle({StoredEntity("post", Sword(5), core::UnitBrainComponent(),
                              Seeking<core::ProximityTargetFinderComponent>({core::Target()}))});
  Entity* post = battle.Place("post", &battle.Attackers, {});
  battle.Place("post", &battle.Defenders, {1, 0, 0});
  battle.RunUntil(1);
  EXPECT_TRUE(post->TryGetComponent<IBrain>()->AllNodes().back()->IsRunning());
}

TEST(Brains, NeedATargetFinder) {
  for (const core::Entity& blueprint :
       {StoredEntity("unit", core::UnitBrainComponent()), StoredEntity("unit", core::TriggerBrainComponent()),
        StoredEntity("unit", core::TurretComponent())}) {
    Battle battle({blueprint});
    battle.Place("unit", &battle.Attackers, {});
    EXPECT_THAT([&] { battle.RunUntil(1); },
                testing::ThrowsMessage<std::runtime_error>("[UnitBrain] Entity '0-0' is missing a target-finder"));
  }
}

TEST(Brains, TellDevelopersWhatTheyAreDoing) {
  Fight fight(Knight());
  const auto* brain = fight.Unit->TryGetComponent<IBrain>();
  EXPECT_THAT(brain->AllNodes(), IsEmpty());
  fight.PlaceSoldier({0, 0, 8});
  fight.RunUntil(1);
  std::vector<std::string> nodes;
  for (const BaseNode* node : brain->AllNodes())
    nodes.push_back(node->Name() + std::string(node->IsRunning() ? "!" : ""));
  EXPECT_THAT(nodes,
              ElementsAre("Unit Brain!", "Voluntary Selector!", "Activating", "Stunned", "Standard Offence Sequence!",
                          "Find Target", "Move to Target!", "Attack Target", "Idle"));
}

TEST(Brains, ComplainWhenThereIsNothingTheyCanDo) {
  struct Lost final : BaseBrain {
    Lost(Entity* owner, Recorder* recorder) : BaseBrain("", owner, recorder, {}) { rootNode_ = &stunned_; }
  };
  std::vector<std::string> errors;
  const LogRedirect log([&](LogType, const std::string& text) { errors.push_back(text); });
  Fight fight(Knight());
  Lost brain(fight.Unit, &fight.Time);
  EXPECT_EQ(brain.Execute(), NodeResult::Failure);
  EXPECT_THAT(errors, ElementsAre("[Brain] No valid brain state found for 0! (0)"));
}

}  // namespace
}  // namespace game
