#include "protocol/armies.h"

#include <algorithm>
#include <utility>

#include "simulation/abilities/ability_units.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/hero_components.h"
#include "simulation/units/houses.h"
#include "simulation/units/unit_tags.h"

namespace game {

using dtos::inventory::UnitCategory;

UnitCategory GetUnitCategory(const Entity* unit) {
  if (unit->HasComponent<HeroComponent>()) return dtos::inventory::HERO;
  if (unit->HasComponent<FastConstructComponent>() || unit->HasComponent<HeavyConstructComponent>() ||
      unit->HasComponent<PylonComponent>()) {
    return dtos::inventory::CONSTRUCT;
  }
  if (unit->HasComponent<ZozizEngineComponent>()) return dtos::inventory::SIEGEENGINE;
  if (unit->HasComponent<MeleeUnitComponent>() || unit->HasComponent<RangedUnitComponent>() ||
      unit->HasComponent<SupportUnitComponent>()) {
    return dtos::inventory::SQUAD;
  }
  return dtos::inventory::NONE;
}

const Entity* ArmySlot::Unit() const { return IsOccupied() ? army_->Units().GetBlueprint(UnitId()) : nullptr; }

void ArmySlot::Equip(const Entity* unit) {
  const std::string id = unit ? unit->UID() : "";
  if (id == UnitId()) return;
  stored_->set_unitid(id);
  army_->IsDirty = true;
  UnitEquipped.Raise();
}

bool ArmySlot::TryEquip(const Entity* unit) {
  if (!CanEquip(unit)) return false;
  Equip(unit);
  return true;
}

bool ArmySlot::CanEquip(const Entity* unit) const {
  if (!unit) return true;
  return unit->HasComponent<InventoryUnitComponent>() && (unit->UID() == UnitId() || !army_->Contains(unit->UID())) &&
         IsUnitCategoryAllowed(GetUnitCategory(unit)) && army_->Units().IsOwned(unit->UID()) &&
         IsHouseAllowed(GetHouse(unit));
}

bool ArmySlot::IsUnitCategoryAllowed(UnitCategory category) const {
  return category != dtos::inventory::NONE && (category & stored_->slotrule()) == category;
}

bool ArmySlot::IsHouseAllowed(core::House house) const { return !army_->ContainsBlockingHouse(house); }

Army::Army(dtos::inventory::Army stored, const IUnitDirectory* units) : stored_(std::move(stored)), units_(units) {
  for (dtos::inventory::ArmySlot& slot : *stored_.mutable_slots()) slots_.emplace_back(this, &slot);
}

std::vector<std::string> Army::UnitIds() const {
  std::vector<std::string> ids;
  for (const ArmySlot& slot : slots_) {
    if (slot.IsOccupied()) ids.push_back(slot.UnitId());
  }
  return ids;
}

int32_t Army::UnitCount() const {
  return static_cast<int32_t>(std::ranges::count_if(slots_, [](const ArmySlot& slot) { return slot.IsOccupied(); }));
}

bool Army::Contains(std::string_view unitId) const {
  return std::ranges::any_of(slots_, [&](const ArmySlot& slot) { return slot.UnitId() == unitId; });
}

bool Army::FollowsRules() const {
  const std::vector<std::string> ids = UnitIds();
  return std::ranges::all_of(slots_, [&](const ArmySlot& slot) {
    if (!slot.IsOccupied()) return true;
    return slot.Unit() && slot.CanEquip(slot.Unit()) && std::ranges::count(ids, slot.UnitId()) == 1;
  });
}

bool Army::TryEquip(const Entity* unit) {
  return std::ranges::any_of(slots_, [&](ArmySlot& slot) { return !slot.IsOccupied() && slot.TryEquip(unit); });
}

bool Army::CanEquip(const Entity* unit) const {
  return std::ranges::any_of(slots_, [&](const ArmySlot& slot) { return !slot.IsOccupied() && slot.CanEquip(unit); });
}

bool Army::ContainsBlockingHouse(core::House unitHouse) const {
  if (unitHouse == core::NoHouse) return false;
  const core::House opposing = GetOpposingHouse(unitHouse);
  return std::ranges::any_of(
      slots_, [&](const ArmySlot& slot) { return slot.IsOccupied() && GetHouse(slot.Unit()) == opposing; });
}

core::PlayableArmy MakePlayableArmy(const dtos::inventory::Army& army,
                                    const std::function<int32_t(const std::string& unitId)>& getLevel) {
  core::PlayableArmy playable;
  for (const dtos::inventory::ArmySlot& slot : army.slots()) {
    if (slot.unitid().empty()) continue;
    core::PlayableUnit* unit = playable.add_units();
    unit->set_id(slot.unitid());
    unit->set_level(getLevel(slot.unitid()));
  }
  return playable;
}

}  // namespace game
