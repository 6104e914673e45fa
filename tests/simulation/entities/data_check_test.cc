#include "simulation/entities/data_check.h"

#include <gmock/gmock.h>

#include "schemas/abilities.pb.h"
#include "schemas/navigation.pb.h"
#include "schemas/units.pb.h"
#include "schemas/weapons.pb.h"
#include "simulation/entities/entity_library.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// The findings for these blueprints. Errors start with "!".
std::vector<std::string> Check(std::initializer_list<core::Entity> blueprints) {
  EntitySet library(false);
  std::vector<std::unique_ptr<Entity>> entities;
  for (const core::Entity& stored : blueprints) {
    entities.push_back(std::make_unique<Entity>(stored));
    entities.back()->SetEntityLibrary(&library);
    library.Register(entities.back().get());
  }
  DataCheck check("entities", &library);
  check.CheckReferences();
  check.CheckEntities();
  std::vector<std::string> problems;
  for (const DataFinding& finding : check.Findings()) problems.push_back((finding.IsError ? "!" : "") + finding.Text);
  return problems;
}

core::AnimationComponent Clips(std::initializer_list<const char*> names) {
  core::AnimationComponent clips;
  for (const char* name : names) *clips.add_animations() = Clip(name, 1);
  return clips;
}

core::JumpComponent Legs(Fixed speed) {
  core::JumpComponent legs;
  *legs.mutable_sspeed() = ToStored(speed);
  return legs;
}

core::RangedUnitComponent Bow(const std::string& projectile, const std::string& explosion) {
  core::RangedUnitComponent bow;
  bow.add_regularattackanimations("shoot");
  bow.set_sprojectile(projectile);
  bow.mutable_sprojectiledata()->set_sexplosion(explosion);
  *bow.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(3);
  return bow;
}

TEST(DataCheck, FindsWhatAMatchCouldNotSurvive) {
  const auto jumps = Clips({"jump", "fly_up", "fly_down", "land"});
  core::ResurrectingComponent phoenix;
  phoenix.set_sentity("unit");
  core::ResurrectingComponent lazarus = phoenix;
  lazarus.add_scomponentstoremove("Game.Core.ResurrectingComponent");
  phoenix.add_scomponentstoremove("Game.Core.Resurrecting");
  core::SpawnOnDeathComponent mayfly;
  mayfly.set_sentity("unit");
  core::DpsDynamoComponent dynamo;
  *dynamo.mutable_stimeperboost() = Levels({2, 0});
  core::EntitySpawnerComponent spring;
  *spring.add_waves()->mutable_stime() = ToStored(0);
  spring.mutable_waves(0)->add_unitspawns()->set_sunitid("unit");
  core::AddComponentOnHitComponent gift;
  *gift.mutable_svalue() = AnyUtils::Create(core::StunnedComponent());
  core::AddComponentOnHitComponent burden;
  *burden.mutable_svalue() = AnyUtils::Create(core::UnitBrainComponent());
  core::HealthLeechComponent leech;
  leech.set_scomponentfilter("Game.Core.Helth");
  core::MeleeUnitComponent sword;
  sword.add_regularattackanimations("shoot");
  sword.set_sexplosion("blast");
  core::HeroComponent hero;
  hero.add_spowers("");
  hero.add_spowers("arrow");
  struct Case {
    core::Entity unit;
    std::vector<std::string> problems;
  };
  for (const auto& [unit, problems] : std::initializer_list<Case>{
           {StoredEntity("unit", jumps, Legs(3)), {}},
           {StoredEntity("unit", jumps, Legs(0)), {"!entities: 'unit', Game.Core.JumpComponent.sSpeed: is zero"}},
           {StoredEntity("unit", jumps, core::NavigationAgentComponent(), Legs(3)), {}},
           {StoredEntity("unit", jumps, Legs(3), core::NavigationAgentComponent()),
            {"entities: 'unit', Game.Core.JumpComponent: stands before the NavigationAgentComponent, which would push "
             "it "
             "off walls in mid-jump"}},
           {StoredEntity("unit", Clips({"jump", "fly_up", "fly_down"}), Legs(3)),
            {"!entities: 'unit', Game.Core.JumpComponent: needs the animation 'land'"}},
           {StoredEntity("unit", Clips({"shoot"}), Bow("arrow", "blast")), {}},
           {StoredEntity("unit", Clips({"shoot"}), Bow("arrow", "")),
            {"!entities: 'unit', Game.Core.RangedUnitComponent.sProjectileData.sExplosion: is missing"}},
           {StoredEntity("unit", Clips({"shoot"}), Bow("bolt", "")),
            {"!entities: 'unit', Game.Core.RangedUnitComponent.sProjectile: names 'bolt', which isn't there"}},
           {StoredEntity("unit", core::TriggerBrainComponent()),
            {"!entities: 'unit', Game.Core.TriggerBrainComponent: needs a target finder"}},
           {StoredEntity("unit", core::ProximityTargetFinderComponent()),
            {"!entities: 'unit', Game.Core.ProximityTargetFinderComponent: needs an attack"}},
           {StoredEntity("unit", Clips({"shoot"}), Bow("arrow", "blast"), sword),
            {"entities: 'unit', Game.Core.MeleeUnitComponent: is a second attack, and is never used"}},
           {StoredEntity("unit", dynamo),
            {"!entities: 'unit', Game.Core.DpsDynamoComponent.sTimePerBoost: isn't positive"}},
           {StoredEntity("unit", spring), {"!entities: 'unit': spawns itself without end"}},
           {StoredEntity("unit", gift), {}},
           {StoredEntity("unit", burden),
            {"!entities: 'unit', Game.Core.AddComponentOnHitComponent.sValue, Game.Core.UnitBrainComponent: needs a "
             "target finder"}},
           {StoredEntity("unit", leech),
            {"entities: 'unit', Game.Core.HealthLeechComponent.sComponentFilter: names 'Game.Core.Helth', which no "
             "component is"}},
           {StoredEntity("unit", hero),
            {"!entities: 'unit', Game.Core.HeroComponent.sPowers: names 'arrow', which is no power"}},
           {StoredEntity("unit", core::HealOnAreaComponent()),
            {"entities: 'unit', Game.Core.HealOnAreaComponent: needs an AreaTargetterComponent, or it finds nobody"}},
           {StoredEntity("unit", core::HealOnAreaComponent(), core::AreaTargetterComponent()), {}},
           {StoredEntity("unit", lazarus), {}},
           {StoredEntity("unit", phoenix),
            {"entities: 'unit', Game.Core.ResurrectingComponent.sComponentsToRemove[0]: names "
             "'Game.Core.Resurrecting', which no component is",
             "!entities: 'unit', Game.Core.ResurrectingComponent.sTime: lets it return without end in one moment"}},
           {StoredEntity("unit", mayfly), {}},
           {StoredEntity("unit", mayfly, core::CleanupComponent()),
            {"!entities: 'unit', Game.Core.SpawnOnDeathComponent.sEntity: lets it return without end in one moment"}},
       }) {
    EXPECT_EQ(Check({unit, StoredEntity("arrow"), StoredEntity("blast")}), problems);
  }
}

