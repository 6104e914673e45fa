/*
 * Covers the data of a map and what a match makes of it: default settings, the number of players,
 * the entities built from blueprints, and edits to the stored levels and to the library of maps.
 * MapWith and Blueprints build the two inputs. Entities are created from both, while the editing
 * functions change the stored map or library in place.
 */
#include "simulation/sieges/zoziz.h"

#include <gmock/gmock.h>

#include "schemas/abilities.pb.h"
#include "schemas/factions.pb.h"
#include "schemas/units.pb.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/sieges/siege_behaviours.h"
#include "simulation/sieges/zoziz_settings.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;

core::Zoziz MapWith(std::initializer_list<core::Entity> entities) {
  core::Zoziz zoziz;
  zoziz.mutable_entitydata()->Assign(entities.begin(), entities.end());
  return zoziz;
}

EntityLibrary Blueprints(std::initializer_list<core::Entity> entities) {
  core::EntityLibrary stored;
  stored.mutable_sentities()->Assign(entities.begin(), entities.end());
  return EntityLibrary(stored);
}

TEST(ZozizSettings, AreAsUsualWhereTheMapSaysNothing) {
  core::ZozizSettings stored;
  // The battlefield reaches 5 beyond the deployment area's maximum radius: 38 + 5 = 43.
  EXPECT_EQ(ZozizSettings(stored).BattlefieldRadius(), 43);
  // This makes the area present but empty, and the defaults must hold for that as well as for an
  // absent one.
  stored.mutable_deploymentarea();
  for (const core::ZozizSettings& usual : {stored, ZozizSettings::CreateDefault()}) {
    const ZozizSettings settings(usual);
    EXPECT_EQ(settings.DeploymentArea().MaxAngle, 360 * Fixed::Deg2Rad);
    EXPECT_EQ(settings.DeploymentArea().Angle, 70 * Fixed::Deg2Rad);
    EXPECT_EQ(settings.DeploymentArea().MinRadius, 25);
    EXPECT_EQ(settings.DeploymentArea().MaxRadius, 38);
    EXPECT_EQ(settings.BattlefieldRadius(), 43);
  }
  EXPECT_TRUE(ZozizSettings::CreateDefault().deploymentarea().has_smaxangle());

  *stored.mutable_deploymentarea()->mutable_smaxradius() = ToStored(0);
  // A stored 0 is a value and doesn't fall back to 38, so 0 + 5 remains.
  EXPECT_EQ(ZozizSettings(stored).BattlefieldRadius(), 5);
}

TEST(Zoziz, NeedsAPlayerForEachSideOnTheMap) {
  EXPECT_EQ(
      GetMinimumPlayerCount(MapWith({StoredEntity("rock"), StoredEntity("tree", core::FactionMemberComponent())})), 1);
  // The highest faction decides, not how many there are: factions 0 and 2 need 3 players, because
  // factions count from 0.
  EXPECT_EQ(GetMinimumPlayerCount(MapWith({StoredEntity("gate", MemberOf(2)), StoredEntity("wall", MemberOf(0))})), 3);
  // A faction inherited from a blueprint doesn't count.
  EXPECT_EQ(GetMinimumPlayerCount(MapWith({StoredEntity("gate", InstanceOf("gate"))})), 1);
}

TEST(Zoziz, GivesEachMatchEntitiesOfItsOwn) {
  EntityLibrary library = Blueprints({StoredEntity("gate", Level(4))});
  core::Zoziz zoziz = MapWith({StoredEntity("left", InstanceOf("gate")), StoredEntity("right", InstanceOf("gate"))});
  EXPECT_EQ(GetAllZozizEntities(zoziz, &library).size(), 2);

  *zoziz.mutable_settings()->mutable_zozizbehaviours() = StoredEntity("rules", core::QuantumRushBehaviour());
  // The entity with the map's behaviours isn't part of the world. GetAllZozizEntities appends it
  // after the others, hence index 2 below.
  EXPECT_EQ(GetWorldZozizEntities(zoziz, &library).size(), 2);
  const auto entities = GetAllZozizEntities(zoziz, &library);
  ASSERT_EQ(entities.size(), 3);
  EXPECT_EQ(entities[0]->UID(), "left");
  EXPECT_EQ(GetRuntimeLevel(entities[0].get()), 4);
  EXPECT_TRUE(entities[2]->HasComponent<IZozizBehaviour>());

  SetRuntimeLevel(entities[0].get(), 9);
  // Writing the components puts level 9 into the entity's own stored form. If that form were
  // shared with the map or the blueprint, the next call would return 9 instead of 4.
  entities[0]->WriteComponents();
  EXPECT_EQ(GetRuntimeLevel(GetAllZozizEntities(zoziz, &library)[0].get()), 4);
}

