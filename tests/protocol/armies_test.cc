/*
 * Exercises the rules for putting units into army slots, and the signals an army gives when its
 * units change. Units plays the directory an Army asks about blueprints and ownership, and
 * StoredArmy builds the message an Army starts from. One test runs a table of single placements,
 * the other follows one army through a chain of changes in which each step builds on the last.
 */
#include "protocol/armies.h"

#include <gmock/gmock.h>

#include "schemas/weapons.pb.h"
#include "tests/components.h"

namespace game {
namespace {

using dtos::inventory::UnitCategory;
using testing::ElementsAre;

core::HouseMemberComponent Of(core::House house) {
  core::HouseMemberComponent stored;
  stored.set_shouse(house);
  return stored;
}

// A fixed directory whose units differ in just the components the rules look at. The pointers it
// hands out point into units_, so it must outlive the armies and slots that use them.
class Units final : public IUnitDirectory {
 public:
  const Entity* GetBlueprint(const std::string& id) const override {
    for (const Entity& unit : units_) {
      if (unit.UID() == id) return &unit;
    }
    // Unknown IDs give null, which the tests also use to mean "no unit".
    return nullptr;
  }
  // Ownership goes by the ID alone, so even an ID without a blueprint counts as owned.
  bool IsOwned(const std::string& id) const override { return id != "stranger"; }

