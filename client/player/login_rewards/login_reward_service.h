#pragma once

#include <chrono>
#include <optional>
#include <utility>

#include "client/connection/server_request.h"
#include "client/player/tutorial/tutorial_service.h"
#include "engine/core/clock.h"
#include "schemas/login_rewards.pb.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/reward_keys.pb.h"

namespace game {

/// A daily reward that the player has got.
struct ClaimedLoginReward {
  client::LoginReward Reward;
  std::optional<dtos::inventory::GachaReward> KeyContents;  // if it is a key
};

/// The daily rewards. The server says which is next and whether it waits; the player can claim it once the combat
/// training is done.
class LoginRewardService final : public Object, public IInitializationService {
 public:
  LoginRewardService(MainConnection& connection, TutorialService& tutorial);

  bool IsInitialized() const override { return tutorialService_->IsInitialized(); }

  bool HasUnlockedLoginRewards() const { return tutorialService_->IsCombatTrainingDone(); }
  bool IsCurrentRewardClaimable() const { return HasUnlockedLoginRewards() && state_.rewarded(); }
  /// Whether a reward waits that the calendar hasn't shown yet today.
  bool HasUnseenLoginReward() const { return IsCurrentRewardClaimable() && shown_ != RewardOfToday(); }
  /// Does nothing if no reward waits.
  void MarkLoginRewardShown() {
    if (IsCurrentRewardClaimable()) shown_ = RewardOfToday();
  }

  int32_t LoginCounter() const { return state_.counter(); }
  /// The day, counted from 0, of the next reward.
  int32_t CurrentRewardIndex() const { return state_.nextclaimable(); }
  client::LoginReward CurrentReward() const { return GetLoginRewardAtIndex(CurrentRewardIndex()); }
  static client::LoginReward GetLoginRewardAtIndex(int32_t index);

  bool IsClaimingReward() const { return claim_.IsUnanswered(); }
  /// Throws if a claim is under way, or if nothing is claimable. It goes on if its screen closes.
  void ClaimLoginReward();

  /// After the server has answered, and `StateChanged`. If it refuses, there is only that: the player has claimed the
  /// reward on another device.
  Signal<const ClaimedLoginReward&> LoginRewardClaimed;
  Signal<> StateChanged;

 private:
  using DatedReward = std::pair<int32_t, std::chrono::sys_days>;

  DatedReward RewardOfToday() const {
    return {CurrentRewardIndex(), std::chrono::floor<std::chrono::days>(Time().UtcNow())};
  }
  void OnLoginRewardStatusChanged(const dtos::inventory::LoginRewarded& state);
  void OnAnswered();

  Ref<TutorialService> tutorialService_;
  ServerRequest claim_;
  client::LoginReward claimedReward_;
  dtos::inventory::LoginRewarded state_;
  std::optional<DatedReward> shown_;
};

}  // namespace game
