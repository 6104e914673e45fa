#include "master_data/reward_keys.h"

#include <algorithm>
#include <array>
#include <utility>

namespace game {
namespace {

constexpr std::array TIERS = {core::Alpha, core::Beta, core::Gamma, core::Delta, core::Omega};

}  // namespace

const core::GachaKey* GetKey(const core::KeysConfig& config, std::string_view id) {
  const auto found = std::ranges::find(config.keys(), id, &core::GachaKey::id);
  return found == config.keys().end() ? nullptr : &*found;
}

const core::GachaKey* FindArenaKey(const core::KeysConfig& config, int32_t arenaId, core::KeyType type) {
  for (const core::GachaKey& key : config.keys()) {
    if (key.type() == type && IsPvP(key) && key.arena() == arenaId) return &key;
  }
  return nullptr;
}

const core::GachaKey* FindNewestKey(const core::KeysConfig& config, core::KeyType type, int32_t campaign,
                                    int32_t arena) {
  const auto getOrigin = [](const core::GachaKey& key) { return std::pair(key.campaign(), key.arena()); };
  const core::GachaKey* newest = nullptr;
  for (const core::GachaKey& key : config.keys()) {
    if (key.type() != type || IsEvent(key) || key.campaign() > campaign || key.arena() > arena) continue;
    if (!newest || getOrigin(key) > getOrigin(*newest)) newest = &key;
  }
  return newest;
}

int32_t KeyTypeToTier(core::KeyType type) {
  const auto found = std::ranges::find(TIERS, type);
  return found == TIERS.end() ? 0 : static_cast<int32_t>(found - TIERS.begin()) + 1;
}

core::KeyType TierToKeyType(int32_t tier) {
  return tier >= 1 && tier <= static_cast<int32_t>(TIERS.size()) ? TIERS[static_cast<size_t>(tier) - 1] : core::None;
}

int32_t GetMinRewardUnitsFromRarity(const core::GachaKey& key, core::RarityType rarity) {
  int32_t count = 0;
  for (const core::UnitRarityCount& units : key.unitrewards()) {
    if (units.rarity() == rarity) count += units.mininstancecount();
  }
  return count;
}

}  // namespace game
