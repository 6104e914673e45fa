/*
 * Reads and changes the units, armies and wallet in an account. A unit's xp is its number of
 * unspent copies, and catalysts are stored as units too, so the same lookups and counts serve
 * both. An upgrade is first tested by GetAffordableUpgrade and then paid for by ApplyUpgrade,
 * which relies on that test. The Answer functions send what the request's player holds at that
 * moment.
 */
#include "server/inventory.h"

#include <algorithm>
#include <limits>

#include "simulation/entities/entity_extensions.h"

namespace game::server {
namespace {

// Adds in 64 bits, so the sum can't overflow before it is clamped. Amounts may be negative, as
// prices are: 30 plus -50 gives 0.
int32_t AddClamped(int32_t balance, int32_t amount) {
  return static_cast<int32_t>(std::clamp<int64_t>(int64_t{balance} + amount, 0, std::numeric_limits<int32_t>::max()));
}

// A template so that one search yields a const pointer for a const account and a mutable one
// otherwise.
template <class Units>
auto* FindById(Units& units, std::string_view id) {
  const auto found = std::ranges::find(units, id, &dtos::inventory::Unit::id);
  return found == units.end() ? nullptr : &*found;
}

}  // namespace

bool HasTag(const Account& account, std::string_view tag) { return std::ranges::count(account.tags(), tag) > 0; }

const dtos::inventory::Unit* FindUnit(const Account& account, std::string_view id) {
  return FindById(account.units(), id);
}

dtos::inventory::Unit* FindUnit(Account& account, std::string_view id) {
  return FindById(*account.mutable_units(), id);
}

// A new entry starts without xp, so the first copy counts as well: 3 copies of a new unit give
// level 1 with 3 xp.
void AddCopies(Account& account, const Entity& unit, int32_t count) {
  dtos::inventory::Unit* owned = FindUnit(account, unit.UID());
  if (!owned) {
    owned = account.add_units();
    owned->set_id(unit.UID());
    owned->set_level(1);
    owned->set_category(IsCatalyst(&unit) ? dtos::inventory::CATALYST : GetUnitCategory(&unit));
  }
  owned->set_xp(AddClamped(owned->xp(), count));
}

void AddCurrency(Account& account, const Wealth& amount) {
  SetWealth(account.mutable_wallet(), Wealth::OfEach(AddClamped, GetWealth(account.wallet()), amount));
}

std::optional<UnitUpgrade> GetAffordableUpgrade(const Account& account, const dtos::inventory::Unit& unit,
                                                const BattleData& data) {
  const Entity* blueprint = data.Blueprints().Get(unit.id());
  if (!blueprint) return std::nullopt;
  const auto upgrade = GetNextUpgrade(blueprint, unit.level(), data.Data().game.unitupgrades());
  if (!upgrade || unit.xp() < upgrade->Xp || account.wallet().soft_currency() < upgrade->SoftCurrency) return {};
  if (!upgrade->RankUp) return upgrade;
  // The price of a rank-up includes copies of another unit, again counted by its xp.
  const dtos::inventory::Unit* catalyst = FindUnit(account, upgrade->RankUp->scatalysttype());
  return catalyst && catalyst->xp() >= upgrade->RankUp->scatalystcount() ? upgrade : std::nullopt;
}

int32_t CountMissingCopies(const Account& account, const Entity& unit, const BattleData& data) {
  const dtos::inventory::Unit* owned = FindUnit(account, unit.UID());
  int32_t level = owned ? owned->level() : 1;
  // Starts below zero by the copies in hand, then adds the price of each further level. With 5 xp
  // and upgrades of 4 and 10 left, that is -5 + 4 + 10 = 9. Surplus copies would make it negative,
  // hence the clamp below.
  int32_t missing = owned ? -owned->xp() : 0;
  while (const auto upgrade = GetNextUpgrade(&unit, level++, data.Data().game.unitupgrades())) missing += upgrade->Xp;
  return std::max(0, missing);
}

void ApplyUpgrade(Account& account, dtos::inventory::Unit& unit, const UnitUpgrade& upgrade) {
  if (upgrade.RankUp) {
    // Not checked for null: a rank-up requires that the account has an entry for the catalyst.
    dtos::inventory::Unit* catalyst = FindUnit(account, upgrade.RankUp->scatalysttype());
    catalyst->set_xp(catalyst->xp() - upgrade.RankUp->scatalystcount());
  }
  unit.set_xp(unit.xp() - upgrade.Xp);
  unit.set_level(unit.level() + 1);
  AddCurrency(account, {.Gold = -upgrade.SoftCurrency});
}

void GiveStartingArmies(Account& account, const BattleData& data) {
  for (const dtos::inventory::Army& army : data.Data().economy.newaccount().armies()) {
    // Armies are matched by id alone, so one that the player has rearranged stays as it is.
    if (std::ranges::count(account.armies(), army.id(), &dtos::inventory::Army::id) > 0) continue;
    *account.add_armies() = army;
    for (const dtos::inventory::ArmySlot& slot : army.slots()) {
      const Entity* unit = data.Blueprints().Get(slot.unitid());
      if (unit && !FindUnit(account, slot.unitid())) AddCopies(account, *unit, 1);
    }
  }
}

std::vector<core::PlayableArmy> GetPlayableArmies(const Account& account, bool onlyComplete) {
  std::vector<core::PlayableArmy> armies;
  for (const dtos::inventory::Army& army : account.armies()) {
    // An army only ever holds owned units.
    core::PlayableArmy playable =
        MakePlayableArmy(army, [&](const std::string& id) { return FindUnit(account, id)->level(); });
    // Fewer units than slots means that a slot is empty. An army without units is left out in
    // either case.
    if (playable.units().empty() || (onlyComplete && playable.units_size() < army.slots_size())) continue;
    armies.push_back(std::move(playable));
  }
  return armies;
}

void AnswerWallet(Request& request) { request.Answer(msgtypes::WalletBalance, request.Player().wallet()); }

void AnswerUnits(Request& request) {
  dtos::inventory::Units units;
  *units.mutable_units() = request.Player().units();
  request.Answer(msgtypes::Units, units);
}

void AnswerWalletAndUnits(Request& request) {
  AnswerWallet(request);
  AnswerUnits(request);
}

}  // namespace game::server
