#include <gmock/gmock.h>

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/name_components.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsNull;
using testing::Optional;
using testing::Pointee;
using testing::SizeIs;

core::NameComponent Named(const std::string& name) {
  core::NameComponent stored;
  stored.set_sname(name);
  return stored;
}

core::HeroComponent HeroWith(const std::vector<std::string>& powers) {
  core::HeroComponent stored;
  stored.mutable_spowers()->Assign(powers.begin(), powers.end());
  return stored;
}

core::RankUpComponent RanksAfter(const std::vector<int32_t>& levels) {
  core::RankUpComponent stored;
  for (const int32_t level : levels) stored.add_srequirements()->set_sunitlevel(level);
  return stored;
}

core::Entity Knight() {
  core::UpgradableComponent upgradable;
  upgradable.set_smaxlevel(9);
  core::DescriptionComponent description;
  description.set_sdescription("described");
  core::SubtitleComponent subtitle;
  subtitle.set_ssubtitle("subtitle");
  core::IconComponent icon;
  icon.set_sicon("icon");
  core::GachaModelComponent model;
  model.set_smodel("model");
  core::GraphicComponent graphic;
  graphic.set_sgraphic("graphic");
  core::DebugNameComponent debugName;
  debugName.set_debugname("debug");
  core::HouseMemberComponent house;
  house.set_shouse(core::Will);
  core::RarityComponent rarity;
  rarity.set_srarity(core::Epic);
  core::WeightComponent weight;
  weight.set_weight(4);
  core::InventoryUnitComponent inventory;
  inventory.set_deployamount(3);
  core::DeployCooldownComponent cooldown;
  for (const int32_t seconds : {10, 8, 6}) *cooldown.add_scooldown() = ToStored(Fixed(seconds));
  core::GroupDeployComponent group;
  for (const int32_t x : {-1, 1}) *group.add_sdeploymentoffsets() = ToStored(Fixed3(x, 0, 0));
  core::MountComponent mount;
  mount.set_sentitytomount("rider");
  return StoredEntity("knight", Named("knight_name"), Level(2), upgradable, description, subtitle, icon, model, graphic,
                      debugName, house, rarity, weight, inventory, cooldown, group, mount, HeroWith({"", "storm"}),
                      RanksAfter({1, 5}));
}

struct Library {
  Library() {
    core::EntityLibrary stored;
    *stored.add_sentities() = Knight();
    *stored.add_sentities() = StoredEntity("storm", core::PowerComponent());
    entities = std::make_unique<EntityLibrary>(stored);
  }
  std::unique_ptr<Entity> Place() const {
    auto placed = std::make_unique<Entity>(StoredEntity("placed", InstanceOf("knight")));
    placed->SetEntityLibrary(entities.get());
    return placed;
  }
  std::unique_ptr<EntityLibrary> entities;
};

TEST(UnitQueries, ReadTheEntityOrItsBlueprint) {
  const Library library;
  Entity own(Knight());
  const auto placed = library.Place();
  for (const Entity* knight : {&own, placed.get()}) {
    SCOPED_TRACE(knight->UID());
    EXPECT_EQ(GetDebugName(knight), "debug");
    EXPECT_EQ(GetName(knight), "knight_name");
    EXPECT_EQ(GetDescription(knight), "described");
    EXPECT_EQ(GetSubtitle(knight), "subtitle");
    EXPECT_EQ(GetIcon(knight), "icon");
    EXPECT_EQ(GetGachaModel(knight), "model");
    EXPECT_THAT(GetGraphic(knight), Optional(std::string("graphic")));
    EXPECT_THAT(GetMountedEntityID(knight), Optional(std::string("rider")));
    EXPECT_EQ(GetRuntimeLevel(knight), 2);
    EXPECT_EQ(GetMaxLevel(knight), 9);
    EXPECT_EQ(GetHouse(knight), core::Will);
    EXPECT_EQ(GetRarityType(knight), core::Epic);
    EXPECT_EQ(GetWeight(knight), 4);
    EXPECT_EQ(GetDeployAmount(knight), 3);
    EXPECT_EQ(GetDeployCooldown(knight, 2), Fixed(8));
    EXPECT_THAT(GetDeploymentOffsets(knight), ElementsAre(Fixed3(-1, 0, 0), Fixed3(1, 0, 0)));
    EXPECT_THAT(GetPowers(knight), ElementsAre("", "storm"));
    EXPECT_TRUE(HasPower(knight, "storm"));
    EXPECT_FALSE(HasPower(knight, "rain"));
    EXPECT_THAT(GetRankUpRequirements(knight), Pointee(SizeIs(2)));
    EXPECT_EQ(GetRank(knight, 2), 1);
  }
}

