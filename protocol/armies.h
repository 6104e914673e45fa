// The armies that the player builds, and the rules for which units they may hold.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "schemas/players.pb.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/units.pb.h"

namespace game {

class Army;
class Entity;

/// The unit look-ups that armies need.
class IUnitDirectory {
 public:
  virtual ~IUnitDirectory() = default;
  /// Returns null if the id is unknown or the blueprints aren't loaded yet.
  virtual const Entity* GetBlueprint(const std::string& id) const = 0;
  virtual bool IsOwned(const std::string& id) const = 0;
};

/// The category that decides which army slots accept the unit.
dtos::inventory::UnitCategory GetUnitCategory(const Entity* unit);

/// A slot for one unit. Equipping null empties it.
class ArmySlot {
 public:
  ArmySlot(Army* army, dtos::inventory::ArmySlot* stored) : army_(army), stored_(stored) {}

  const std::string& UnitId() const { return stored_->unitid(); }
  bool IsOccupied() const { return !UnitId().empty(); }
  /// Null if the slot is empty or the unit is unknown.
  const Entity* Unit() const;

  Event<> UnitEquipped;  // raised when the slot's unit changes or is removed

  /// Equips the unit without checking the rules.
  void Equip(const Entity* unit);
  /// Replaces the slot's unit if CanEquip allows it.
  bool TryEquip(const Entity* unit);
  bool CanEquip(const Entity* unit) const;
  bool IsUnitCategoryAllowed(dtos::inventory::UnitCategory category) const;
  /// Tests against the whole army, including the unit in this slot.
  bool IsHouseAllowed(core::House house) const;

 private:
  Army* army_;
  dtos::inventory::ArmySlot* stored_;
};

class Army {
 public:
  Army(dtos::inventory::Army stored, const IUnitDirectory* units);
  Army(const Army&) = delete;
  Army& operator=(const Army&) = delete;

  const dtos::inventory::Army& Stored() const { return stored_; }
  const IUnitDirectory& Units() const { return *units_; }
  std::deque<ArmySlot>& Slots() { return slots_; }

  /// Whether the army has changes that weren't sent to the server yet.
  bool IsDirty = false;

  /// The unit ids of the occupied slots.
  std::vector<std::string> UnitIds() const;
  int32_t UnitCount() const;
  bool IsComplete() const { return UnitCount() == stored_.slots_size(); }
  bool IsEmpty() const { return UnitCount() == 0; }
  /// An empty id matches an empty slot.
  bool Contains(std::string_view unitId) const;

  /// Whether every unit is known, and could be equipped where it is.
  bool FollowsRules() const;

  /// Puts the unit into the first empty slot that accepts it.
  bool TryEquip(const Entity* unit);
  bool CanEquip(const Entity* unit) const;
  /// Whether the army has a unit of the house that opposes `unitHouse`.
  bool ContainsBlockingHouse(core::House unitHouse) const;

 private:
  dtos::inventory::Army stored_;
  const IUnitDirectory* units_;
  std::deque<ArmySlot> slots_;
};

/// The army as it goes into a match: the units of its occupied slots, in order, at the levels that `getLevel` gives.
core::PlayableArmy MakePlayableArmy(const dtos::inventory::Army& army,
                                    const std::function<int32_t(const std::string& unitId)>& getLevel);

}  // namespace game
