#include "client/player/login_rewards/login_reward_service.h"

#include <stdexcept>

#include "base/log.h"
#include "client/content/documents.h"
#include "master_data/login_rewards.h"

namespace game {

LoginRewardService::LoginRewardService(MainConnection& connection, TutorialService& tutorial)
    : tutorialService_(&tutorial), claim_(connection) {
  claim_.Answered.Subscribe<&LoginRewardService::OnAnswered>(this);
  connection.Subscribe<&LoginRewardService::OnLoginRewardStatusChanged>(msgtypes::LoginReward, this);
}

client::LoginReward LoginRewardService::GetLoginRewardAtIndex(int32_t index) {
  return GetReward(*GetDocument<client::LoginRewardsConfig>(), index).value_or(client::LoginReward());
}

void LoginRewardService::OnLoginRewardStatusChanged(const dtos::inventory::LoginRewarded& state) {
  Log::Info("[LoginRewardService] Login rewards received:\n{}", ToLogText(state));
  state_ = state;
  StateChanged.Raise();
}

void LoginRewardService::ClaimLoginReward() {
  if (IsClaimingReward()) {
    throw std::logic_error("[LoginRewardService] Unable to claim login rewards. Service is already claiming.");
  }
  if (!IsCurrentRewardClaimable()) {
    throw std::logic_error("[LoginRewardService] Trying to claim rewards while no login reward is available.");
  }
  Log::Info("[ClaimLoginRewardRequest] Sending 'ClaimLoginReward' message to server...");
  claimedReward_ = CurrentReward();
  claim_.Ask(msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward(),
             {msgtypes::GachaReward, msgtypes::WalletBalance});
}

void LoginRewardService::OnAnswered() {
  const auto* contents = claim_.Answer<dtos::inventory::GachaReward>();
  if (!contents && !claim_.Answer<dtos::inventory::WalletBalance>()) return;  // refused
  Log::Info("[ClaimLoginRewardRequest] Received {} from login rewards.", contents ? "gacha reward" : "wallet udpate");
  if (CurrentRewardIndex() < claimedReward_.day()) {
    // The server has sent no new state with the reward.
    state_.set_rewarded(false);
    state_.set_counter(state_.counter() + 1);
    state_.set_nextclaimable(claimedReward_.day());
  }
  ClaimedLoginReward claimed{claimedReward_, std::nullopt};
  if (contents) claimed.KeyContents = *contents;
  LoginRewardClaimed.Raise(claimed);
}

}  // namespace game
