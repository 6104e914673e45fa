/*
 * Covers what a player may put into a match and when: the units left in the army, cooldowns,
 * placement of squads, previews, and which armies are accepted at all. The fixture supplies a
 * running match and its player 0, and most tests call the faction directly, while some send
 * commands to see how the match treats a refusal. Time passes through Play or SimulateFrame, and
 * the cooldowns are measured against that clock.
 */
#include "simulation/match/player_faction.h"

#include <gmock/gmock.h>

#include "simulation/abilities/cooldown_modifiers.h"
#include "simulation/match/playable_army.h"
#include "simulation/match/preview_components.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

constexpr Fixed3 FRONT = {0, 0, -30};

class PlayerFactionTest : public testing::Test {
 protected:
  /// The entities in the scene that were spawned from the blueprint.
  std::vector<Entity*> Find(const std::string& blueprint) const {
    std::vector<Entity*> found;
    for (Entity* entity : *match->ActiveEntities()) {
      if (GetOriginalEntityUID(entity) == blueprint) found.push_back(entity);
    }
    return found;
  }
  // Names the unit or power that each preview in the scene stands for, in scene order.
  std::vector<std::string> Previews() const {
    std::vector<std::string> previews;
    for (const Entity* entity : *match->ActiveEntities()) {
      if (const auto* info = entity->TryGetComponent<PreviewInfoComponent>()) previews.push_back(info->IsPreviewFor());
    }
    return previews;
  }

  Duel duel;
  // The order of these members matters: the match is built from the duel, and the player belongs
  // to the match. A test that builds a new match has to fetch the player again, because the old
  // pointer dies with the old match.
  std::unique_ptr<GameModel> match = duel.Build();
  PlayerFaction* player = match->GetPlayerFaction(0);
};

TEST_F(PlayerFactionTest, DeploysEachUnitAsOftenAsTheArmyHasIt) {
  EXPECT_THAT(player->DeployableUnits(), ElementsAre("swordsman", "archer", "king", "catapult"));
  EXPECT_THAT(player->DeployablePowers(), ElementsAre("rain"));
  // The army holds three swordsmen. Each deployment blocks the other units too, for 2 seconds, so
  // the archer has to wait and the loop ends at 3 * 2 = 6 seconds, the time in the message below.
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(player->CanDeploy("swordsman", match->CurrentTime()));
    player->Deploy("swordsman", FRONT);
    EXPECT_FALSE(player->CanDeploy("archer", match->CurrentTime()));
    Play(match.get(), match->CurrentTime() + 2);
  }
  EXPECT_THAT(player->DeployableUnits(), ElementsAre("archer", "king", "catapult"));
  // No waiting helps once the unit is used up.
  EXPECT_FALSE(player->CanDeploy("swordsman", Fixed::MaxValue));
  EXPECT_THAT([&] { player->Deploy("swordsman", FRONT); },
              ThrowsMessage<std::runtime_error>("[PlayerFaction] Unable to deploy entity: 'swordsman' at time '6.00', "
                                                "either still cooling down or not in the army"));
  // The refused fourth deployment must not have spawned anything.
  EXPECT_EQ(Find("swordsman").size(), 3);
}

TEST_F(PlayerFactionTest, GivesPowersACooldownOfTheirOwn) {
  player->Deploy("swordsman", FRONT);
  player->Deploy("rain", {5, 0, 5});
  EXPECT_EQ(GetPosition(Find("rain")[0]), Fixed3(5, 0, 5));
  // The power waits 10 seconds on its own, while the units share the 2 seconds started by the
  // swordsman.
  EXPECT_EQ(player->GetNextDeploymentTime("rain"), 10);
  EXPECT_EQ(player->GetNextDeploymentTime("archer"), 2);
  EXPECT_TRUE(player->CanDeploy("rain", 10));

  // Loading the army anew makes the power available at once, but the running cooldown of the units
  // stays.
  player->LoadArmy(duel.Players[0].army());
  EXPECT_TRUE(player->CanDeploy("rain", 0));
  EXPECT_FALSE(player->CanDeploy("archer", 0));
}