 private:
  // Must stay above units_: members are initialized in the order of declaration, and units_ reads
  // this one.
  const core::InventoryUnitComponent collected_;
  const Entity units_[8] = {
      Entity(StoredEntity("king", collected_, core::HeroComponent(), Of(core::Rage))),
      Entity(StoredEntity("raiders", collected_, core::MeleeUnitComponent(), Of(core::Rage))),
      Entity(StoredEntity("guards", collected_, core::MeleeUnitComponent(), Of(core::Will))),
      Entity(StoredEntity("tower", collected_, core::HeavyConstructComponent(), Of(core::Spirit))),
      Entity(StoredEntity("ram", collected_, core::ZozizEngineComponent())),
      Entity(StoredEntity("stranger", collected_, core::MeleeUnitComponent())),
      Entity(StoredEntity("wall", core::MeleeUnitComponent())),
      Entity(StoredEntity("stone", collected_)),
  };
};

dtos::inventory::Army StoredArmy(std::initializer_list<std::pair<UnitCategory, const char*>> slots) {
  dtos::inventory::Army army;
  for (const auto& [rule, unit] : slots) {
    auto* slot = army.add_slots();
    slot->set_slotrule(rule);
    slot->set_unitid(unit);
  }
  return army;
}

// Each row puts InSlot into the slot under test and Elsewhere into a second slot, then tries Unit.
// Raiders are refused beside another raiders or beside guards, whose house Will blocks Rage, but
// go well with the tower of Spirit. An ID without a blueprint in the other slot blocks nothing.
TEST(Army, TakesUnitsByItsRules) {
  const Units units;
  const struct {
    UnitCategory Rule;
    const char* InSlot;
    const char* Elsewhere;
    const char* Unit;
    bool IsAllowed;
  } RULES[] = {
      {dtos::inventory::HERO, "", "", "king", true},
      {dtos::inventory::HERO, "", "", "raiders", false},
      {dtos::inventory::BASICUNIT, "", "", "raiders", true},
      {dtos::inventory::BASICUNIT, "", "", "tower", true},
      {dtos::inventory::BASICUNIT, "", "", "ram", false},
      {dtos::inventory::SIEGEENGINE, "", "", "ram", true},
      {dtos::inventory::NONE, "", "", "raiders", false},
      {dtos::inventory::BASICUNIT, "", "", "stone", false},
      {dtos::inventory::SQUAD, "", "", "wall", false},      // not an inventory unit
      {dtos::inventory::SQUAD, "", "", "stranger", false},  // the player doesn't own it
      {dtos::inventory::SQUAD, "", "raiders", "raiders", false},
      {dtos::inventory::SQUAD, "raiders", "", "raiders", true},
      {dtos::inventory::SQUAD, "", "guards", "raiders", false},
      {dtos::inventory::SQUAD, "guards", "", "raiders", false},  // the unit being replaced blocks it too
      {dtos::inventory::SQUAD, "", "tower", "raiders", true},
      {dtos::inventory::SIEGEENGINE, "", "unknown", "ram", true},
  };
  for (const auto& [rule, inSlot, elsewhere, unit, isAllowed] : RULES) {
    Army army(StoredArmy({{rule, inSlot}, {dtos::inventory::NONE, elsewhere}}), &units);
    ArmySlot& slot = army.Slots()[0];
    // CanEquip has to come first, since TryEquip changes the slot it would judge.
    EXPECT_EQ(slot.CanEquip(units.GetBlueprint(unit)), isAllowed) << unit << " into " << rule;
    EXPECT_EQ(slot.TryEquip(units.GetBlueprint(unit)), isAllowed);
    // A refused unit leaves the slot as it was.
    EXPECT_EQ(slot.UnitId(), isAllowed ? unit : inSlot);
  }
}

struct ChangeCounter {
  void OnChanged() { ++count; }
  int32_t count = 0;
};

TEST(Army, TellsWhatChanges) {
  const Units units;
  const UnitCategory squad = dtos::inventory::SQUAD;
  // One place for a hero and two for a squad, all empty.
  Army army(StoredArmy({{dtos::inventory::HERO, ""}, {squad, ""}, {squad, ""}}), &units);
  ChangeCounter changes;
  for (ArmySlot& slot : army.Slots()) slot.UnitEquipped.Add<&ChangeCounter::OnChanged>(&changes);
  EXPECT_TRUE(army.IsEmpty());

  // Asking changes nothing, so the army stays clean until TryEquip.
  EXPECT_TRUE(army.CanEquip(units.GetBlueprint("raiders")));
  EXPECT_FALSE(army.IsDirty);
  EXPECT_TRUE(army.TryEquip(units.GetBlueprint("raiders")));
  EXPECT_TRUE(army.IsDirty);
  // The hero slot refuses raiders, so they land in slot 1, the first that takes them.
  EXPECT_EQ(army.Stored().slots(1).unitid(), "raiders");
  // Slot 2 is still free, but raiders are already in the army, and guards are of a house that
  // raiders block.
  EXPECT_FALSE(army.TryEquip(units.GetBlueprint("raiders")));
  EXPECT_FALSE(army.TryEquip(units.GetBlueprint("guards")));
  EXPECT_TRUE(army.ContainsBlockingHouse(core::Will));
  EXPECT_FALSE(army.ContainsBlockingHouse(core::NoHouse));
  EXPECT_TRUE(army.TryEquip(units.GetBlueprint("king")));
  EXPECT_THAT(army.UnitIds(), ElementsAre("king", "raiders"));
  // One for raiders and one for the king; the refused attempts don't count.
  EXPECT_EQ(changes.count, 2);

  army.IsDirty = false;
  // Putting in the unit that is already there, or emptying an empty slot, is no change: neither
  // IsDirty nor the counter moves.
  army.Slots()[0].Equip(units.GetBlueprint("king"));
  army.Slots()[2].Equip(nullptr);
  // Null finds the empty slot 2 and succeeds; once the army is full, the same call fails.
  EXPECT_TRUE(army.TryEquip(nullptr));
  EXPECT_FALSE(army.IsDirty);
  EXPECT_TRUE(army.Contains(""));
  army.Slots()[2].Equip(units.GetBlueprint("guards"));  // Equip skips the rules
  EXPECT_TRUE(army.IsComplete());
  EXPECT_FALSE(army.TryEquip(nullptr));
  army.Slots()[1].Equip(nullptr);
  EXPECT_EQ(army.UnitCount(), 2);
  // Guards going in and raiders going out make the third and fourth change.
  EXPECT_EQ(changes.count, 4);
}

}  // namespace
}  // namespace game
