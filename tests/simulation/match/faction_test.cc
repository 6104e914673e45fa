/*
 * Checks that factions, their opponents and their collider sets stay in step with the entities
 * that join, change sides or leave. Deploy puts an entity into the match: SetFaction first, then
 * registration in the scene, and last the scene is handed to the FactionMemberComponent. Test
 * components and watchers write what they are told to one shared log, heard, so that a test can
 * check the order of notifications across several objects. Tests clear the log after their setup,
 * so that it holds just the step under test.
 */
#include "simulation/match/faction.h"

#include <gmock/gmock.h>

#include "simulation/abilities/status_effects.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/turret_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/faction_member_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Shared by all tests in this file, so the fixture's constructor empties it of what an earlier
// test left.
std::vector<std::string> heard;

// A collider that is merely counted, so its geometric answers are placeholders without meaning.
class Block final : public TestComponent<Block>, public ICollider3D {
 public:
  // Answers the collider interface with the owner that the component already knows.
  Entity* Owner() const override { return Component::Owner(); }
  Fixed3 FindClosestPoint(const Fixed3& point) override { return point; }
  bool Contains(const Fixed3&) override { return false; }
  RayHit3D Raycast(const Ray3D&) override { return {}; }
  AABox GetBoundingBox() override { return {}; }
  bool IsOverlapping(const AABox&) override { return false; }
};

class Recruit final : public TestComponent<Recruit>, public IFactionObserver, public IGameResultInteractor {
 public:
  void SetFaction(game::Faction* faction) override {
    // The base class must still receive the faction, since this override replaces its method. Null
    // means that the entity no longer serves anyone.
    IFactionObserver::SetFaction(faction);
    heard.push_back("soldier serves " + (faction ? std::to_string(faction->Identifier()) : "nobody"));
  }
  void GameEnded(const core::MatchResult&) override { heard.push_back("soldier rests"); }
};

/// Logs each entity that joins or leaves a set, with the entity's faction id at that moment.
struct FactionWatcher {
  FactionWatcher(std::string watched, IReadOnlyEntitySet* set) : name(std::move(watched)) {
    set->EntityAdded.Add<&FactionWatcher::OnAdded>(this);
    set->EntityRemoved.Add<&FactionWatcher::OnRemoved>(this);
  }
  void OnAdded(IReadOnlyEntitySet*, Entity* entity) { Write("gain", entity); }
  void OnRemoved(IReadOnlyEntitySet*, Entity* entity) { Write("lose", entity); }
  void Write(const std::string& what, const Entity* entity) const {
    // The id is read while the event is being raised, which reveals whether the entity still had
    // its old faction or already the new one.
    heard.push_back(name + " " + what + " one of " + std::to_string(GetFactionIdentifier(entity)));
  }
  std::string name;
};

class FactionTest : public testing::Test {
 protected:
  FactionTest() {
    RegisterTestComponent<Block>();
    RegisterTestComponent<Recruit>();
    for (Faction* faction : {&red, &blue, &neutral}) {
      // Opposition is entered separately for both directions, so the three factions need six
      // calls. Neutral opposes red and blue just as they oppose each other.
      for (Faction* other : {&red, &blue, &neutral}) {
        if (other != faction) faction->AddOpposingFaction(other);
      }
    }
    heard.clear();
  }

  /// Adds the entity as a match would.
  void Deploy(Entity* entity, Faction* faction) {
    // SetFaction gives the entity its FactionMemberComponent, which the last line of this method
    // dereferences unchecked.
    SetFaction(entity, faction);
    scene.Register(entity);
    entity->TryGetComponent<FactionMemberComponent>()->SetSceneEntities(&scene);
  }

  EntitySet scene{false};
  Faction red{0, false};
  // The flag marks blue as a debug faction, which is what allows it to call DebugWin.
  Faction blue{1, true};
  Faction neutral{FactionMemberComponent::NEUTRAL_FACTION_ID, false};
  Entity unit{"unit"};
};

