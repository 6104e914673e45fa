/*
 * Checks that the parts of the game data fit together, and that stored documents are read whole or
 * refused. Game gives a complete set in which CheckGameData finds nothing. CheckAfter makes such a
 * set anew, applies one change and returns the findings as texts, so each case in the large table
 * shows what a single mistake leads to. The texts are compared exactly and in order, which makes
 * the table the place to adapt when a check gets another wording or place.
 */
#include "master_data/game_data.h"

#include <gmock/gmock.h>

#include "simulation/configuration/document.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

/// Complete game data without findings, built around the duel.
GameData Game() {
  const Duel duel;
  GameData data;
  data.game = duel.Rules;
  core::BotSettings* bots = data.game.mutable_botsettings();
  // Empty entries are enough here, since the defaults of their fields cause no findings. The lists
  // themselves may not be empty: clearing the rarities is one of the cases below.
  bots->add_difficultytiers();
  bots->add_raritysettings();
  core::BotEloTier* tier = bots->add_elotiers();
  data.entities = duel.Blueprints;
  *data.entities.add_sentities() = Deployable(StoredEntity("pylon", core::PylonComponent()), 1, 1);
  // Gives the pool two units for each of the four slots, which is what an army needs. Their
  // positions matter for the cases below: archers at 0 and 1, kings at 2 and 3, catapults at 4 and
  // 5, pylons at 6 and 7. A unit added by a case thus has index 8.
  for (const std::string unit : {"archer", "king", "catapult", "pylon"}) {
    *data.entities.add_sentities() = StoredEntity(unit + "2", InstanceOf(unit));
    *data.entities.add_sentities() = StoredEntity(unit + "3", InstanceOf(unit));
    tier->add_sunitpool(unit + "2");
    tier->add_sunitpool(unit + "3");
  }
  *data.sieges.add_ssieges() = duel.Map;
  // The battles below name this uid as their map, and many of the expected findings contain it.
  data.sieges.mutable_ssieges(0)->set_uid("meadow");
  data.sieges.mutable_ssieges(0)->mutable_settings()->mutable_deploymentarea();
  *data.objectives.add_objectivesets() = duel.Objectives;
  core::ZozizData battle;
  battle.set_uid("first");
  battle.set_szozizid("meadow");
  battle.set_sobjectiveid("duel");
  *data.campaigns.add_pvecampaigns()->add_difficulties()->add_sieges()->mutable_gamedata() = battle;
  // The same battle serves the campaign and the arena. The campaign already holds its copy, so
  // changing the uid here affects only the arena's.
  battle.set_uid("second");
  *data.campaigns.add_pvparenas()->add_sieges() = battle;
  data.alliance.set_membercountwidgetincrement(10);
  data.alliance.add_badges();
  data.alliance.add_locations("EU");
  data.alliance.add_requiredscorewidgetsteps(0);
  // Calling the mutable accessor is enough to make the message present, even with all its fields
  // unset.
  data.qualityProfiles.mutable_androiddefault();
  return data;
}

/// The findings after the change. Errors begin with "!".
std::vector<std::string> CheckAfter(const std::function<void(GameData*)>& change) {
  // Each change gets data of its own, so the cases can't influence each other and their order
  // doesn't matter.
  GameData data = Game();
  change(&data);
  std::vector<std::string> problems;
  for (const DataFinding& finding : CheckGameData(data)) {
    problems.push_back((finding.IsError ? "!" : "") + finding.Text);
  }
  return problems;
}

