// The keys that players open for rewards. Of several with one id the first counts.
#pragma once

#include <string_view>

#include "schemas/reward_keys.pb.h"

namespace game {

/// None if there is no such key.
const core::GachaKey* GetKey(const core::KeysConfig& config, std::string_view id);
/// The key of that type that players win in the arena, or none.
const core::GachaKey* FindArenaKey(const core::KeysConfig& config, int32_t arenaId, core::KeyType type);

// From 1 to 5. What has no tier is 0, and what is no tier has no type.

int32_t KeyTypeToTier(core::KeyType type);
core::KeyType TierToKeyType(int32_t tier);

// Where the key comes from. Zero is an origin, too.

inline bool IsPvP(const core::GachaKey& key) { return key.arena() >= 0; }
inline bool IsPvE(const core::GachaKey& key) { return key.campaign() >= 0; }
inline bool IsEvent(const core::GachaKey& key) { return key.event() >= 0; }

/// How many copies of units of the rarity the key gives at least.
int32_t GetMinRewardUnitsFromRarity(const core::GachaKey& key, core::RarityType rarity);

}  // namespace game
