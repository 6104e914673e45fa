// The endless calendar of daily rewards. Days are counted from 0. After the last reward it goes back to the one at
// `rewardCycleOffset`, so those before that come only once.
#pragma once

#include <optional>

#include "schemas/login_rewards.pb.h"

namespace game {

/// The index of the day's reward in `loginRewards`. There must be one.
int32_t GetCycledIndex(const client::LoginRewardsConfig& config, int32_t day);
/// The day's reward, with its `day` set. Nullopt if the calendar is empty.
std::optional<client::LoginReward> GetReward(const client::LoginRewardsConfig& config, int32_t day);

inline bool ContainsKey(const client::LoginReward& reward) { return reward.keytype() > 0; }
inline bool ContainsCurrency(const client::LoginReward& reward) {
  return reward.softcurrency() > 0 || reward.hardcurrency() > 0;
}
inline bool IsEmpty(const client::LoginReward& reward) { return !ContainsKey(reward) && !ContainsCurrency(reward); }

}  // namespace game
