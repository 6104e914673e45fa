#include "client/menus/daily_rewards/login_reward_popup.h"

#include <utility>

#include "base/log.h"
#include "client/menus/results/reward_elements.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/player/data/player_data_service.h"
#include "engine/animation/animator.h"
#include "master_data/login_rewards.h"

namespace game {

bool LoginRewardPopupTrigger::IsValid() const {
  return PopupTrigger::IsValid() && Services::Get<LoginRewardService>().HasUnseenLoginReward();
}

void LoginRewardPopup::Describe(Fields& fields) {
  fields.Add("startedClaiming", startedClaiming_);
  fields.Add("rewardClaimed", rewardClaimed_);
  fields.Add("rewardDisplays", rewardDisplays_);
  fields.Add("softCurrencyReward", softCurrencyReward_);
  fields.Add("hardCurrencyReward", hardCurrencyReward_);
  fields.Add("keyReward", keyReward_);
  fields.Add("OnRewardsShown", &LoginRewardPopup::OnRewardsShown);
}

void LoginRewardPopup::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == REWARD_CLAIMED_INPUT) ShowNextReward();
  if (inputEvent == CANCEL_INPUT) Cancel();
}

void LoginRewardPopup::OnStart() {
  LoginRewardService& service = Services::Get<LoginRewardService>();
  service.LoginRewardClaimed.Subscribe<&LoginRewardPopup::OnRewardClaimed>(this);
  for (const Ref<LoginRewardDisplay>& day : rewardDisplays_) {
    day->SetDisplayCycle(static_cast<int32_t>(rewardDisplays_.size()));
    day->Clicked.Subscribe<&LoginRewardPopup::ClaimReward>(this);
  }
  DrawCalendar();
  service.StateChanged.Subscribe<&LoginRewardPopup::UpdateRewardDisplays>(this);
  if (service.IsClaimingReward()) Start(AwaitReward());  // since before the calendar was closed and opened again
}

void LoginRewardPopup::UpdateRewardDisplays() {
  // The day that is being claimed changes once its reward has been shown.
  if (!shownReward_ && !Services::Get<LoginRewardService>().IsClaimingReward()) DrawCalendar();
}

void LoginRewardPopup::DrawCalendar() {
  LoginRewardService& service = Services::Get<LoginRewardService>();
  service.MarkLoginRewardShown();

  const int32_t current = service.CurrentRewardIndex();
  const int32_t first = current - current % static_cast<int32_t>(rewardDisplays_.size());
  for (int32_t index = first; const Ref<LoginRewardDisplay>& day : rewardDisplays_) {
    using State = LoginRewardDisplay::State;
    day->SetData(LoginRewardService::GetLoginRewardAtIndex(index));
    if (index == current) {
      day->Owner().SetAsLastSibling();  // it overlaps its neighbours
      day->SetCurrentState(service.IsClaimingReward()           ? State::CurrentClaiming
                           : service.IsCurrentRewardClaimable() ? State::CurrentClaimable
                                                                : State::CurrentUnclaimable);
    } else {
      day->SetCurrentState(index < current ? State::Claimed : State::Upcoming);
    }
    ++index;
  }
  GetComponent<Animator>()->SetBool("IsClaimable", service.IsCurrentRewardClaimable());
}

LoginRewardDisplay& LoginRewardPopup::GetDisplay(int32_t day) const {
  return *rewardDisplays_[static_cast<size_t>(day) % rewardDisplays_.size()];
}

void LoginRewardPopup::ClaimReward() {
  LoginRewardService& service = Services::Get<LoginRewardService>();
  if (service.IsClaimingReward()) {
    return Log::Error("[LoginRewardPopup] Can't claim reward. Reward service is already busy claiming.");
  }
  const int32_t day = service.CurrentRewardIndex();
  service.ClaimLoginReward();
  GetDisplay(day).SetCurrentState(LoginRewardDisplay::State::CurrentClaiming);
  GetComponent<Animator>()->SetTrigger(STARTED_CLAIMING_TRIGGER);
  startedClaiming_.Raise();
  Start(AwaitReward());
}

Routine LoginRewardPopup::AwaitReward() {
  while (Services::Get<LoginRewardService>().IsClaimingReward()) co_await NextFrame();
  UpdateRewardDisplays();  // if the server has refused, as when the player has claimed it on another device
}

void LoginRewardPopup::OnRewardClaimed(const ClaimedLoginReward& claimed) {
  if (claimed.KeyContents) {
    Log::Info("[LoginRewardPopup] OnRewardClaimed, Gacha reward:\n{}", ToLogText(*claimed.KeyContents));
  }
  shownReward_ = claimed;
  const client::LoginReward& reward = claimed.Reward;
  GetDisplay(reward.day() - 1).SetCurrentState(LoginRewardDisplay::State::Claimed);
  const Ref<Animator> animator = GetComponent<Animator>();
  if (ContainsKey(reward) && claimed.KeyContents) {
    keyReward_->SetData(PlayerKeys::GetKey(claimed.KeyContents->keyid()), false);
    keyReward_->PlayIntroAnimation(0);
    animator->SetTrigger(RECEIVED_KEY_TRIGGER);
  } else if (reward.hardcurrency() > 0) {
    hardCurrencyReward_->SetCurrencyAmount(reward.hardcurrency());
    hardCurrencyReward_->PlayIntroAnimation(0);
    animator->SetTrigger(RECEIVED_HARD_CURRENCY_TRIGGER);
  } else if (reward.softcurrency() > 0) {
    softCurrencyReward_->SetCurrencyAmount(reward.softcurrency());
    softCurrencyReward_->PlayIntroAnimation(0);
    animator->SetTrigger(RECEIVED_SOFT_CURRENCY_TRIGGER);
  } else {
    Log::Error("[LoginRewardPopup] No rewards to show.");
    ShowNextReward();
  }
}

void LoginRewardPopup::OnRewardsShown() {
  const std::optional<ClaimedLoginReward> shown = std::exchange(shownReward_, std::nullopt);
  if (!shown) return;
  GetComponent<Animator>()->Play("Idle");
  if (!shown->KeyContents) return ShowNextReward();
  const auto contents = std::make_shared<const dtos::inventory::GachaReward>(*shown->KeyContents);
  SendEvent(GACHA_OUTPUT, {{GachaRewardScreen::GACHA_REWARD_PARAMETER, contents}});
}

void LoginRewardPopup::ShowNextReward() {
  shownReward_.reset();
  rewardClaimed_.Raise();
  UpdateRewardDisplays();
}

void LoginRewardPopup::Cancel() {
  if (shownReward_) return OnRewardsShown();
  LoginRewardService& service = Services::Get<LoginRewardService>();
  const bool isOnline = Services::Get<PlayerDataService>().Connection().State() == ConnectionState::eConnected;
  if (service.IsClaimingReward() && isOnline) return;
  service.MarkLoginRewardShown();  // midnight may have passed since it was drawn
  SendEvent(CLOSE_OUTPUT);
}

}  // namespace game