// Findings that are errors stand next to others that aren't, and one change may cause several.
// When a new check also strikes the unchanged data, the first case fails and most of the others
// with it, so look at that one first.
TEST(GameData, FitsTogether) {
  struct Case {
    std::function<void(GameData*)> change;
    std::vector<std::string> problems;
  };
  // It has no target time on purpose; that is the finding in its case.
  core::ObjectiveTime endless;
  // These components and the helpers below are captured by reference. That works because the
  // changes run inside this loop, while the variables still exist.
  core::PlayerUnitSpawnerComponent spawner;
  spawner.set_sunitid("dragon");
  // Fills in the entity that the blueprint "egg" leaves open in its case.
  core::SpawnOnDeathComponent blast;
  blast.set_sentity("blast");
  // A multiplier of 2 is more than the whole cooldown, which would be 1.
  core::QuantumRushBehaviour rush;
  *rush.mutable_sdeploymentmultiplier() = ToStored(2);
  const auto step = [](GameData* data) {
    return data->campaigns.mutable_pvecampaigns(0)->mutable_difficulties(0)->mutable_sieges(0);
  };
  const auto tier = [](GameData* data) { return data->game.mutable_botsettings()->mutable_elotiers(0); };
  const auto map = [](GameData* data) { return data->sieges.mutable_ssieges(0); };
  // Most cases add or clear one thing and expect just the findings that follow from it. Where an
  // id comes twice, the text tells which one counts, and that differs: for maps and objectives it
  // is the other one, for something that stands on a map the new one.
  for (const auto& [change, problems] : {
           // Without a change there must be nothing to find. The other cases rest on this, or
           // their lists would hold more than their own findings.
           Case{[](GameData*) {}, {}},
           Case{[](GameData* data) { data->game.clear_sframeduration(); },
                {"!game: sFrameDuration: is no part of a second, so a match would get nowhere"}},
           Case{[](GameData* data) { data->game.mutable_botsettings()->clear_raritysettings(); },
                {"!game: botSettings.raritySettings: has none for the rarity of 'archer2'"}},
           Case{[&](GameData* data) { tier(data)->add_sunitpool("dragon"); },
                {"game: botSettings.eloTiers[0].sUnitPool[8]: names 'dragon', which isn't there"}},
           Case{[&](GameData* data) { tier(data)->set_sunitpool(3, "king2"); },
                {"!game: botSettings.eloTiers[0].sUnitPool[3]: names 'king2' again, but an army can't have it twice",
                 "!game: botSettings.eloTiers[0].sUnitPool: needs 2 heroes for an army of NoHouse, but has 1"}},
           Case{[&](GameData* data) {
                  *data->entities.add_sentities() = StoredEntity("egg", core::SpawnOnDeathComponent());
                  *data->entities.add_sentities() = StoredEntity("bomb", InstanceOf("egg"), blast);
                  // "egg" spawns something on death but doesn't say what; "bomb" is built on it
                  // and does. The unfinished blueprint is therefore no mistake in itself, only its
                  // place in the pool is.
                  tier(data)->add_sunitpool("egg");
                },
                {"!game: botSettings.eloTiers[0].sUnitPool[8]: names 'egg', which is only there to build others on"}},
           Case{[](GameData* data) { *data->entities.add_sentities() = StoredEntity("stone"); },
                {"entities: 'stone': has the id of another one"}},
           Case{[](GameData* data) { *data->sieges.add_ssieges() = data->sieges.ssieges(0); },
                {"sieges: 'meadow': has the id of another one, which counts instead"}},
           Case{[](GameData* data) { *data->objectives.add_objectivesets() = data->objectives.objectivesets(0); },
                {"objectives: 'duel': has the id of another one, which counts instead"}},
           Case{[](GameData* data) { *data->objectives.add_objectivesets() = StoredEntity("wait", Health(1)); },
                {"objectives: 'wait': has a Game.Core.HealthComponent, which is no objective"}},
           Case{
               [&](GameData* data) { *map(data)->add_entitydata() = OnSide("ditch", "moat", 0, {}); },
               {"!sieges: 'meadow': 'ditch', Game.Core.InstanceComponent.sBlueprint: names 'moat', which isn't there"}},
           Case{[&](GameData* data) { *map(data)->add_entitydata() = StoredEntity("gate"); },
                {"sieges: 'meadow': 'gate': has the id of another one, which will stand there instead"}},
           Case{[&](GameData* data) {
                  // Each wall is 50 wide and stands 25 to one side of the middle, so together they
                  // reach from -50 to 50, and they are 100 deep. No room is left for the
                  // navigation grid to find the cells it looks for, and its exception comes back
                  // as a finding.
                  core::BoxColliderComponent half;
                  *half.mutable_ssize() = ToStored(Fixed3(50, 2, 100));
                  *map(data)->add_entitydata() = OnSide("west", "wall", 0, {-25, 0, 0}, half);
                  *map(data)->add_entitydata() = OnSide("east", "wall", 0, {25, 0, 0}, half);
                },
                {"!sieges: 'meadow': can't be played: [NavigationGrid] Unable to find pattern of cells that matches "
                 "the given validator"}},
           Case{[&](GameData* data) { *map(data)->add_entitydata() = StoredEntity("trap", spawner); },
                {"sieges: 'meadow': 'trap', Game.Core.PlayerUnitSpawnerComponent.sUnitId: names 'dragon', which "
                 "isn't there",
                 "!sieges: 'meadow': 'trap', Game.Core.PlayerUnitSpawnerComponent.sUnitId: names nothing that has a "
                 "preview"}},
           Case{[&](GameData* data) {
                  *data->entities.add_sentities() = StoredEntity("third", MemberOf(2));
                  *map(data)->add_entitydata() = StoredEntity("ally", InstanceOf("third"));
                },
                {"!sieges: 'meadow': 'ally': is on side 2, which the map has no player for"}},
           Case{[&](GameData* data) {
                  *map(data)->mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", rush);
                },
                {"sieges: 'meadow': 'rules', Game.Core.QuantumRushBehaviour.sDeploymentMultiplier: takes more than "
                 "the whole cooldown"}},
           Case{[&](GameData* data) { *data->objectives.add_objectivesets() = StoredEntity("wait", endless); },
                {"objectives: 'wait', Game.Core.ObjectiveTime.STargetTime: is missing, so nobody ever reaches it"}},
           Case{[&](GameData* data) { step(data)->mutable_gamedata()->set_szozizid("moon"); },
                {"!campaigns: campaign 0, difficulties[0], sieges[0], gameData.sZozizID: names 'moon', which isn't "
                 "there"}},
           Case{[](GameData* data) {
                  // The map exists, so the name isn't the problem. In an arena two players meet,
                  // and only one of them might be a tester.
                  auto* arena = data->campaigns.mutable_pvparenas(0)->mutable_sieges(0);
                  (*arena->mutable_szozizvariations())["tester"] = "meadow";
                },
                {"campaigns: arena 0, sieges[0].sZozizVariations: would give two players of one match different "
                 "maps"}},
           Case{[](GameData* data) { data->keys.add_keys()->set_id("gold"); },
                {"keys: 'gold': comes from several places; where it doesn't come from has to be negative"}},
           Case{[](GameData* data) {
                  // Both packs are given an amount, so that only the mistakes meant here are
                  // found. This one lacks the name of a product.
                  dtos::store::HCInAppPurchase gems;
                  gems.set_id("gems");
                  gems.set_hcamount(1);
                  *data->store.add_hardcurrencypacks() = gems;
                  dtos::store::SCInAppPurchase* gold = data->store.add_softcurrencypacks();
                  // The id is the same as that of the pack of hard currency, which shows that ids
                  // have to differ across both kinds of goods. The missing price of this pack is
                  // the third finding.
                  gold->set_id("gems");
                  gold->set_scamount(1);
                },
                {"!store: 'gems'.id: needs a product of that name, or nobody can pay for it",
                 "!store: 'gems'.id: is that of other goods as well", "!store: 'gems'.hcCost: is missing"}},
           Case{[](GameData* data) {
                  core::GachaKey* key = data->keys.add_keys();
                  // Negative numbers say that the key comes from no arena and no event. The
                  // campaign stays at 0 and is the only source left; otherwise the finding about
                  // several places, as for 'gold' above, would come as well.
                  key->set_arena(-1);
                  key->set_event(-1);
                  key->set_catalystchance(core::GachaKey::Low);
                  // No unit of the campaign is Epic, so the promise can't be kept.
                  key->add_unitrewards()->set_rarity(core::Epic);
                },
                {"keys: ''.unitRewards: promises Epic units, but there are none where it comes from",
                 "keys: ''.catalystChance: promises catalysts, but a new player has no hero who needs one"}},
           Case{[](GameData* data) {
                  // The rewards from this offset on are those that repeat. With a single reward
                  // the offset may only be 0; at 1 the part that repeats is empty.
                  data->loginRewards.set_rewardcycleoffset(1);
                  data->loginRewards.add_loginrewards()->set_keytype(core::Omega);
                },
                {"!loginrewards: rewardCycleOffset: leaves no reward that could come again",
                 "!loginrewards: day 1.keyType: is a type that no campaign or arena has"}},
           Case{[](GameData* data) {
                  // Clearing everything brings one finding for each field that Game sets. The
                  // steps are then filled again, but falling from 200 to 0, so that their order is
                  // found and not their absence.
                  data->alliance.Clear();
                  for (const int score : {200, 0}) data->alliance.add_requiredscorewidgetsteps(score);
                },
                {"!alliance: memberCountWidgetIncrement: is missing, so the choices would never end",
                 "!alliance: badges: is empty, so nobody could found an alliance",
                 "!alliance: locations: is empty, so nobody could found an alliance",
                 "!alliance: requiredScoreWidgetSteps: aren't in ascending order"}},
           Case{[](GameData* data) { data->scheduledEvents.add_events()->set_start_datetime("2019-6-1 18:00"); },
                {"scheduledEvents: ''.event_id: names '0', which isn't there",
                 "scheduledEvents: ''.start_datetime: is no time such as '2019-06-01 18:00:00'",
                 "scheduledEvents: ''.duration_hours: is missing, so the event never runs"}},
       }) {
    // A finding too many, too few or in another place fails the case, and so does a changed "!".
    EXPECT_EQ(CheckAfter(change), problems);
  }
}

