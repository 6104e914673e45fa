// The forges and the bonus keys of an account. Times are in whole seconds since 1970, so the seconds that are left are
// rounded up, and the client never thinks that a key is ready too early.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "master_data/game_data.h"
#include "schemas/server/account.pb.h"
#include "server/request.h"

namespace game::server {

// ---- The campaign and the arena that the player has got to, by their ids. The arena is -1 before the first one.

int32_t GetNewestCampaign(const Account& account, const GameData& data);
int32_t GetNewestArena(const Account& account, const GameData& data);

// Their keys. Null if there is none of that type.

const core::GachaKey* FindStoryKey(const Account& account, const GameData& data, core::KeyType type);
const core::GachaKey* FindVersusKey(const Account& account, const GameData& data, core::KeyType type);

// ---- Forges

/// Null if the player has no such forge.
Forge* FindForge(Account& account, std::string_view id);
/// Null if the forge is empty.
const core::GachaKey* GetForgeKey(const Forge& forge, const Account& account, const GameData& data);
/// Whether charging hasn't started.
inline bool IsWaiting(const Forge& forge) { return forge.readyat() == 0; }
/// 0 if the key is ready.
int32_t GetSecondsLeft(const Forge& forge, int64_t now);
/// Only one forge of each type can charge at a time.
bool IsAnyCharging(const Account& account, dtos::inventory::ForgeType type, int64_t now);
/// Returns the forge's id, or an empty text if all are full.
std::string PutIntoForge(Account& account, const GameData& data, const std::string& keyId,
                         dtos::inventory::ForgeType type);

// ---- Bonus keys

BonusKeyMeter& GetMeter(Account& account, dtos::inventory::ProgressType type);
/// How many wins fill it.
int32_t GetSize(const BonusKeyMeter& meter, const GameData& data);
/// The seconds until it can be claimed again.
int64_t GetRest(const GameData& data);
/// Null if the player hasn't got far enough for one.
const core::GachaKey* GetBonusKey(const BonusKeyMeter& meter, const Account& account, const GameData& data);
void CountWin(Account& account, const GameData& data, dtos::inventory::ProgressType type);

// Each of these sends the client its current state. After a clock that was ahead has been put right, they also see to
// it that nobody waits longer than if they started now.

void AnswerForges(Request& request);
void AnswerBonusKeys(Request& request);

}  // namespace game::server