TEST_F(PlayerFactionTest, PutsSquadsAroundTheirPointInTheZone) {
  struct Watcher {
    void OnEntityDeployed(const std::string& id, const Fixed3& position) {
      deployed = id + " " + position.ToString("0.#");
    }
    std::string deployed;
  } watcher;
  player->EntityDeployed.Add<&Watcher::OnEntityDeployed>(&watcher);
  // The point lies outside the zone and above the ground. The event reports it unchanged, while
  // the squad is placed at the nearby border of the zone, at height 0.
  player->Deploy("archer", {40, 7, 0});
  EXPECT_EQ(watcher.deployed, "archer (40, 7, 0)");

  const std::vector<Entity*> squad = Find("archer");
  ASSERT_EQ(squad.size(), 3);
  // The second of the three archers stands in the middle, so its position is taken as that of the
  // squad.
  const Fixed3 center = GetPosition(squad[1]);
  EXPECT_LT((center - Fixed3(38, 0, 0)).Magnitude(), 1);
  for (const Entity* archer : squad) {
    EXPECT_EQ(GetRotation(archer), GetRotation(squad[0]));
    EXPECT_EQ(GetFaction(archer), player);
    EXPECT_EQ(GetRuntimeLevel(archer), 1);
  }
  // The squad's formation is rotated too, so its line is perpendicular to the direction to the centre.
  const Fixed3 line = GetPosition(squad[2]) - GetPosition(squad[0]);
  // The outer two archers stand 2 apart. Rotation in fixed-point numbers is not exact, hence the
  // tolerance.
  EXPECT_LT(Fixed::Abs(line.Magnitude() - 2), Fixed::SmallNumber);
  EXPECT_LT(Fixed::Abs(Fixed3::Dot(line, center.Normalized())), Fixed(0.05));
}

TEST_F(PlayerFactionTest, ChangesTheRunningCooldownOfUnitsWithEachModifier) {
  const StaticCooldownMultiplier half(Fixed::Half), quarter(Fixed(0.25));
  // Adding and removing a modifier while nothing cools down must not create a waiting time.
  player->RegisterCooldownModifier(&half);
  player->UnRegisterCooldownModifier(&half);
  EXPECT_TRUE(player->CanDeploy("king", 0));

  player->Deploy("king", FRONT);
  player->Deploy("rain", FRONT);
  player->RegisterCooldownModifier(&half);
  // The king's cooldown of 8 seconds is halved to 4, and the power keeps its 10.
  EXPECT_EQ(player->NextUnitDeploymentTime(), 4);
  EXPECT_EQ(player->GetNextDeploymentTime("rain"), 10);
  Play(match.get(), 2);
  // This modifier was never registered, so removing it must change nothing. Otherwise the time
  // checked below would be off.
  player->UnRegisterCooldownModifier(&quarter);
  player->UnRegisterCooldownModifier(&half);
  // At time 2 there were 2 seconds left. Without the halving they become 4 again, and 2 + 4 = 6:
  // the part that has already passed is not recalculated.
  EXPECT_EQ(player->NextUnitDeploymentTime(), 6);

  player->RegisterCooldownModifier(&half);
  player->RegisterCooldownModifier(&quarter);
  // Modifiers multiply: 8 * 0.5 * 0.25 = 1.
  EXPECT_EQ(player->AddAllModifiers(8), 1);
}

