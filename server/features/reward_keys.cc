// The keys that players charge, earn and open. Whoever is too early or too late gets the present state.
#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "protocol/countdowns.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/loot.h"
#include "server/player_keys.h"

namespace game::server {
namespace {

using dtos::inventory::ForgeType;

constexpr int64_t LONG_AGO = 1;  // for the first free key, which is ready at once

int64_t GetNow(Request& request) { return ToEpochSeconds(request.Server().Now()); }

/// The contents end the client's wait, so they come last.
void AnswerContents(Request& request, const core::GachaKey& key, dtos::inventory::GachaSource source,
                    void (*answerState)(Request&)) {
  const dtos::inventory::GachaReward contents =
      Loot(request.Server().Battles(), request.Server().Dice(), request.Player()).OpenKey(key, source);
  AnswerWalletAndUnits(request);
  answerState(request);
  request.Answer(msgtypes::GachaReward, contents);
}

// ---- Forges

void GiveForges(Account& account, ForgeType type, int32_t count) {
  const auto owned = std::ranges::count(account.forges(), type, &Forge::type);
  for (auto i = owned + 1; i <= count; ++i) {
    Forge* forge = account.add_forges();
    forge->set_id(fmt::format("{}_{}", dtos::inventory::ForgeType_Name(type), i));
    forge->set_type(type);
    if (type == dtos::inventory::Free) forge->set_readyat(LONG_AGO);
  }
}

void GiveMissingForges(Request& request) {
  const core::NewAccountSettings& start = request.Server().Data().economy.newaccount();
  GiveForges(request.Player(), dtos::inventory::PvE, start.pveforges());
  GiveForges(request.Player(), dtos::inventory::PvP, start.pvpforges());
  GiveForges(request.Player(), dtos::inventory::Free, 1);
}

/// New game data may lack a key that somebody has earned, such as one of an event. It would be lost, and while it
/// charged, no other could. So the plainest key of the same kind takes its place.
void ReplaceUnknownKeys(Request& request) {
  Account& account = request.Player();
  const GameData& data = request.Server().Data();
  for (Forge& forge : *account.mutable_forges()) {
    if (forge.keyid().empty() || GetForgeKey(forge, account, data)) continue;
    const auto find = forge.type() == dtos::inventory::PvP ? FindVersusKey : FindStoryKey;
    const core::GachaKey* key = find(account, data, core::Alpha);
    forge.set_keyid(key ? key->id() : "");
    if (!key) forge.clear_readyat();
  }
}

void GiveFirstKey(Request& request) {
  const GameData& data = request.Server().Data();
  GiveMissingForges(request);
  PutIntoForge(request.Player(), data, data.economy.newaccount().firstkey(), dtos::inventory::PvE);
}

Forge& GetForge(Request& request, const std::string& id) {
  Forge* forge = FindForge(request.Player(), id);
  Require(forge, "The player has no such forge");
  return *forge;
}

void StartCharging(Request& request, const dtos::inventory::ForgeStart& wish) {
  Forge& forge = GetForge(request, wish.forgeid());
  const core::GachaKey* key = GetForgeKey(forge, request.Player(), request.Server().Data());
  if (key && IsWaiting(forge) && !IsAnyCharging(request.Player(), forge.type(), GetNow(request))) {
    forge.set_readyat(GetNow(request) + key->forgetime());
  }
  AnswerForges(request);
}

/// Also for a key that isn't charging yet.
void Rush(Request& request, const dtos::inventory::ForgeFinish& wish) {
  Forge& forge = GetForge(request, wish.forgeid());
  Require(forge.type() != dtos::inventory::Free, "The free key can't be rushed");
  const core::GachaKey* key = GetForgeKey(forge, request.Player(), request.Server().Data());
  const int32_t secondsLeft = key && IsWaiting(forge) ? key->forgetime() : GetSecondsLeft(forge, GetNow(request));
  if (key && secondsLeft > 0) {
    const int32_t price = RushHardCurrencyCost(key->rushhcostperminute(), secondsLeft);
    if (price <= request.Player().wallet().hard_currency()) {
      AddCurrency(request.Player(), {.Gems = -price});
      forge.set_readyat(GetNow(request));
    }
  }
  AnswerWallet(request);
  AnswerForges(request);
}

void OpenForge(Request& request, const dtos::inventory::ForgeOpen& wish) {
  Forge& forge = GetForge(request, wish.forgeid());
  const core::GachaKey* key = GetForgeKey(forge, request.Player(), request.Server().Data());
  if (!key || IsWaiting(forge) || GetSecondsLeft(forge, GetNow(request)) > 0) return AnswerForges(request);
  if (forge.type() == dtos::inventory::Free) {
    forge.set_readyat(GetNow(request) + key->forgetime());
    return AnswerContents(request, *key, dtos::inventory::FreeKey, AnswerForges);
  }
  forge.clear_keyid();
  forge.clear_readyat();
  const auto source = forge.type() == dtos::inventory::PvP ? dtos::inventory::PvpKey : dtos::inventory::PveKey;
  AnswerContents(request, *key, source, AnswerForges);
}

// ---- Bonus keys

void ClaimBonusKey(Request& request, const dtos::inventory::ProgressClaim& claim) {
  Require(dtos::inventory::ProgressType_IsValid(claim.type()), "There is no such bonus key");
  const GameData& data = request.Server().Data();
  BonusKeyMeter& meter = GetMeter(request.Player(), claim.type());
  const core::GachaKey* key = GetBonusKey(meter, request.Player(), data);
  if (!key || meter.wins() < GetSize(meter, data) || meter.restsuntil() > GetNow(request)) {
    return AnswerBonusKeys(request);
  }
  meter.set_wins(0);
  meter.set_restsuntil(GetNow(request) + GetRest(data));
  const bool isVersus = claim.type() == dtos::inventory::Progress_PvP;
  AnswerContents(request, *key, isVersus ? dtos::inventory::PvPProgressKey : dtos::inventory::PvEProgressKey,
                 AnswerBonusKeys);
}

}  // namespace

void AddRewardKeys(Features& features, GameServer& server) {
  const core::BonusKeySettings& settings = server.Data().economy.bonuskeys();
  if (settings.siegewins() < 1 || settings.rankedwins() < 1) {
    throw std::runtime_error("[GameServer] economy: bonusKeys needs siegeWins and rankedWins");
  }
  features.OnRegister.push_back(GiveFirstKey);
  features.BeforeLogin.push_back(GiveMissingForges);
  features.BeforeLogin.push_back(ReplaceUnknownKeys);
  features.OnLogin.push_back(AnswerForges);
  features.OnLogin.push_back(AnswerBonusKeys);
  features.Handle(msgtypes::ForgeStart, StartCharging);
  features.Handle(msgtypes::ForgeFinish, Rush);
  features.Handle(msgtypes::ForgeOpen, OpenForge);
  features.Handle(msgtypes::ProgressKeyClaim, ClaimBonusKey);
}

}  // namespace game::server
