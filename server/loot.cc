/*
 * Draws random rewards, puts them into the account at once, and records them in messages for the
 * client. A match reward draws wealth, units and perhaps a key, which either goes into the forge
 * or is opened on the spot. Opening a key picks a pool of units, from which GrantFrom chooses and
 * GrantCopy books each copy. Since all steps work on the same account, each draw sees what the
 * earlier ones have granted, so their order affects the result.
 */
#include "server/loot.h"

#include <algorithm>
#include <array>
#include <functional>

#include "master_data/key_contents.h"
#include "master_data/reward_keys.h"
#include "master_data/unit_prices.h"
#include "protocol/rewards.h"
#include "server/inventory.h"
#include "server/player_keys.h"
#include "simulation/entities/entity_extensions.h"

namespace game::server {
namespace {

using dtos::inventory::GachaReward;

// The key's setting serves as an index: 2 gives 0.25. Values outside the table, negative ones
// included, give no chance at all.
double GetCatalystChance(const core::GachaKey& key) {
  constexpr std::array CHANCES = {0.0, 0.1, 0.25, 0.5, 1.0};
  const auto index = static_cast<size_t>(key.catalystchance());
  return index < CHANCES.size() ? CHANCES[index] : 0;
}

// Takes the list by value, so the caller's pool stays whole and can be filtered again.
template <class Predicate>
std::vector<const Entity*> Filter(std::vector<const Entity*> units, Predicate keep) {
  std::erase_if(units, [&](const Entity* unit) { return !keep(unit); });
  return units;
}

}  // namespace

Loot::MatchReward Loot::GrantMatchReward(const core::RewardData& rewards, dtos::inventory::ForgeType forgeType) {
  MatchReward reward;
  SetWealth(&reward.Play, GrantWealth(GetWealthRange(rewards)));

  GachaReward units;
  // A draw that names no known unit still uses up one of the turns.
  for (int32_t left = random_.Between(rewards.minunitscount(), rewards.maxunitscount()); left > 0; --left) {
    if (const Entity* unit = data_.Blueprints().Get(Draw(rewards.srewardunittable(), 0))) GrantCopy(*unit, &units);
  }

  // With a minimum total of 1, the weights act as probabilities: if they add up to 0.6, there is
  // no key in 40% of the matches.
  const core::GachaKey* key = GetKey(data_.Data().keys, Draw(rewards.srewardkeytable(), 1));
  if (!key) return reward;
  reward.Play.set_keyid(key->id());
  // A key that takes time to forge is only stored here; its contents aren't drawn yet.
  if (key->forgetime() > 0) {
    reward.Play.set_forgeid(PutIntoForge(account_, data_.Data(), key->id(), forgeType));
  } else {
    const auto source = forgeType == dtos::inventory::PvP ? dtos::inventory::PvpKey : dtos::inventory::PveKey;
    reward.OpenedKey = CreateMerged(std::array{OpenKey(*key, source), units});
    reward.OpenedKey->set_source(source);
  }
  return reward;
}

GachaReward Loot::OpenKey(const core::GachaKey& key, dtos::inventory::GachaSource source) {
  GachaReward contents;
  contents.set_keyid(key.id());
  contents.set_source(source);
  SetWealth(&contents, GrantWealth(GetWealthRange(key)));

  const Pool units = GetUnits(key);
  // Counts what is still owed. A promise that finds no unit of its rarity grants 0 and so falls to
  // the rest: of 10 units with 2 rares and 1 epic promised, but no epic in the pool, 8 are left.
  int32_t left = key.totalunitinstances();
  for (const core::UnitRarityCount& promised : key.unitrewards()) {
    const auto hasRarity = [&](const Entity* unit) { return GetRarityType(unit) == promised.rarity(); };
    left -= GrantFrom(Filter(units, hasRarity), promised.mininstancecount(), &contents);
  }
  // The rest has the lowest rarity there is.
  if (!units.empty()) {
    const core::RarityType lowest = GetRarityType(std::ranges::min(units, {}, GetRarityType));
    GrantFrom(Filter(units, [&](const Entity* unit) { return GetRarityType(unit) == lowest; }), left, &contents);
  }
  if (random_.Fraction() < GetCatalystChance(key)) GrantFrom(GetCatalysts(), 1, &contents);
  return contents;
}

// Draws each part of the wealth separately within its own range. The result is what was drawn,
// even if a balance stopped at its limit.
Wealth Loot::GrantWealth(const WealthRange& range) {
  const auto draw = [this](int32_t least, int32_t most) { return random_.Between(least, most); };
  const Wealth wealth = Wealth::OfEach(draw, range.Least, range.Most);
  AddCurrency(account_, wealth);
  return wealth;
}

// Picks a key with a chance proportional to its weight; entries without a positive weight are
// never picked. With weights 3 and 1, a fraction of 0.8 gives 3.2, which passes the first entry
// (0.2 left) and ends at the second. If `minTotal` exceeds the sum, the difference is the chance
// of drawing nothing.
std::string Loot::Draw(const Table& table, double minTotal) {
  double total = 0;
  for (const auto& entry : table) total += entry.value() > 0 ? entry.value() : 0;
  double rest = random_.Fraction() * std::max(total, minTotal);
  for (const auto& entry : table) {
    if (entry.value() > 0 && (rest -= entry.value()) < 0) return entry.key();
  }
  return "";
}

Loot::Pool Loot::GetUnits(const core::GachaKey& key) {
  const std::vector<KeyUnits> origins = GetKeyUnits(key, data_.Data().campaigns, data_.Blueprints());
  if (origins.empty()) return {};
  // Each origin is equally likely, however many units it has.
  const KeyUnits& units = origins[static_cast<size_t>(random_.Between(0, static_cast<int32_t>(origins.size()) - 1))];
  Pool pool;
  // The pool starts with owned units. Those added later are new to the player, and GrantFrom hands
  // out such units first.
  for (const dtos::inventory::Unit& owned : account_.units()) {
    const Entity* unit = data_.Blueprints().Get(owned.id());
    if (unit && units.CanHold(*unit)) pool.push_back(unit);
  }
  Pool unknown;
  for (const std::string& id : units.Ids) {
    if (!FindUnit(account_, id)) unknown.push_back(data_.Blueprints().Get(id));
  }
  const auto addOneOf = [&](const Pool& some) {
    if (some.empty()) return;
    pool.push_back(some[static_cast<size_t>(random_.Between(0, static_cast<int32_t>(some.size()) - 1))]);
  };
  // As often as a catalyst, which gives players all units in about ten days.
  if (random_.Fraction() < GetCatalystChance(key)) addOneOf(unknown);
  // The key keeps its promises even if the player has no such unit yet.
  const auto promise = [&](const auto& isPromised) {
    // Looks at the pool as it is by now, so a unit added for one promise can also fulfil a later
    // one. Nothing is added if no unknown unit fits.
    if (std::ranges::none_of(pool, isPromised)) addOneOf(Filter(unknown, isPromised));
  };
  for (const core::House house : units.Houses) {
    promise([&](const Entity* unit) { return GetHouse(unit) == house; });
  }
  for (const core::RarityType rarity : {core::Common, core::Rare, core::Epic}) {
    promise([&](const Entity* unit) { return GetRarityType(unit) == rarity; });
  }
  return pool;
}

// Returns just the catalyst for the earliest rank-up that the player can't pay for yet, or all
// catalysts of their units if none is lacking. In that list a catalyst appears once per rank-up,
// which makes it likelier to be drawn.
Loot::Pool Loot::GetCatalysts() const {
  Pool all;
  const Entity* lacking = nullptr;
  int32_t lowestLevel = 0;
  for (const dtos::inventory::Unit& owned : account_.units()) {
    const Entity* hero = data_.Blueprints().Get(owned.id());
    const auto* rankUps = hero ? GetRankUpRequirements(hero) : nullptr;
    if (!rankUps) continue;
    for (const core::RankUpRequirement& rankUp : *rankUps) {
      const Entity* catalyst = data_.Blueprints().Get(rankUp.scatalysttype());
      if (!catalyst) continue;
      all.push_back(catalyst);
      const dtos::inventory::Unit* held = FindUnit(account_, catalyst->UID());
      const bool isEnough = held && held->xp() >= rankUp.scatalystcount();
      // A unit exactly at the rank-up's level still has it ahead; only a higher level means it is
      // done.
      if (owned.level() > rankUp.sunitlevel() || isEnough) continue;
      // On equal levels the first one found stays.
      if (lacking && lowestLevel <= rankUp.sunitlevel()) continue;
      lacking = catalyst;
      lowestLevel = rankUp.sunitlevel();
    }
  }
  return lacking ? Pool{lacking} : all;
}

// Gives one copy of each unowned unit first, then random copies of units that still need some for
// their upgrades. Once none does, it draws from the whole pool. Returns the number granted, which
// is 0 for an empty pool and otherwise the full count.
int32_t Loot::GrantFrom(const Pool& pool, int32_t count, GachaReward* shown) {
  if (pool.empty() || count <= 0) return 0;
  int32_t left = count;
  for (const Entity* unit : pool) {
    if (FindUnit(account_, unit->UID()) || left == 0) continue;
    GrantCopy(*unit, shown);
    --left;
  }
  const auto hasEnough = [&](const Entity* unit) { return CountMissingCopies(account_, *unit, data_) == 0; };
  // Filtered after the first pass, so that the copies just granted are taken into account.
  Pool wanted = Filter(pool, std::not_fn(hasEnough));
  for (; left > 0; --left) {
    const Pool& units = wanted.empty() ? pool : wanted;
    const Entity* unit = units[static_cast<size_t>(random_.Between(0, static_cast<int32_t>(units.size()) - 1))];
    GrantCopy(*unit, shown);
    // The last copy needed takes the unit out of the draw, so the remaining copies go to others
    // while there are any.
    if (!wanted.empty() && hasEnough(unit)) std::erase(wanted, unit);
  }
  return count;
}

void Loot::GrantCopy(const Entity& unit, GachaReward* shown) {
  // Must come before the copy is added: otherwise the last copy needed would be both kept and paid
  // for.
  const int32_t exchangePrice = GetExchangePrice(unit);
  if (exchangePrice == 0) AddCopies(account_, unit, 1);
  AddCurrency(account_, {.Gold = exchangePrice});
  shown->set_softcurrency(shown->softcurrency() + exchangePrice);
  auto& units = *shown->mutable_units();
  const auto found = std::ranges::find(units, unit.UID(), &dtos::inventory::UnitReward::unitid);
  dtos::inventory::UnitReward* entry = found == units.end() ? units.Add() : &*found;
  entry->set_unitid(unit.UID());
  // The count includes exchanged copies. If 3 copies come at a price of 40 and only 1 was missing,
  // the entry shows count 3, overflow 2 and overflowsc 80.
  entry->set_count(entry->count() + 1);
  entry->set_overflow(entry->overflow() + (exchangePrice > 0));
  entry->set_overflowsc(entry->overflowsc() + exchangePrice);
}

// Zero means that the copy is kept. That holds for catalysts, for units not owned yet and for
// those with upgrades left to pay. The division rounds down, so a base price below 10 also gives
// 0.
int32_t Loot::GetExchangePrice(const Entity& unit) const {
  constexpr int32_t STORE_PRICE_RATIO = 10;
  if (IsCatalyst(&unit) || !FindUnit(account_, unit.UID()) || CountMissingCopies(account_, unit, data_) > 0) return 0;
  const core::UnitPurchaseCategory* category = GetCategory(data_.Data().game.unitpurchases(), GetRarityType(&unit));
  return category ? category->baseprice() / STORE_PRICE_RATIO : 0;
}

}  // namespace game::server
