#include "client/menus/campaign/base_campaign_selection_screen.h"

#include "client/menus/campaign/reward_screen.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"

namespace game {

void BaseCampaignSelectionScreen::Describe(Fields& fields) {
  fields.Add("paginator", paginator_);
  fields.Add("inputBlocker", inputBlocker_);
  fields.Add("waitingForServerIndicator", waitingForServerIndicator_);
}

Routine BaseCampaignSelectionScreen::Open() {
  inputBlocker_->SetActive(true);
  Routine populate = Populate();
  co_await populate;
  inputBlocker_->SetActive(false);
}

void BaseCampaignSelectionScreen::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == RESET_INPUT) Start(ResetSelected());
  if (inputEvent == LEAVE_INPUT && !IsBlocked()) SendEvent(BACK_EVENT);
}

void BaseCampaignSelectionScreen::PlayCampaignDifficulty(const DifficultySelectionData& difficulty) {
  selected_ = difficulty;
  MakeOnGoing(difficulty);
  SendEvent(SELECT_EVENT);
}

void BaseCampaignSelectionScreen::StartOver(const DifficultySelectionData& difficulty) {
  selected_ = difficulty;
  SendEvent(START_OVER_EVENT, {{StartOverPopup::CAMPAIGN_TITLE, FindCampaign(difficulty.CampaignId)->Title()},
                               {StartOverPopup::DIFFICULTY, difficulty.DifficultyIndex}});
}

Routine BaseCampaignSelectionScreen::ResetSelected() {
  const DifficultySelectionData difficulty = selected_;
  Reset(*FindCampaign(difficulty.CampaignId), difficulty.DifficultyIndex, &reset_);
  while (reset_.IsUnanswered()) {
    inputBlocker_->SetActive(reset_.IsWaiting());
    waitingForServerIndicator_->SetActive(reset_.IsWaiting());
    co_await NextFrame();
  }
  waitingForServerIndicator_->SetActive(false);
  inputBlocker_->SetActive(false);
  // The server changes nothing if the event has ended meanwhile.
  if (GetNextSiege(difficulty) == 0) OnReset(difficulty);
}

void BaseCampaignSelectionScreen::ViewRewards(const DifficultySelectionData& difficulty) {
  const Campaign campaign = *FindCampaign(difficulty.CampaignId);
  SendEvent(REWARDS_EVENT,
            {{RewardScreen::REWARDPROVIDER_KEY, RewardProvider::ForDifficulty(campaign, difficulty.DifficultyIndex)}});
}

void BaseCampaignSelectionScreen::ViewCampaignInfo(const std::string& loreTerm, const std::string& headerTerm) {
  SendEvent(LORE_EVENT, {{Popup::MESSAGE_DATA_KEY, loreTerm}, {Popup::TITLE_DATA_KEY, headerTerm}});
}

void BaseCampaignSelectionScreen::ExplainLock(const DifficultySelectionData& difficulty) {
  const bool isCampaign = difficulty.DifficultyIndex == 0;
  SendEvent(LOCKED_EVENT,
            {{Popup::TITLE_DATA_KEY, isCampaign ? "campaign_locked_title" : "difficulty_locked_title"},
             {Popup::MESSAGE_DATA_KEY, isCampaign ? "campaign_locked_message" : "difficulty_locked_message"}});
}

void StartOverPopup::Describe(Fields& fields) {
  fields.Add("difficultyStyles", difficultyStyles_);
  fields.Add("campaign", campaign_);
  fields.Add("message", message_);
  fields.Add("image", image_);
}

void StartOverPopup::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  campaign_->SetTerm(dataChannel->Get(CAMPAIGN_TITLE));
  const int32_t difficulty = dataChannel->Get(DIFFICULTY);
  message_->SetVariable("DIFFICULTY", Term{GetDifficultyName(difficulty)});
  if (const auto* style = difficultyStyles_->GetEntry(difficulty)) image_->SetSprite(style->Icon);
}

}  // namespace game