// A document has to be refused when it is cut or of another kind, but not when a later version
// added a field. Such a field is ignored and isn't written out again, as the last comparison
// shows.
TEST(GameData, IsReadOnlyFromWholeDocuments) {
  const GameData data = Game();
  // Comparing serialised bytes covers all the fields at once, without naming them.
  const std::string bytes = data.campaigns.SerializeAsString();
  EXPECT_EQ(ReadDocument<core::CampaignLibrary>("campaigns", bytes).SerializeAsString(), bytes);
  const auto isDamaged =
      ThrowsMessage<std::runtime_error>("The document 'campaigns' is damaged: it holds no game.core.CampaignLibrary");
  // The first text lacks its last byte. The other two are intact documents of other types, so it
  // isn't enough that the bytes can be parsed somehow.
  for (const std::string& damaged :
       {bytes.substr(0, bytes.size() - 1), data.entities.SerializeAsString(), data.sieges.SerializeAsString()}) {
    EXPECT_THAT([&] { ReadDocument<core::CampaignLibrary>("campaigns", damaged); }, isDamaged);
  }
  // A field of a later version.
  EXPECT_EQ(ReadDocument<core::CampaignLibrary>("campaigns", bytes + "\x7A\x01x").SerializeAsString(), bytes);
}

}  // namespace
}  // namespace game