TEST(DataCheck, LetsTemplatesBeIncomplete) {
  EXPECT_THAT(Check({StoredEntity("jumper", Legs(0), Clips({"jump", "fly_up", "fly_down", "land"})),
                     StoredEntity("frog", InstanceOf("jumper"), Legs(3))}),
              testing::IsEmpty());

  // But a template that something spawns must be complete.
  core::SpawnOnDeathComponent egg;
  egg.set_sentity("jumper");
  EXPECT_THAT(Check({StoredEntity("jumper", Legs(0), Clips({"jump", "fly_up", "fly_down", "land"})),
                     StoredEntity("frog", InstanceOf("jumper"), Legs(3)), StoredEntity("pond", egg)}),
              ElementsAre("!entities: 'jumper', Game.Core.JumpComponent.sSpeed: is zero"));
  core::MeleeUnitComponent sword;
  sword.add_regularattackanimations("strike");
  sword.set_sexplosion("jumper");
  EXPECT_THAT(
      Check({StoredEntity("jumper", Legs(0), Clips({"jump", "fly_up", "fly_down", "land"})),
             StoredEntity("frog", InstanceOf("jumper"), Legs(3)), StoredEntity("knight", Clips({"strike"}), sword)}),
      ElementsAre("!entities: 'jumper', Game.Core.JumpComponent.sSpeed: is zero"));
}

TEST(DataCheck, RefusesADocumentWithErrors) {
  core::EntityLibrary stored;
  *stored.add_sentities() = StoredEntity("unit", core::SpawnOnDeathComponent());
  try {
    EntityLibrary library(stored);
    FAIL();
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), HasSubstr("entities: 'unit', Game.Core.SpawnOnDeathComponent.sEntity: is missing"));
  }
}

}  // namespace
}  // namespace game
