#include "client/menus/results/results_victory_screen.h"

#include "base/log.h"
#include "client/content/documents.h"
#include "client/menus/results/validate_flow_behaviour.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/effects/animated_visibility.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/core/timer.h"
#include "master_data/campaigns.h"
#include "master_data/reward_keys.h"
#include "protocol/campaign_progress.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void CampaignCompletedDisplay::Describe(Fields& fields) {
  fields.Add("unitUnlockHeader", unitUnlockHeader_);
  fields.Add("unitUnlocks", unitUnlocks_);
  fields.Add("unitTemplate", unitTemplate_);
  fields.Add("emptyIndicator", emptyIndicator_);
  fields.Add("lastCampaignIndicator", lastCampaignIndicator_);
}

void CampaignCompletedDisplay::ShowUnitUnlocks(const std::vector<const Entity*>& units) {
  (units.empty() ? emptyIndicator_ : unitUnlockHeader_)->SetActive(true);
  for (const Entity* unit : units) AddReward<ResultsUnitUnlockReward>(*unitTemplate_, *unitUnlocks_)->SetData(unit);
  PlayRewardIntros(*unitUnlocks_, 0.25f);
}

void ResultsVictoryScreen::Describe(Fields& fields) {
  ResultsBaseScreen::Describe(fields);
  fields.Add("softCurrencyTemplate", softCurrencyTemplate_);
  fields.Add("hardCurrencyTemplate", hardCurrencyTemplate_);
  fields.Add("keyTemplate", keyTemplate_);
  fields.Add("completionDisplay", completionDisplay_);
  fields.Add("unlockResultTerm", unlockResultTerm_);
  fields.Add("unlockReasonPveTerm", unlockReasonPveTerm_);
}

Routine ResultsVictoryScreen::AwaitReward() {
  while (!FindData(PLAY_REWARD)) co_await NextFrame();
  playReward_ = dataChannel_->Get(PLAY_REWARD);
  // A key that is in no forge may have been opened, and its contents may be the next message.
  const Timer patience(!playReward_->keyid().empty() && playReward_->forgeid().empty() ? 1 : 0);
  while (!dataChannel_->Get(GACHA_REWARD) && !patience.Expired()) co_await NextFrame();
  instantGachaReward_ = dataChannel_->Get(GACHA_REWARD);
  dataChannel_->Unset(PLAY_REWARD);
  dataChannel_->Unset(GACHA_REWARD);

  if (playReward_->keyid().empty()) co_return;
  const auto keys = GetDocument<core::KeysConfig>();
  if (const core::GachaKey* key = GetKey(*keys, playReward_->keyid())) {
    gachaKey_ = Shared<core::GachaKey>(keys, key);
  } else {
    Log::Error("Config for key '{}' doesn't exist.", playReward_->keyid());
  }
}

void ResultsVictoryScreen::AddRewards() {
  if (playReward_->wastooshort()) {
    reasonLabel_->SetTerm("results_victory_too_short");
  } else if (playReward_->hadidlebot()) {
    reasonLabel_->SetTerm("results_victory_idle_opponent");
  }
  if (gachaKey_ && (gachaKey_->forgetime() > 0 || gachaKey_->type() != core::Training)) {
    const bool hasFullForges = playReward_->forgeid().empty() && !instantGachaReward_;
    AddReward<ResultsKeyReward>(*keyTemplate_, *rewardsContainer_)->SetData(gachaKey_, hasFullForges);
  }
  AddRating();
  if (const int32_t amount = playReward_->hardcurrency()) {
    AddReward<ResultsCurrencyReward>(*hardCurrencyTemplate_, *rewardsContainer_)->SetCurrencyAmount(amount);
  }
  if (const int32_t amount = playReward_->softcurrency()) {
    AddReward<ResultsCurrencyReward>(*softCurrencyTemplate_, *rewardsContainer_)->SetCurrencyAmount(amount);
  }
  if (rewardsContainer_->Children().size() > MAX_REWARD_ELEMENTS) {
    Log::Warning("[VICTORY SCREEN] Maximum number of reward elements exceeded.");
  }
}

bool ResultsVictoryScreen::ShowNextPage() {
  if (WasChangedByDeveloper(*dataChannel_)) return false;
  const auto library = GetDocument<core::CampaignLibrary>();
  const std::optional<CampaignIndex> siege = IsPve(*library, clientRecord_->zozizdataid());
  if (!siege || siege->Campaign < 1 || siege->Difficulty != 0) return false;
  const bool isLast = siege->Zoziz + 1 == library->pvecampaigns(siege->Campaign).difficulties(0).sieges_size();
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!isLast || player.HasShownCampaignRewards(siege->Campaign)) return false;

  Log::Info("[ResultsVictoryScreen] Completed campaign: {} siege:{} difficultyIndex:{}", siege->Campaign, siege->Zoziz,
            siege->Difficulty);
  player.MarkCampaignRewardsShown(siege->Campaign);
  ShowCompletion(siege->Campaign);
  return true;
}

void ResultsVictoryScreen::ShowCompletion(int32_t campaignIndex) {
  rewardsRoot_->Show(false, FADE_DURATION);
  headerLabel_->SetTerm(unlockResultTerm_.Key);
  reasonLabel_->SetTerm(unlockReasonPveTerm_.Key);
  reasonLabel_->SetVariable("ARG0",
                            Term{Campaign(GetDocument<core::CampaignLibrary>()->pvecampaigns(campaignIndex)).Title()});
  animator_->SetTrigger(COMPLETION_TRIGGER_NAME);

  const int32_t next = campaignIndex + 1;
  if (GetHighestUnlockedCampaignId(Services::Get<PlayerDataService>().Data().CampaignProgress()) < next) {
    return completionDisplay_->ShowLastCampaign();
  }
  const auto* unlocked = Services::Get<CachedDataService>().GetUnitsUnlocked(CampaignType::PVECampaign, next);
  std::vector<const Entity*> units = unlocked ? *unlocked : std::vector<const Entity*>();
  std::erase_if(units, [](const Entity* unit) { return IsCatalyst(unit); });
  completionDisplay_->ShowUnitUnlocks(units);
}

void ResultsVictoryScreen::CloseScreen() {
  if (instantGachaReward_) {
    return SendEvent(INSTANT_REWARD_EVENT, {{GachaRewardScreen::GACHA_REWARD_PARAMETER, instantGachaReward_}});
  }
  if (playReward_->forgeid().empty()) return SendEvent(NO_REWARDS_EVENT);
  SendEvent(KEYS_RECEIVED_EVENT, {{HIGHLIGHT_FORGE, playReward_->forgeid()}});
}

}  // namespace game