TEST(UnitQueries, AnswerWithoutComponents) {
  Entity bare("bare");
  EXPECT_EQ(GetDebugName(&bare), "bare");
  EXPECT_EQ(GetOriginalEntityUID(&bare), "bare");
  for (const auto& text :
       {GetName(&bare), GetDescription(&bare), GetSubtitle(&bare), GetIcon(&bare), GetGachaModel(&bare)}) {
    EXPECT_EQ(text, "");
  }
  for (const auto& text :
       {GetBlueprint(&bare), GetNameBase(&bare), GetGraphic(&bare), GetMountedEntityID(&bare), GetPower(&bare, 0)}) {
    EXPECT_EQ(text, std::nullopt);
  }
  EXPECT_EQ(GetRuntimeLevel(&bare), 0);
  EXPECT_EQ(GetMaxLevel(&bare), 1);
  EXPECT_EQ(GetHouse(&bare), core::NoHouse);
  EXPECT_EQ(GetHouse(nullptr), core::NoHouse);
  EXPECT_EQ(GetRarityType(&bare), core::NoRarity);
  EXPECT_EQ(GetWeight(&bare), 1);
  EXPECT_EQ(GetDeployAmount(&bare), 0);
  EXPECT_EQ(GetDeployCooldown(&bare, 1), Fixed::Zero);
  EXPECT_THAT(GetDeploymentOffsets(&bare), ElementsAre(Fixed3::Zero));
  EXPECT_THAT(GetPowers(&bare), IsEmpty());
  EXPECT_FALSE(HasPower(&bare, ""));
  EXPECT_THAT(GetRankUpRequirements(&bare), IsNull());
  EXPECT_EQ(GetRank(&bare, 9), 0);
}

TEST(UnitQueries, CutTheEndingOfNames) {
  for (const auto& [name, base] : {std::pair("knight_name", "knight"),
                                   {"fire_mage_name", "fire_mage"},
                                   {"fire_mage", "fire_mage"},
                                   {"_name", ""},
                                   {"name", "name"}}) {
    Entity unit(StoredEntity("unit", Named(name)));
    EXPECT_THAT(GetNameBase(&unit), Optional(std::string(base)));
  }
}

TEST(UnitQueries, PickTheNearestPower) {
  Entity hero(StoredEntity("hero", HeroWith({"", "storm", "flood"})));
  for (const auto& [rank, power] : {std::pair(-1, ""), {0, ""}, {1, "storm"}, {2, "flood"}, {7, "flood"}}) {
    EXPECT_THAT(GetPower(&hero, rank), Optional(std::string(power))) << rank;
  }
  Entity withoutPowers(StoredEntity("hero", HeroWith({})));
  EXPECT_EQ(GetPower(&withoutPowers, 0), std::nullopt);
}

TEST(UnitQueries, CountRanksUpToTheFirstThatIsMissing) {
  struct Case {
    std::vector<int32_t> ranksAfter;
    int32_t level, rank;
  };
  for (const Case& each : {Case{{5, 10, 15}, 1, 0},
                           {{5, 10, 15}, 5, 0},
                           {{5, 10, 15}, 6, 1},
                           {{5, 10, 15}, 11, 2},
                           {{5, 10, 15}, 16, 3},
                           {{10, 5, 15}, 8, 0},
                           {{10, 5, 15}, 12, 2}}) {
    Entity unit(StoredEntity("unit", RanksAfter(each.ranksAfter)));
    EXPECT_EQ(GetRank(&unit, each.level), each.rank) << "level " << each.level;
  }
}

TEST(UnitQueries, WritesLeaveTheBlueprintAlone) {
  const Library library;
  const auto placed = library.Place();
  SetGraphic(placed.get(), "ghost");
  SetDebugName(placed.get(), "placed knight");
  SetRuntimeLevel(placed.get(), -5);
  EXPECT_THAT(GetGraphic(placed.get()), Optional(std::string("ghost")));
  EXPECT_EQ(GetDebugName(placed.get()), "placed knight");
  EXPECT_EQ(GetRuntimeLevel(placed.get()), 1);

  const Entity* blueprint = library.entities->Get("knight");
  EXPECT_THAT(GetGraphic(blueprint), Optional(std::string("graphic")));
  EXPECT_EQ(GetDebugName(blueprint), "debug");
  EXPECT_EQ(GetRuntimeLevel(blueprint), 2);
}

TEST(UnitQueries, ChooseAndEndABlueprint) {
  const Library library;
  Entity unit("unit");
  unit.SetEntityLibrary(library.entities.get());
  SetBlueprint(&unit, library.entities->Get("knight"));
  EXPECT_EQ(GetName(&unit), "knight_name");
  SetBlueprint(&unit, nullptr);
  EXPECT_EQ(GetName(&unit), "");
  EXPECT_THAT(GetBlueprint(&unit), Optional(std::string()));
}

TEST(UnitQueries, TellCopiesByTheirDebugNames) {
  Entity knight(Knight());
  const auto copy = knight.FlattenedCopy("1");
  EXPECT_EQ(GetDebugName(copy.get()), "debug(Clone)");
  const auto copyOfCopy = copy->FlattenedCopy("2");
  EXPECT_EQ(GetDebugName(copyOfCopy.get()), "debug(Clone)(Clone)");
  EXPECT_EQ(GetOriginalEntityUID(copyOfCopy.get()), "knight");
}

TEST(UnitQueries, AddedComponentsCanBeDestroyed) {
  const Library library;
  const auto source = library.Place();
  const auto target = library.Place();
  SetBlueprint(target.get(), nullptr);
  int initialized = 0;
  AddComponentsFrom(target.get(), source.get(), [&](Component*) { ++initialized; });
  EXPECT_EQ(initialized, Knight().scomponents_size());
  EXPECT_EQ(GetName(target.get()), "knight_name");

  target->DestroyComponent(target->TryGetComponent<NameComponent>());
  EXPECT_EQ(GetName(target.get()), "");
}

}  // namespace
}  // namespace game