TEST_F(PlayerFactionTest, ShowsOnePreviewForEachUnitAndPower) {
  player->Preview("archer", {0, 0, -100});
  // A second preview of the same unit takes the place of the first, so the archer appears once in
  // the list below.
  player->Preview("archer", FRONT);
  player->Preview("swordsman", {0, 0, -100});
  player->Preview("rain", {1, 0, 2});
  EXPECT_THAT(Previews(), ElementsAre("archer", "swordsman", "rain"));
  // The rain was previewed last, which leaves the swordsman second to last among the members.
  const Entity* swordsman = match->ActiveEntities()->Members()[match->ActiveEntities()->Members().size() - 2];
  EXPECT_EQ(GetGraphic(swordsman), "ghost");
  // The requested point was far behind the zone. The preview is moved into it, so it shows a place
  // where the unit can really go.
  EXPECT_TRUE(player->DeployArea.IsInDeployArea(GetPosition(swordsman).XZ()));
  EXPECT_EQ(GetFaction(swordsman), nullptr);

  player->RemovePreview("swordsman");
  // Deploying a unit removes the previews of other units as well, here the archer's. The preview
  // of a power remains until that power is deployed.
  player->Deploy("king", FRONT);
  EXPECT_THAT(Previews(), ElementsAre("rain"));
  player->Deploy("rain", FRONT);
  EXPECT_THAT(Previews(), IsEmpty());
}

TEST_F(PlayerFactionTest, RefusesADeploymentIntoAFullZone) {
  *duel.Map.mutable_settings()->mutable_deploymentarea()->mutable_smaxradius() = ToStored(25);
  // The smaller zone takes effect only in a newly built match.
  match = duel.Build();
  player = match->GetPlayerFaction(0);
  EXPECT_THAT([&] { player->Deploy("archer", FRONT); },
              ThrowsMessage<NoDeploySpaceError>(HasSubstr("[DeploymentArea] Unable to find space to deploy")));

  core::GameInputFrame input;
  Add(&input, InputOf<GameCommand>(0, {At<core::DeployCommand>("archer", FRONT)}));
  // The same refusal arrives here as a command. The match must survive it, spawn nothing and leave
  // the archer ready, without a cooldown.
  match->SimulateFrame(&input);
  match->SimulateFrame();
  EXPECT_THAT(Find("archer"), IsEmpty());
  EXPECT_TRUE(player->CanDeploy("archer", 0));
}

TEST_F(PlayerFactionTest, RepeatsAFailedSearchOnlyWhenItMaySucceed) {
  core::BoxColliderComponent rock;
  *rock.mutable_ssize() = ToStored(Fixed3(200, 2, 200));
  *duel.Blueprints.add_sentities() = StoredEntity("rock", rock, core::NavigationBlockerComponent());
  *duel.Blueprints.add_sentities() = Deployable(StoredEntity("giant", Body(60)), 1, 1);
  // The giant is too big for the zone, while the swordsman still fits. This separates a lack of
  // room for one size from a full zone.
  duel.Players[0] = Duel::Player("player0", {"giant", "swordsman"});
  match = duel.Build();
  player = match->GetPlayerFaction(0);

  const int64_t searches = match->Navigation()->Grid().SearchCount();
  for (int32_t x = 0; x < 10; ++x) {
    core::GameInputFrame input;
    Add(&input, InputOf(0, std::vector(10, At<core::DeployCommand>("giant", {x, 0, -30}))));
    match->SimulateFrame(&input);
  }
  // Ten frames ask for the giant at ten different points, and yet there is a single search: its
  // failure is remembered and answers the later requests.
  EXPECT_EQ(match->Navigation()->Grid().SearchCount(), searches + 1);
  // The giant's failure must not be applied to a smaller unit.
  EXPECT_TRUE(player->HasRoomFor("swordsman", FRONT));

  // The rock covers the whole zone, so room found earlier must not be taken for granted after it
  // appears.
  Entity* obstacle = match->Scene()->Spawn("rock", [](Entity* entity) { SetPosition(entity, {}); });
  EXPECT_FALSE(player->HasRoomFor("swordsman", FRONT));
  // Once the obstacle is gone, the remembered failure has to be forgotten, or the zone would stay
  // closed for good.
  obstacle->Dispose();
  EXPECT_TRUE(player->HasRoomFor("swordsman", FRONT));
}