TEST(Zoziz, LosesAllEntitiesWithAnId) {
  core::Zoziz zoziz = MapWith({StoredEntity("a"), StoredEntity("b"), StoredEntity("a"), StoredEntity("c")});
  // Both entities called "a" go, and the rest keep their order.
  RemoveEntity(&zoziz, "a");
  ASSERT_EQ(zoziz.entitydata_size(), 2);
  EXPECT_EQ(zoziz.entitydata(0).uid(), "b");
  EXPECT_EQ(zoziz.entitydata(1).uid(), "c");
}

/// All levels stored in the map: of its entities, their riders and the units that they spawn.
std::vector<int32_t> StoredLevels(const core::Zoziz& zoziz) {
  std::vector<int32_t> levels;
  for (const core::Entity& entity : zoziz.entitydata()) {
    for (const auto& packed : entity.scomponents()) {
      core::LevelComponent level;
      core::MountComponent mount;
      core::EntitySpawnerComponent spawner;
      // UnpackTo returns false for a message of another type, so a component adds to the list just
      // where its type matches. A level that was not set reads as 0.
      if (packed.UnpackTo(&level)) levels.push_back(level.slevel());
      if (packed.UnpackTo(&mount)) levels.push_back(mount.mountedentitylevel());
      if (!packed.UnpackTo(&spawner)) continue;
      for (const auto& wave : spawner.waves()) {
        for (const auto& spawn : wave.unitspawns()) levels.push_back(spawn.level());
      }
    }
  }
  return levels;
}

TEST(Zoziz, ChangesAllLevelsThatItStores) {
  const EntityLibrary library = Blueprints({StoredEntity("tower", Level(4)), StoredEntity("rock")});
  core::MountComponent mount;
  mount.set_mountedentitylevel(7);
  core::EntitySpawnerComponent spawner;
  spawner.add_waves()->add_unitspawns()->set_level(2);
  spawner.add_waves()->add_unitspawns();
  // The blueprint library has no "castle", and "rock" has no level. Neither "none" nor "unknown"
  // may gain one, so the lists below have five values for six entities.
  const core::Zoziz zoziz =
      MapWith({StoredEntity("own", InstanceOf("tower"), Level(2)), StoredEntity("shown", InstanceOf("tower")),
               StoredEntity("none", InstanceOf("rock")), StoredEntity("unknown", InstanceOf("castle")),
               StoredEntity("rider", mount), StoredEntity("gate", spawner)});

  core::Zoziz changed = zoziz;
  MultiplyLevelComponents(&changed, 3, library);
  // The entity "shown" has a level in its blueprint alone. It gets a component of its own that
  // counts from 1, not from the blueprint's 4, so it ends at 3 and not at 12.
  EXPECT_THAT(StoredLevels(changed), ElementsAre(6, 3, 21, 6, 0));
  changed = zoziz;
  MultiplyLevelComponents(&changed, 0, library);
  // Level components don't go below 1, but the levels of riders and spawned units may become 0.
  EXPECT_THAT(StoredLevels(changed), ElementsAre(1, 1, 0, 0, 0));
  changed = zoziz;
  SetLevelForLevelComponents(&changed, 5, library);
  // Setting also reaches the spawn whose level was missing, which multiplying left at 0.
  EXPECT_THAT(StoredLevels(changed), ElementsAre(5, 5, 5, 5, 5));
}

TEST(ZozizLibrary, FindsDeletesAndDuplicatesTheFirstMapWithAnId) {
  core::ZozizLibrary library;
  for (const auto* name : {"Harbour", "Castle", "Ruin"}) {
    core::Zoziz* zoziz = library.add_ssieges();
    // "Castle" and "Ruin" share the id "arena", so the tests can tell which of the two was picked.
    zoziz->set_uid(*name == 'H' ? "story" : "arena");
    zoziz->set_name(name);
  }
  const auto names = [&] {
    std::vector<std::string> all;
    for (const core::Zoziz& zoziz : library.ssieges()) all.push_back(zoziz.name());
    return all;
  };

  EXPECT_EQ(GetZoziz(library, "arena")->name(), "Castle");
  const core::Zoziz* copy = DuplicateZoziz(&library, "arena");
  // The copy is inserted in front of its original and gets a new id of 36 characters.
  EXPECT_THAT(names(), ElementsAre("Harbour", "Castle (Clone)", "Castle", "Ruin"));
  EXPECT_EQ(copy, &library.ssieges(1));
  EXPECT_EQ(copy->uid().size(), 36);

  // The copy no longer answers to "arena", so the first match is the original, and "Ruin" stays
  // although it has the same id.
  EXPECT_TRUE(DeleteZoziz(&library, "arena"));
  EXPECT_THAT(names(), ElementsAre("Harbour", "Castle (Clone)", "Ruin"));

  // Ids are compared with case. A failed search gives null or false and leaves the library as it
  // was.
  EXPECT_EQ(GetZoziz(library, "Arena"), nullptr);
  EXPECT_EQ(DuplicateZoziz(&library, "Arena"), nullptr);
  EXPECT_FALSE(DeleteZoziz(&library, "Arena"));
  EXPECT_EQ(library.ssieges_size(), 3);
}

}  // namespace
}  // namespace game
