// The keys that players open for rewards. If several have the same id, look-ups find the first.
#pragma once

#include <string_view>

#include "schemas/reward_keys.pb.h"

namespace game {

/// Null if there is no such key.
const core::GachaKey* GetKey(const core::KeysConfig& config, std::string_view id);
/// The key of that type that players win in the arena, or null.
const core::GachaKey* FindArenaKey(const core::KeysConfig& config, int32_t arenaId, core::KeyType type);
/// The best key of that type for a player who has got to that campaign and arena, or null. -1 excludes the keys of all
/// campaigns or of all arenas.
const core::GachaKey* FindNewestKey(const core::KeysConfig& config, core::KeyType type, int32_t campaign,
                                    int32_t arena);

// Tiers go from 1 to 5. A type without a tier gives 0, and an invalid tier gives `None`.

int32_t KeyTypeToTier(core::KeyType type);
core::KeyType TierToKeyType(int32_t tier);

// Where the key is won. 0 is a valid id, so "not there" is a negative number.

inline bool IsPvP(const core::GachaKey& key) { return key.arena() >= 0; }
inline bool IsPvE(const core::GachaKey& key) { return key.campaign() >= 0; }
inline bool IsEvent(const core::GachaKey& key) { return key.event() >= 0; }

/// The minimum number of unit copies of that rarity that the key gives.
int32_t GetMinRewardUnitsFromRarity(const core::GachaKey& key, core::RarityType rarity);

}  // namespace game
