#include "server/player_keys.h"

#include <algorithm>

#include "master_data/reward_keys.h"
#include "protocol/campaign_progress.h"
#include "server/game_server.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

using dtos::inventory::ForgeType;
using dtos::inventory::ProgressType;

constexpr int32_t NOWHERE = -1;
constexpr int32_t FORGE_NOT_STARTED = -1;

int32_t GetSecondsUntil(int64_t time, int64_t now) { return static_cast<int32_t>(std::max<int64_t>(0, time - now)); }

}  // namespace

int32_t GetNewestCampaign(const Account& account, const GameData& data) {
  return GetHighestUnlockedCampaignId(GetCampaignProgress(account, data.campaigns));
}

int32_t GetNewestArena(const Account& account, const GameData& data) {
  return HasUnlockedRankedPlay(account, data.campaigns) ? account.arena() : NOWHERE;
}

const core::GachaKey* FindStoryKey(const Account& account, const GameData& data, core::KeyType type) {
  return FindNewestKey(data.keys, type, GetNewestCampaign(account, data), NOWHERE);
}

const core::GachaKey* FindVersusKey(const Account& account, const GameData& data, core::KeyType type) {
  return FindNewestKey(data.keys, type, NOWHERE, GetNewestArena(account, data));
}

// ---- Forges

Forge* FindForge(Account& account, std::string_view id) {
  const auto found = std::ranges::find(*account.mutable_forges(), id, &Forge::id);
  return found == account.mutable_forges()->end() ? nullptr : &*found;
}

const core::GachaKey* GetForgeKey(const Forge& forge, const Account& account, const GameData& data) {
  if (forge.type() != dtos::inventory::Free) return GetKey(data.keys, forge.keyid());
  return FindNewestKey(data.keys, core::Free, GetNewestCampaign(account, data), GetNewestArena(account, data));
}

int32_t GetSecondsLeft(const Forge& forge, int64_t now) { return GetSecondsUntil(forge.readyat(), now); }

bool IsAnyCharging(const Account& account, ForgeType type, int64_t now) {
  return std::ranges::any_of(
      account.forges(), [&](const Forge& forge) { return forge.type() == type && GetSecondsLeft(forge, now) > 0; });
}

std::string PutIntoForge(Account& account, const GameData& data, const std::string& keyId, ForgeType type) {
  for (Forge& forge : *account.mutable_forges()) {
    if (forge.type() != type || GetForgeKey(forge, account, data)) continue;
    forge.set_keyid(keyId);
    forge.clear_readyat();
    return forge.id();
  }
  return "";
}

void AnswerForges(Request& request) {
  Account& account = request.Player();
  const int64_t now = ToEpochSeconds(request.Server().Now());
  dtos::inventory::Forges forges;
  for (Forge& forge : *account.mutable_forges()) {
    dtos::inventory::Forge* shown = forges.add_forges();
    shown->set_id(forge.id());
    shown->set_type(forge.type());
    const core::GachaKey* key = GetForgeKey(forge, account, request.Server().Data());
    if (!key) continue;
    forge.set_readyat(std::min(forge.readyat(), now + key->forgetime()));
    shown->set_keyid(key->id());
    shown->set_timeout(IsWaiting(forge) ? FORGE_NOT_STARTED : GetSecondsLeft(forge, now));
  }
  request.Answer(msgtypes::Forges, forges);
}

// ---- Bonus keys

BonusKeyMeter& GetMeter(Account& account, ProgressType type) {
  const auto found = std::ranges::find(*account.mutable_bonuskeys(), type, &BonusKeyMeter::type);
  if (found != account.mutable_bonuskeys()->end()) return *found;
  BonusKeyMeter* meter = account.add_bonuskeys();
  meter->set_type(type);
  return *meter;
}

int32_t GetSize(const BonusKeyMeter& meter, const GameData& data) {
  const core::BonusKeySettings& settings = data.economy.bonuskeys();
  return meter.type() == dtos::inventory::Progress_PvP ? settings.rankedwins() : settings.siegewins();
}

int64_t GetRest(const GameData& data) { return int64_t{data.economy.bonuskeys().resthours()} * 3600; }

const core::GachaKey* GetBonusKey(const BonusKeyMeter& meter, const Account& account, const GameData& data) {
  return meter.type() == dtos::inventory::Progress_PvP ? FindVersusKey(account, data, core::Bonus)
                                                       : FindStoryKey(account, data, core::Bonus);
}

void CountWin(Account& account, const GameData& data, ProgressType type) {
  BonusKeyMeter& meter = GetMeter(account, type);
  meter.set_wins(std::min(meter.wins() + 1, GetSize(meter, data)));
}

void AnswerBonusKeys(Request& request) {
  Account& account = request.Player();
  const GameData& data = request.Server().Data();
  const int64_t now = ToEpochSeconds(request.Server().Now());
  dtos::inventory::ProgressKeys keys;
  for (const ProgressType type : {dtos::inventory::Progress_PvE, dtos::inventory::Progress_PvP}) {
    BonusKeyMeter& meter = GetMeter(account, type);
    meter.set_restsuntil(std::min(meter.restsuntil(), now + GetRest(data)));
    dtos::inventory::ProgressKey* shown = keys.add_progresskeys();
    shown->set_type(type);
    shown->set_score(std::min(meter.wins(), GetSize(meter, data)));
    shown->set_maxscore(GetSize(meter, data));
    shown->set_cooldown(GetSecondsUntil(meter.restsuntil(), now));
    if (const core::GachaKey* key = GetBonusKey(meter, account, data)) shown->set_keyid(key->id());
  }
  request.Answer(msgtypes::ProgressKeys, keys);
}

}  // namespace game::server