TEST_F(FactionTest, TellsInOrderThatAUnitChangesSidesAndLeaves) {
  struct Listener {
    void OnFactionChanged(Faction* faction) { heard.push_back("changed to " + std::to_string(faction->Identifier())); }
    void OnChanged(Component*) { heard.push_back("changed"); }
  } listener;
  unit.AddComponent<Recruit>();
  Deploy(&unit, &red);
  auto* member = unit.TryGetComponent<FactionMemberComponent>();
  member->FactionChanged.Add<&Listener::OnFactionChanged>(&listener);
  member->Changed.Add<&Listener::OnChanged>(&listener);
  // A Faction is itself a set of its members, so it can be watched like the set of its opponents.
  const FactionWatcher reds("reds", &red), blues("blues", &blue);
  const FactionWatcher againstRed("reds' opponents", red.OpposingFactionMembers());
  const FactionWatcher againstBlue("blues' opponents", blue.OpposingFactionMembers());
  heard.clear();

  // The unit leaves the old sets while its id is still 0 and joins the new ones with id 1, the
  // opponents' set first in both cases. Only then do its components hear of it, and the events of
  // the member component come last.
  SetFaction(&unit, &blue);
  EXPECT_THAT(heard, ElementsAre("blues' opponents lose one of 0", "reds lose one of 0",  //
                                 "reds' opponents gain one of 1", "blues gain one of 1",  //
                                 "soldier serves 1", "changed to 1", "changed"));

  heard.clear();
  SetFaction(&unit, &blue);
  EXPECT_THAT(heard, IsEmpty());

  // A component added later is told the current faction at once, so it need not wait for the next
  // change.
  unit.AddComponent<Recruit>();
  EXPECT_THAT(heard, ElementsAre("soldier serves 1"));

  heard.clear();
  // The sets let go of the unit while it still has id 1, and the soldier is not told that it
  // serves nobody.
  scene.Unregister(&unit);
  EXPECT_THAT(heard, ElementsAre("reds' opponents lose one of 1", "blues lose one of 1"));
}

TEST_F(FactionTest, LosesWhoLeavesTheMatch) {
  Entity comrade("comrade");
  Deploy(&unit, &red);
  Deploy(&comrade, &red);

  // Leaving the scene takes the unit out of both sets, but it keeps its faction.
  scene.Unregister(&unit);
  EXPECT_THAT(red.Members(), ElementsAre(&comrade));
  EXPECT_THAT(blue.OpposingFactionMembers()->Members(), ElementsAre(&comrade));
  EXPECT_EQ(GetFaction(&unit), &red);

  // A unit that has left can be deployed again for the other side, and leaving must work a second
  // time.
  Deploy(&unit, &blue);
  scene.Unregister(&unit);
  EXPECT_THAT(blue.Members(), IsEmpty());

  // Disposal alone also ends membership, without a call to Unregister.
  comrade.Dispose();
  EXPECT_THAT(red.Members(), IsEmpty());
}

TEST_F(FactionTest, KnowsTheCollidersOfBothSides) {
  const auto counts = [this] {
    // The order is red's own, red's opposing, blue's own, blue's opposing.
    return std::vector{red.Colliders().Count(), red.OpposingColliders().Count(), blue.Colliders().Count(),
                       blue.OpposingColliders().Count()};
  };
  unit.AddComponent<Block>();
  Deploy(&unit, &red);
  EXPECT_THAT(counts(), ElementsAre(1, 0, 0, 1));
  // A collider added after deployment is picked up as well, on both sides of the account.
  unit.AddComponent<Block>();
  EXPECT_THAT(counts(), ElementsAre(2, 0, 0, 2));
  // Both colliders move with the unit: red now opposes two and has none, and blue the reverse.
  SetFaction(&unit, &blue);
  EXPECT_THAT(counts(), ElementsAre(0, 2, 2, 0));
  scene.Unregister(&unit);
  EXPECT_THAT(counts(), ElementsAre(0, 0, 0, 0));
}

