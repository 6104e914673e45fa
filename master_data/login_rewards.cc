#include "master_data/login_rewards.h"

#include <algorithm>

namespace game {

int32_t GetCycledIndex(const client::LoginRewardsConfig& config, int32_t day) {
  const int32_t count = config.loginrewards_size();
  const int32_t offset = std::clamp(config.rewardcycleoffset(), 0, count - 1);
  return day < count ? std::max(day, 0) : offset + (day - offset) % (count - offset);
}

std::optional<client::LoginReward> GetReward(const client::LoginRewardsConfig& config, int32_t day) {
  if (config.loginrewards().empty()) return std::nullopt;
  client::LoginReward reward = config.loginrewards(GetCycledIndex(config, day));
  reward.set_day(day + 1);
  return reward;
}

}  // namespace game
