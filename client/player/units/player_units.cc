#include "client/player/units/player_units.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "client/content/documents.h"
#include "client/player/units/unit_lookups.h"
#include "schemas/configuration.pb.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

/// After a reconnect, the server pushes the armies before it gets the changes that waited meanwhile, and it answers
/// none of them. Taken as it is, the push would undo them on the device alone.
dtos::inventory::Armies ApplyUnacknowledgedChanges(const MainConnection& connection, dtos::inventory::Armies armies) {
  for (const NetworkMessage* request : connection.UnacknowledgedRequests()) {
    if (request->msgType != msgtypes::ArmyUpdate) continue;
    const dtos::inventory::Army& changed = request->As<dtos::inventory::ArmyUpdate>().army();
    for (dtos::inventory::Army& army : *armies.mutable_armies()) {
      if (army.id() == changed.id()) army = changed;
    }
  }
  return armies;
}

template <class Upgrade>
Upgrade MakeUpgrade(const std::string& unitId) {
  Upgrade upgrade;
  upgrade.set_unit_id(unitId);
  return upgrade;
}

}  // namespace

PlayerUnits::PlayerUnits(PlayerAccount* account) : account_(account), upgrade_(account->Connection()) {
  upgrade_.Answered.Subscribe(account, [this] {
    beforeUpgrade_ = nullptr;
    UpgradeAnswered.Raise();
  });
}

// ---- Armies

void PlayerUnits::OnArmies(const dtos::inventory::Armies& armies) {
  account_->Data().UpdateArmies(ApplyUnacknowledgedChanges(account_->Connection(), armies));
  std::vector<std::string> unitIds;
  for (const std::shared_ptr<PlayerArmy>& army : account_->Data().Armies()) {
    std::ranges::copy(army->UnitIds(), std::back_inserter(unitIds));
    for (size_t index = 0; index < army->Slots().size(); ++index) {
      army->UnitEquipped(index).UnsubscribeAll(account_);  // the army may be one that stayed
      army->UnitEquipped(index).Subscribe(account_, [this, slot = &army->Slots()[index]] {
        if (slot->IsOccupied()) MarkUnitUsed(slot->UnitId());
      });
    }
  }
  MarkUnitsUsed(unitIds);
  ArmiesUpdated.Raise();
}

void PlayerUnits::SetActiveArmyID(std::string id) {
  std::string& stored = *account_->Data().Stored().mutable_sactivearmyid();
  if (id == stored) return;
  const std::string previous = std::exchange(stored, std::move(id));
  ActiveArmyChanged.Raise(previous);
  account_->SaveLocalPlayerData();
}

core::PlayableArmy PlayerUnits::MakePlayableArmy(const Army& army) const {
  return game::MakePlayableArmy(army.Stored(), [this](const std::string& unitId) {
    const Shared<dtos::inventory::Unit> unit = account_->Data().GetUnit(unitId);
    return unit ? unit->level() : 1;
  });
}

void PlayerUnits::SaveDirtyArmies() {
  for (const std::shared_ptr<PlayerArmy>& army : account_->Data().Armies()) {
    if (!std::exchange(army->IsDirty, false)) continue;
    dtos::inventory::ArmyUpdate update;
    *update.mutable_army() = army->Stored();
    account_->Connection().SendMsg(msgtypes::ArmyUpdate, std::move(update));
  }
}

bool PlayerUnits::AreArmiesSaved() const {
  return std::ranges::none_of(account_->Data().Armies(), [](const auto& army) { return army->IsDirty; }) &&
         std::ranges::none_of(account_->Connection().UnacknowledgedRequests(),
                              [](const NetworkMessage* request) { return request->msgType == msgtypes::ArmyUpdate; });
}

// ---- Units

void PlayerUnits::OnUnits(const dtos::inventory::Units& units) {
  const LocalPlayerData::UnitList received = account_->Data().UpdateUnits(units);
  UnitsUpdated.Raise(received);

  const Shared<dtos::inventory::Unit> before = beforeUpgrade_;
  const Shared<dtos::inventory::Unit> unit = before ? account_->Data().GetUnit(before->id()) : nullptr;
  if (!unit || unit->level() <= before->level()) return;
  beforeUpgrade_ = nullptr;
  UnitsUpgraded.Raise({unit});
}

void PlayerUnits::MarkUnitsUsed(const std::vector<std::string>& unitIds) {
  LocalPlayerData& data = account_->Data();
  const int usedBefore = data.Stored().usedunits_size();
  for (const std::string& id : unitIds) {
    if (data.IsNewUnit(id)) data.Stored().add_usedunits(id);
  }
  if (data.Stored().usedunits_size() > usedBefore) account_->SaveLocalPlayerData();
}

void PlayerUnits::SetUnitReadLoreChapters(const dtos::inventory::Unit* unit, int32_t readChapters) {
  if (!unit) return;
  auto& records = *account_->Data().Stored().mutable_loreread();
  const auto found = std::ranges::find(records, unit->id(), &client::UnitLoreRead::unitid);
  const bool isNew = found == records.end();
  client::UnitLoreRead& record = isNew ? *records.Add() : *found;
  const bool hasGrown = readChapters > record.readchapters();
  record.set_unitid(unit->id());
  record.set_readchapters(readChapters);
  if (isNew || hasGrown) account_->SaveLocalPlayerData();
}

void PlayerUnits::UpgradeUnit(const Entity* unitEntity) {
  const std::string& id = unitEntity->UID();
  const Shared<dtos::inventory::Unit> unit = account_->Data().GetUnit(id);
  if (!unit) throw std::invalid_argument("[PlayerDataService] The player has no unit " + id);
  if (IsUpgrading()) return;
  beforeUpgrade_ = unit;
  if (RequiresRankUp(unitEntity)) {
    upgrade_.Ask(msgtypes::UnitRankUp, MakeUpgrade<dtos::inventory::UnitRankUp>(id));
  } else {
    upgrade_.Ask(msgtypes::UnitLevelUp, MakeUpgrade<dtos::inventory::UnitLevelUp>(id));
  }
}

int32_t PlayerUnits::GetUnitsOfInterestCount() const {
  const auto blueprints = GetDocument<EntityLibrary>();
  const auto config = GetDocument<core::GameConfig>();
  return static_cast<int32_t>(std::ranges::count_if(account_->Data().Units(), [&](const auto& unit) {
    const Entity* blueprint = blueprints->Get(unit->id());
    return blueprint && !IsCatalyst(blueprint) &&
           (account_->Data().IsNewUnit(unit->id()) || IsUpgradeAvailable(blueprint, config->unitupgrades()));
  }));
}

}  // namespace game
