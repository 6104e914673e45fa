#include "client/player/keys/player_keys.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "protocol/countdowns.h"

namespace game {

int32_t PlayerKeys::GetKeysOfInterestCount() const {
  const UtcTime now = Time().UtcNow();
  const LocalPlayerData& data = account_->Data();
  // Only one forge of each type can work at a time.
  const auto isBusy = [&](dtos::inventory::ForgeType type) {
    return std::ranges::any_of(
        data.Forges(), [&](const auto& forge) { return forge->Message.type() == type && IsCrafting(*forge, now); });
  };
  const auto keys = std::ranges::count_if(data.Forges(), [&](const auto& forge) {
    const dtos::inventory::ForgeType type = forge->Message.type();
    return type != dtos::inventory::Free &&
           (IsReadyToUse(*forge, now) || (IsReadyToCraft(forge->Message) && !isBusy(type)));
  });
  const auto bonusKeys = std::ranges::count_if(
      data.BonusKeys(), [](const auto& key) { return key->Message.score() >= key->Message.maxscore(); });
  return static_cast<int32_t>(keys + bonusKeys);
}

}  // namespace game
