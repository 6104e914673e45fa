#include "client/player/keys/player_keys.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/content/documents.h"
#include "engine/core/clock.h"
#include "master_data/reward_keys.h"
#include "protocol/countdowns.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

template <class Body>
Body ForForge(const std::string& forgeId) {
  Body body;
  body.set_forgeid(forgeId);
  return body;
}

template <class Rewards>
auto FindReward(Rewards& rewards, const dtos::inventory::GachaReward& wanted) {
  return std::ranges::find_if(rewards, [bytes = ProtoUtils::ToBytes(wanted)](const auto& reward) {
    return ProtoUtils::ToBytes(reward) == bytes;
  });
}

}  // namespace

void PlayerKeys::StartCharging(const std::string& forgeId) {
  ForgeWork.Ask(msgtypes::ForgeStart, ForForge<dtos::inventory::ForgeStart>(forgeId));
}

void PlayerKeys::Rush(const std::string& forgeId) {
  ForgeWork.Ask(msgtypes::ForgeFinish, ForForge<dtos::inventory::ForgeFinish>(forgeId));
}

void PlayerKeys::Open(const std::string& forgeId) {
  KeyOpening.Ask(msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>(forgeId), {msgtypes::GachaReward});
}

void PlayerKeys::ClaimBonusKey(dtos::inventory::ProgressType type) {
  dtos::inventory::ProgressClaim claim;
  claim.set_type(type);
  KeyOpening.Ask(msgtypes::ProgressKeyClaim, std::move(claim), {msgtypes::GachaReward});
}

const dtos::inventory::GachaReward* PlayerKeys::GetUnseenReward() const {
  const auto& rewards = account_->Data().Stored().unseenrewards();
  return rewards.empty() ? nullptr : &rewards[0];
}

std::vector<dtos::inventory::GachaReward> PlayerKeys::GetOtherUnseenRewards(
    const dtos::inventory::GachaReward& reward) const {
  const auto& rewards = account_->Data().Stored().unseenrewards();
  std::vector<dtos::inventory::GachaReward> others(rewards.begin(), rewards.end());
  if (const auto found = FindReward(others, reward); found != others.end()) others.erase(found);
  return others;
}

// An answer can arrive twice.
void PlayerKeys::OnKeyOpened(const dtos::inventory::GachaReward& reward) {
  auto& rewards = *account_->Data().Stored().mutable_unseenrewards();
  if (FindReward(rewards, reward) != rewards.end()) return;
  *rewards.Add() = reward;
  account_->SaveLocalPlayerData();
}

void PlayerKeys::MarkRewardSeen(const dtos::inventory::GachaReward& reward) {
  auto& rewards = *account_->Data().Stored().mutable_unseenrewards();
  const auto seen = FindReward(rewards, reward);
  if (seen == rewards.end()) return;
  rewards.erase(seen);
  account_->SaveLocalPlayerData();
}

Shared<core::GachaKey> PlayerKeys::GetKey(const std::string& id) {
  const auto config = GetDocument<core::KeysConfig>();
  return {config, game::GetKey(*config, id)};
}

int32_t PlayerKeys::GetSecondsLeft(const Forge& forge) {
  if (!IsReadyToCraft(forge.Message)) return static_cast<int32_t>(std::ceil(TimeRemaining(forge, Time().UtcNow())));
  const Shared<core::GachaKey> key = GetKey(forge.Message.keyid());
  return key ? key->forgetime() : 0;
}

int32_t PlayerKeys::GetRushPrice(const Forge& forge) {
  const Shared<core::GachaKey> key = GetKey(forge.Message.keyid());
  return key ? RushHardCurrencyCost(key->rushhcostperminute(), GetSecondsLeft(forge)) : 0;
}

int32_t PlayerKeys::GetMissingHardCurrency(int32_t price) const {
  return std::max(0, price - account_->Data().GetWealth().Gems);
}

Shared<PlayerKeys::Forge> PlayerKeys::FindChargingForge(dtos::inventory::ForgeType type) const {
  const UtcTime now = Time().UtcNow();
  const auto& forges = account_->Data().Forges();
  const auto found = std::ranges::find_if(
      forges, [&](const auto& forge) { return forge->Message.type() == type && IsCrafting(*forge, now); });
  return found != forges.end() ? *found : nullptr;
}

int32_t PlayerKeys::GetKeysOfInterestCount() const {
  const UtcTime now = Time().UtcNow();
  const LocalPlayerData& data = account_->Data();
  const auto keys = std::ranges::count_if(data.Forges(), [&](const auto& forge) {
    const dtos::inventory::ForgeType type = forge->Message.type();
    return type != dtos::inventory::Free &&
           (IsReadyToUse(*forge, now) || (IsReadyToCraft(forge->Message) && !FindChargingForge(type)));
  });
  const auto bonusKeys = std::ranges::count_if(data.BonusKeys(), [&](const auto& key) {
    return key->Message.score() >= key->Message.maxscore() && TimeRemaining(*key, now) <= 0;
  });
  return static_cast<int32_t>(keys + bonusKeys);
}

}  // namespace game