TEST_F(FactionTest, IsNamedByItsMembers) {
  Entity rock("rock");
  EXPECT_EQ(GetFactionIdentifier(&rock), FactionMemberComponent::UNKNOWN_FACTION_ID);
  // The rock has no faction to pass on, so the unit does not even get a member component.
  InheritFaction(&unit, &rock);
  EXPECT_FALSE(unit.HasComponent<FactionMemberComponent>());

  SetFaction(&unit, &neutral);
  // Membership of the neutral faction is stored as an empty message that takes no bytes.
  EXPECT_EQ(unit.TryGetComponent<FactionMemberComponent>()->StoredForm().ByteSizeLong(), 0);
  EXPECT_TRUE(IsFriendly(&unit, FactionMemberComponent::NEUTRAL_FACTION_ID));
  // A neutral unit is an opponent of an entity without a faction. Once the unit has no faction
  // either, both have the same unknown id and count as friendly.
  EXPECT_TRUE(IsOpponent(&unit, &rock));

  SetFaction(&unit, nullptr);
  EXPECT_EQ(GetFactionIdentifier(&unit), FactionMemberComponent::UNKNOWN_FACTION_ID);
  EXPECT_TRUE(IsFriendly(&unit, &rock));
  EXPECT_THAT(neutral.Members(), IsEmpty());

  // Only the faction id is serialised; joining the faction is the match's job.
  SetFaction(&unit, &blue);
  // Without this the copy would not know of blue, because it is made from the stored form.
  unit.WriteComponents();
  const auto copy = unit.Copy();
  EXPECT_EQ(GetFactionIdentifier(copy.get()), 1);
  EXPECT_EQ(GetFaction(copy.get()), nullptr);
}

TEST_F(FactionTest, IsOpposedByItsFrenziedMembers) {
  Entity comrade("comrade");
  Deploy(&unit, &red);
  Deploy(&comrade, &red);
  EXPECT_FALSE(IsOpponent(&unit, &comrade));
  unit.AddComponent<FrenziedComponent>();
  // The relation is not symmetric: the frenzied unit regards its comrade as an opponent, but the
  // comrade does not regard it as one.
  EXPECT_TRUE(IsOpponent(&unit, &comrade));
  EXPECT_FALSE(IsOpponent(&comrade, &unit));
}

TEST_F(FactionTest, CountsUnitsButNoTurrets) {
  Deploy(&unit, &red);
  // Membership alone is not enough: an entity without a unit component does not count as a unit.
  EXPECT_FALSE(red.HasUnitsInScene());
  auto* turret = unit.AddComponent<TurretComponent>();
  EXPECT_FALSE(red.HasUnitsInScene());
  // The turret is removed first, so that the result below depends on the melee component alone.
  unit.DestroyComponent(turret);
  unit.AddComponent<MeleeUnitComponent>();
  EXPECT_TRUE(red.HasUnitsInScene());
}

TEST_F(FactionTest, WinsByCommandOnlyForDebugging) {
  // red was created without the debug flag. The call throws before it changes anything, so red has
  // not won afterwards.
  EXPECT_THAT([this] { red.DebugWin(); },
              ThrowsMessage<std::runtime_error>("[Faction] Only debug factions are allowed to use 'DebugWin'"));
  EXPECT_FALSE(red.Won());
  blue.DebugWin();
  EXPECT_TRUE(blue.Won());
  // Giving up needs no debug faction.
  red.Forfeit();
  EXPECT_TRUE(red.Lost());
}

TEST_F(FactionTest, TellsItsMembersThatTheMatchEnded) {
  unit.AddComponent<Recruit>();
  Deploy(&unit, &red);
  heard.clear();
  // A faction tells its own members only, so the soldier of red hears nothing from blue.
  blue.GameEnded(core::MatchResult());
  EXPECT_THAT(heard, IsEmpty());
  red.GameEnded(core::MatchResult());
  EXPECT_THAT(heard, ElementsAre("soldier rests"));
}

}  // namespace
}  // namespace game
