// The armies that the player puts together, and which units may be in one.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/units.pb.h"

namespace game {

class Army;
class Entity;

/// What armies ask about units.
class IUnitDirectory {
 public:
  virtual ~IUnitDirectory() = default;
  /// None if there is none with that id, or if none are loaded yet.
  virtual const Entity* GetBlueprint(const std::string& id) const = 0;
  virtual bool IsOwned(const std::string& id) const = 0;
};

/// What kind of place in an army a unit takes.
dtos::inventory::UnitCategory GetUnitCategory(const Entity* unit);

/// A place for one unit. No unit empties it.
class ArmySlot {
 public:
  ArmySlot(Army* army, dtos::inventory::ArmySlot* stored) : army_(army), stored_(stored) {}

  const std::string& UnitId() const { return stored_->unitid(); }
  bool IsOccupied() const { return !UnitId().empty(); }
  /// None if the slot is free or the unit unknown.
  const Entity* Unit() const;

  Event<> UnitEquipped;  // the slot has another unit, or none

  /// Asks no rules.
  void Equip(const Entity* unit);
  /// Replaces the slot's unit if it may.
  bool TryEquip(const Entity* unit);
  bool CanEquip(const Entity* unit) const;
  bool IsUnitCategoryAllowed(dtos::inventory::UnitCategory category) const;
  /// The slot's own unit counts as well.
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

  /// Whether it was changed since the server heard of it.
  bool IsDirty = false;

  /// Of the occupied slots.
  std::vector<std::string> UnitIds() const;
  int32_t UnitCount() const;
  bool IsComplete() const { return UnitCount() == stored_.slots_size(); }
  bool IsEmpty() const { return UnitCount() == 0; }
  /// The empty id stands for a free slot.
  bool Contains(std::string_view unitId) const;

  /// Puts the unit into the first free slot that takes it.
  bool TryEquip(const Entity* unit);
  bool CanEquip(const Entity* unit) const;
  /// Whether there is a unit of the opposing house.
  bool ContainsBlockingHouse(core::House unitHouse) const;

 private:
  dtos::inventory::Army stored_;
  const IUnitDirectory* units_;
  std::deque<ArmySlot> slots_;
};

}  // namespace game