TEST(PlayerFaction, TakesOnlyArmiesThatCanBePlayed) {
  // The error is a part of the expected message, and the level goes to the first unit of the army.
  struct Case {
    std::vector<const char*> army;
    const char* error;
    int32_t level = 1;
  };
  Duel duel;
  core::SingularityPylonComponent pylon;
  *pylon.mutable_scooldownreduction() = Levels({1});
  *duel.Blueprints.add_sentities() = StoredEntity("idea", pylon);
  *duel.Blueprints.add_sentities() = StoredEntity("deed", InstanceOf("idea"), core::SingularityPylonComponent());
  // The egg has no pylon of its own. The message expected for it names a component of the entity
  // it spawns on death, so the check has to follow such references.
  core::SpawnOnDeathComponent hatch;
  hatch.set_sentity("idea");
  *duel.Blueprints.add_sentities() = StoredEntity("egg", hatch, core::InventoryUnitComponent());
  hatch.set_sentity("deed");
  *duel.Blueprints.add_sentities() = StoredEntity("shell", InstanceOf("egg"), hatch);
  // The oversized army consists of equal, empty ids, so its size has to be checked before its
  // units, or another error would come first. Powers and entities without an owner are refused
  // just like unknown names.
  for (const Case& each :
       {Case{{"archer", "archer"}, "Army contains duplicate unit (archer) in army"},
        Case{{"dragon"}, "'dragon', which is no known unit"}, Case{{"rain"}, "'rain', which is no known unit"},
        Case{{"gate"}, "'gate', which no player can own"}, Case{{"arrow"}, "'arrow', which no player can own"},
        Case{{"archer"}, "'archer' at level -1", -1}, Case{{"archer"}, "'archer' at level 2147483647", INT32_MAX},
        Case{std::vector<const char*>(PlayerFaction::MAX_ARMY_SIZE + 1, ""), "Army contains more than"},
        Case{{"egg"}, "Game.Core.SingularityPylonComponent.sCooldownReduction"}}) {
    duel.Players[0].clear_army();
    for (const char* unit : each.army) duel.Players[0].mutable_army()->add_units()->set_id(unit);
    duel.Players[0].mutable_army()->mutable_units(0)->set_level(each.level);
    EXPECT_THAT([&] { duel.Build(); }, ThrowsMessage<std::runtime_error>(HasSubstr(each.error)));
  }

  duel.Players[0].clear_army();
  // An empty army is accepted, and its player counts as out of units from the start.
  EXPECT_TRUE(duel.Build()->GetPlayerFaction(0)->OutOfUnits());
}

TEST(PlayableArmy, KnowsTheLevelsOfUnitsAndTheirPowers) {
  const Duel duel;
  const EntityLibrary library(duel.Blueprints);
  core::PlayableArmy army;
  // The dragon is missing from the library, and it stands last so that the units before it can be
  // found first.
  for (const auto& [id, level] : {std::pair("archer", 2), {"king", 3}, {"dragon", 4}}) {
    army.add_units()->set_id(id);
    army.mutable_units()->rbegin()->set_level(level);
  }
  EXPECT_THAT(GetUnitIds(army), ElementsAre("archer", "king", "dragon"));
  EXPECT_EQ(GetLevel(army, "king", library), 3);
  // The rain is no unit of the army but a power of the king, so it has his level.
  EXPECT_EQ(GetLevel(army, "rain", library), 3);
  // A unit's own id is enough to find its level, even if the library does not know it.
  EXPECT_EQ(GetLevel(army, "dragon", library), 4);
  // The wall matches neither a unit nor a power, so the search goes on to the dragon and fails
  // there.
  EXPECT_THAT(
      [&] { GetLevel(army, "wall", library); },
      ThrowsMessage<std::runtime_error>("[PlayableArmy] Entity (dragon) in army is not known in entity-lookup"));
  army.mutable_units()->RemoveLast();
  // With known units only, an entity that does not belong to the army gives -1 instead of an
  // error.
  EXPECT_EQ(GetLevel(army, "wall", library), -1);
}

}  // namespace
}  // namespace game
