#include "client/menus/seasons/league_rewards_screen.h"

#include <algorithm>

#include "base/log.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/player/keys/player_keys.h"
#include "engine/assets/codecs.h"

namespace game {

void LeagueRewardDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("key", key_);
  fields.Add("hiddenKeyDisplayRoot", hiddenKeyDisplayRoot_);
}

void LeagueRewardDisplay::SetRewardVisible(bool isVisible) {
  isRewardVisible_ = isVisible;
  Redraw();
}

void LeagueRewardDisplay::OnDataChanged() {
  const Shared<core::GachaKey> key = isRewardVisible_ && data_ ? PlayerKeys::GetKey(data_->keyid()) : nullptr;
  hiddenKeyDisplayRoot_->SetActive(!key);
  key_->Owner().SetActive(key != nullptr);
  if (key) key_->SetData(key);
}

void LeagueRewardsScreen::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("rewards", rewards_);
  fields.Add("Tap", &LeagueRewardsScreen::Tap);
}

void LeagueRewardsScreen::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == TAP_INPUT) return Tap();
  data_ = dataChannel_->Get(AVAILABLE_REWARDS_PARAMETER);
  Redraw();
}

void LeagueRewardsScreen::OnDataChanged() {
  if (!data_ || data_->empty()) {
    Log::Error("[LEAGUE_REWARDS] Unable to create new reward display state because there are no available rewards.");
    return Close();
  }
  // A reward that isn't in the list is left over from another season.
  const auto last = std::ranges::find(*data_, dataChannel_->Get(CURRENT_REWARD_PARAMETER));
  current_ = last == data_->end() ? 0 : static_cast<size_t>(last - data_->begin()) + 1;
  rewards_->SetData(data_);
  for (size_t i = 0; i < data_->size(); ++i)
    rewards_->GetElementDisplayAt(static_cast<int>(i))->SetRewardVisible(i < current_);
}

void LeagueRewardsScreen::Tap() {
  if (!data_ || current_ == data_->size()) return Close();
  const Ref<LeagueRewardDisplay> card = rewards_->GetElementDisplayAt(static_cast<int>(current_));
  card->IsRewardVisible() ? InspectCurrentReward() : card->SetRewardVisible(true);
}

void LeagueRewardsScreen::InspectCurrentReward() {
  const Shared<Reward>& current = (*data_)[current_];
  dataChannel_->Set(CURRENT_REWARD_PARAMETER, current);
  SendEvent(OPEN_REWARD_EVENT, {{GachaRewardScreen::GACHA_REWARD_PARAMETER, current}});
}

void LeagueRewardsScreen::Close() {
  dataChannel_->Unset(CURRENT_REWARD_PARAMETER);
  SendEvent(ALL_REWARDS_OPENED_EVENT);
}

}  // namespace game
