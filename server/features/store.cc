// The store: what it offers to each player, and their purchases.
//
// A purchase that comes too late, for an ended offer or at an old price, gets the present catalogue and offer. The
// client knows by the first answer how it went: after a sale, that is the wallet.
#include "server/store.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <set>
#include <vector>

#include "base/text.h"
#include "master_data/key_contents.h"
#include "master_data/reward_keys.h"
#include "master_data/store_prices.h"
#include "master_data/unit_prices.h"
#include "server/crypto.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/loot.h"
#include "server/player_keys.h"
#include "simulation/entities/entity_extensions.h"

namespace game::server {
namespace {

using dtos::store::Purchase;

constexpr size_t OFFERED_UNITS = 6;

// ---- The catalogue

/// The keys of the campaigns and arenas that the player has reached. Those of the later ones hold more, so they come
/// first.
std::vector<const core::GachaKey*> GetSoldKeys(Request& request) {
  const GameData& data = request.Server().Data();
  const int32_t campaign = GetNewestCampaign(request.Player(), data);
  const int32_t arena = GetNewestArena(request.Player(), data);
  std::vector<const core::GachaKey*> keys;
  for (const core::GachaKey& key : data.keys.keys()) {
    const bool isReached = IsPvP(key) ? key.arena() <= arena : IsPvE(key) && key.campaign() <= campaign;
    if (isReached && key.hardcurrencycost() > 0) keys.push_back(&key);
  }
  std::ranges::stable_sort(keys, std::ranges::greater(),
                           [](const core::GachaKey* key) { return std::max(key->campaign(), key->arena()); });
  return keys;
}

dtos::store::InAppPurchases GetCatalogue(Request& request) {
  const core::StoreConfig& store = request.Server().Data().store;
  dtos::store::InAppPurchases catalogue;
  *catalogue.mutable_hcstorelisting() = store.hardcurrencypacks();
  *catalogue.mutable_scpackstorelisting() = store.softcurrencypacks();
  for (const core::GachaKey* key : GetSoldKeys(request)) {
    dtos::store::KeyInAppPurchase* listed = catalogue.add_keysstorelisting();
    listed->set_id(key->id());
    listed->set_hccost(key->hardcurrencycost());
    listed->set_type(IsPvP(*key) ? dtos::store::PvP : dtos::store::PvE);
  }
  return catalogue;
}

// ---- The daily offer of units

const core::UnitPurchaseCategory* GetPriceCategory(Request& request, const Entity* unit) {
  return unit && !IsCatalyst(unit) ? GetCategory(request.Server().Data().game.unitpurchases(), GetRarityType(unit))
                                   : nullptr;
}

/// The ids of the units that the player owns or could find in a key.
std::set<std::string> GetKnownUnits(Request& request) {
  const GameData& data = request.Server().Data();
  std::set<std::string> ids;
  for (const dtos::inventory::Unit& unit : request.Player().units()) ids.insert(unit.id());
  core::GachaKey key;  // from everywhere that the player has been
  key.set_campaign(GetNewestCampaign(request.Player(), data));
  key.set_arena(GetNewestArena(request.Player(), data));
  key.set_event(-1);
  for (KeyUnits& units : GetKeyUnits(key, data.campaigns, request.Server().Battles().Blueprints())) {
    ids.merge(units.Ids);
  }
  return ids;
}

std::vector<const Entity*> DrawUnits(Request& request) {
  const EntityLibrary& blueprints = request.Server().Battles().Blueprints();
  // The first unit of another house has to come from a key, because its reveal presents that house.
  std::set<core::House> houses;
  for (const dtos::inventory::Unit& unit : request.Player().units()) houses.insert(GetHouse(blueprints.Get(unit.id())));
  std::vector<const Entity*> units;
  for (const std::string& id : GetKnownUnits(request)) {
    const Entity* unit = blueprints.Get(id);
    if (GetPriceCategory(request, unit) && houses.contains(GetHouse(unit))) units.push_back(unit);
  }
  for (size_t i = 0; i < units.size(); ++i) {
    const int32_t last = static_cast<int32_t>(units.size()) - 1;
    std::swap(units[i], units[static_cast<size_t>(request.Server().Dice().Between(static_cast<int32_t>(i), last))]);
  }
  // Copies that no upgrade will ever take are only offered when there is nothing else.
  std::ranges::stable_partition(units, [&](const Entity* unit) {
    return CountMissingCopies(request.Player(), *unit, request.Server().Battles()) > 0;
  });
  units.resize(std::min(units.size(), OFFERED_UNITS));
  std::ranges::stable_sort(units, std::ranges::greater(), GetRarityType);
  return units;
}

/// Makes a new offer if the last one has ended, and returns whether it did.
bool RenewOffer(Request& request) {
  const int64_t now = ToEpochSeconds(request.Server().Now());
  constexpr int64_t TWO_DAYS = 48 * 60 * 60;  // only an offer from when the clock was ahead has more left
  const int64_t timeLeft = request.Player().unitoffer().endsutc() - now;
  if (timeLeft > 0 && timeLeft <= TWO_DAYS) return false;
  dtos::store::UnitOffer offer;
  const auto today = std::chrono::floor<std::chrono::days>(request.Server().Now());
  offer.set_endsutc(ToEpochSeconds(today + std::chrono::days(1)));
  for (const Entity* unit : DrawUnits(request)) offer.add_unitslisting()->set_id(unit->UID());
  *request.Player().mutable_unitoffer() = offer;
  return true;
}

/// New game data may lack a unit that is on offer, or not sell it any more. Clients can't show it.
void RemoveUnsoldUnits(Request& request) {
  auto& units = *request.Player().mutable_unitoffer()->mutable_unitslisting();
  const auto isUnsold = [&](const dtos::store::UnitInAppPurchase& unit) {
    return !GetPriceCategory(request, request.Server().Battles().Blueprints().Get(unit.id()));
  };
  units.erase(std::remove_if(units.begin(), units.end(), isUnsold), units.end());
}

void AnswerOffer(Request& request) {
  dtos::store::UnitOffer offer = request.Player().unitoffer();
  // Rounded up, so that the offer has ended here when the client's countdown does.
  offer.set_secondsremaining(static_cast<int32_t>(offer.endsutc() - ToEpochSeconds(request.Server().Now())));
  request.Answer(msgtypes::UnitOffer, offer);
}

void AnswerStore(Request& request) {
  AnswerCatalogue(request);
  RenewOffer(request);
  AnswerOffer(request);
}

// ---- Purchases with the game's currencies. Each function returns false if it can't sell that now.

/// Whether the price is still what the player has seen, and they can pay it.
bool IsAgreed(const Purchase& wish, std::optional<int32_t> price, int32_t balance) {
  return price == wish.expectedprice() && *price <= balance;
}

bool SellUnit(Request& request, const Purchase& wish) {
  Account& account = request.Player();
  auto& units = *account.mutable_unitoffer()->mutable_unitslisting();
  const auto offered = std::ranges::find(units, wish.id(), &dtos::store::UnitInAppPurchase::id);
  if (offered == units.end() || wish.amount() < 1) return false;

  const Entity* unit = request.Server().Battles().Blueprints().Get(wish.id());
  const core::UnitPurchaseCategory* category = GetPriceCategory(request, unit);
  if (!category || wish.amount() > GetRemainingCopies(*category, offered->purchasedamount())) return false;
  const auto price = CalculateStorePrice(*category, wish.amount(), offered->purchasedamount());
  if (!IsAgreed(wish, price, account.wallet().soft_currency())) return false;

  AddCurrency(account, {.Gold = -*price});
  AddCopies(account, *unit, wish.amount());
  offered->set_purchasedamount(offered->purchasedamount() + wish.amount());
  AnswerWalletAndUnits(request);
  return true;
}

bool SellKey(Request& request, const Purchase& wish) {
  const std::vector<const core::GachaKey*> keys = GetSoldKeys(request);
  const auto found = std::ranges::find(keys, wish.id(), &core::GachaKey::id);
  if (found == keys.end()) return false;
  const core::GachaKey* key = *found;
  Account& account = request.Player();
  if (!IsAgreed(wish, key->hardcurrencycost(), account.wallet().hard_currency())) return false;
  AddCurrency(account, {.Gems = -key->hardcurrencycost()});
  const auto source = IsPvP(*key) ? dtos::inventory::PvpKey : dtos::inventory::PveKey;
  const dtos::inventory::GachaReward contents =
      Loot(request.Server().Battles(), request.Server().Dice(), account).OpenKey(*key, source);
  AnswerWalletAndUnits(request);
  request.Answer(msgtypes::GachaReward, contents);
  return true;
}

bool SellSoftCurrency(Request& request, const Purchase& wish) {
  const SoftCurrencyPacks& packs = request.Server().Data().store.softcurrencypacks();
  int32_t amount = wish.amount();
  std::optional<int32_t> price;
  if (wish.id() == CONVERSION_PRODUCT_ID) {
    price = GetHardCurrencyPrice(packs, amount);
  } else {
    const auto pack = std::ranges::find(packs, wish.id(), &dtos::store::SCInAppPurchase::id);
    if (pack == packs.end()) return false;
    amount = pack->scamount();
    price = pack->hccost();
  }
  // A balance stops at the largest number, and nobody should pay for what they don't get.
  const dtos::inventory::WalletBalance& wallet = request.Player().wallet();
  if (!IsAgreed(wish, price, wallet.hard_currency())) return false;
  if (amount > std::numeric_limits<int32_t>::max() - wallet.soft_currency()) return false;
  AddCurrency(request.Player(), {.Gold = amount, .Gems = -*price});
  AnswerWallet(request);
  return true;
}

// ---- Purchases with money

/// The transaction in "stand-in:<product id>:<transaction id>". No real platform is connected, so only the receipts of
/// the client's stand-in are understood.
std::optional<std::string> GetTransaction(Request& request, const Purchase& purchase) {
  if (!request.Server().Settings().TrustStandIns || purchase.receipt().size() > 256) return std::nullopt;
  const std::vector<std::string_view> parts = Split(purchase.receipt(), ':');
  if (parts.size() != 3 || parts[0] != "stand-in" || parts[1] != purchase.id() || parts[2].empty()) return std::nullopt;
  return std::string(parts[2]);
}

/// A receipt pays once. When it comes again, it still gets a success, so that the client can complete the purchase.
void Redeem(Request& request, const Purchase& purchase) {
  const HardCurrencyPacks& packs = request.Server().Data().store.hardcurrencypacks();
  const auto pack = std::ranges::find(packs, purchase.id(), &dtos::store::HCInAppPurchase::id);
  const std::optional<std::string> transaction = GetTransaction(request, purchase);
  dtos::store::PurchaseBundleValidated verdict;
  verdict.set_id(purchase.id());
  verdict.set_success(pack != packs.end() && transaction);
  if (verdict.success()) {
    if (request.Db().Execute("INSERT OR IGNORE INTO used_receipts VALUES (?, ?)",
                             {Digest(*transaction), request.From().PlayerId}) > 0) {
      AddCurrency(request.Player(), {.Gems = pack->hcamount()});
    }
    AnswerWallet(request);
  }
  request.Answer(msgtypes::PurchaseBundleValidated, verdict);
}

void Buy(Request& request, const Purchase& wish) {
  if (!wish.receipt().empty()) return Redeem(request, wish);
  Require(wish.amount() >= 0, "The amount is negative");
  const bool isNewOffer = RenewOffer(request);
  if (!SellUnit(request, wish) && !SellKey(request, wish) && !SellSoftCurrency(request, wish)) {
    return AnswerStore(request);
  }
  if (isNewOffer) AnswerOffer(request);  // the push at midnight leaves out players who have the new offer already
}

}  // namespace

void AnswerCatalogue(Request& request) { request.Answer(msgtypes::InAppPurchases, GetCatalogue(request)); }

void EndUnitOffer(Request& request, std::chrono::seconds delay) {
  dtos::store::UnitOffer& offer = *request.Player().mutable_unitoffer();
  offer.set_endsutc(std::min(offer.endsutc(), ToEpochSeconds(request.Server().Now() + delay)));
  RenewOffer(request);
  AnswerOffer(request);
}

void RenewUnitOffer(Request& request) {
  if (RenewOffer(request)) AnswerOffer(request);
}

void AddStore(Features& features, GameServer& server) {
  server.Db().ExecuteScript("CREATE TABLE IF NOT EXISTS used_receipts (digest TEXT PRIMARY KEY, player TEXT)");
  features.BeforeLogin.push_back(RemoveUnsoldUnits);
  features.OnLogin.push_back(AnswerStore);
  features.OnMidnight.push_back(RenewUnitOffer);
  features.Handle(msgtypes::Purchase, Buy);
}

}  // namespace game::server
