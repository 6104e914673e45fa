#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/daily_rewards/login_reward_display.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/toolkit/popups/popup_trigger.h"

namespace game {

class ResultsCurrencyReward;
class ResultsKeyReward;

/// The calendar of daily rewards. Its animator has the bool "IsClaimable", the triggers below, and the state "Idle". It
/// calls `OnRewardsShown` once the player has seen what they got, and so may a tap before that.
/// menus/daily_rewards/calendar.yaml shows its fields.
class LoginRewardPopup final : public SceneComponent, public IEventSender, public IInputReceiver {
 public:
  /// The player is back from the contents of a key.
  static constexpr char REWARD_CLAIMED_INPUT[] = "RewardClaimed";
  /// The back key and the cross ask the calendar, so that nobody misses a reward.
  static constexpr char CANCEL_INPUT[] = "Cancel";
  static constexpr char GACHA_OUTPUT[] = "Gacha";
  static constexpr char CLOSE_OUTPUT[] = "Close";

  static constexpr char STARTED_CLAIMING_TRIGGER[] = "StartedClaiming";
  static constexpr char RECEIVED_KEY_TRIGGER[] = "ReceivedKey";
  static constexpr char RECEIVED_HARD_CURRENCY_TRIGGER[] = "ReceivedHardCurrency";
  static constexpr char RECEIVED_SOFT_CURRENCY_TRIGGER[] = "ReceivedSoftCurrency";

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnStart() override;
  void UpdateRewardDisplays();
  void DrawCalendar();
  /// Days are counted from 0.
  LoginRewardDisplay& GetDisplay(int32_t day) const;
  void ClaimReward();
  Routine AwaitReward();
  void OnRewardClaimed(const ClaimedLoginReward& claimed);
  void OnRewardsShown();
  void ShowNextReward();
  void Cancel();

  WiredEvent<> startedClaiming_;
  WiredEvent<> rewardClaimed_;
  std::vector<Ref<LoginRewardDisplay>> rewardDisplays_;
  Ref<ResultsCurrencyReward> softCurrencyReward_;
  Ref<ResultsCurrencyReward> hardCurrencyReward_;
  Ref<ResultsKeyReward> keyReward_;

  std::optional<ClaimedLoginReward> shownReward_;  // while the player is looking at it
};

/// Opens the calendar by itself when a reward waits that the player hasn't seen yet.
class LoginRewardPopupTrigger final : public PopupTrigger {
  std::string EventName() const override { return "LoginReward"; }
  bool IsValid() const override;
};

}  // namespace game
