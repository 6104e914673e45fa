#include "client/menus/campaign/campaign_selection_screen.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/player/campaigns/campaign_progress_utils.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/assets/codecs.h"

namespace game {

void CampaignSelectionScreen::Describe(Fields& fields) {
  BaseCampaignSelectionScreen::Describe(fields);
  fields.Add("campaignCollectionDisplay", campaignCollectionDisplay_);
}

Routine CampaignSelectionScreen::Populate() {
  LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const Shared<Progress> now = player.CampaignProgress();
  if (!now) co_return;
  const Shared<Progress> before = player.LastShownCampaignProgress ? player.LastShownCampaignProgress : now;
  campaignCollectionDisplay_->SetData(ListCampaigns(*before));
  co_await NextFrame();  // the cards get their places
  paginator_->SetPage(GetStartingPage(*before), true);
  if (before->SerializeAsString() != now->SerializeAsString()) {
    co_await Seconds(0.2);
    Routine update = campaignCollectionDisplay_->UpdateData(ListCampaigns(*now));
    co_await update;
  }
  player.MarkCampaignProgressShown();
}

List<Shared<CampaignData>> CampaignSelectionScreen::ListCampaigns(const Progress& progress) {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  std::vector<Shared<CampaignData>> campaigns;
  const auto library = GetDocument<core::CampaignLibrary>();
  for (const core::Campaign& stored : library->pvecampaigns()) {
    if (stored.id() == 0) continue;
    int32_t newDifficulty = -1;
    for (const client::NewIndicator& marker : player.NewCampaignIndicators().campaigns()) {
      if (marker.campaign() == stored.id()) newDifficulty = marker.difficulty();
    }
    CampaignData campaign{Campaign(stored), !IsUnlocked(&progress, stored.id()), {}};
    for (int32_t i = 0; i < stored.difficulties_size(); ++i) {
      campaign.Difficulties.push_back(
          {.State = GetDifficultyState(&progress, stored.id(), i),
           .IsNew = i == newDifficulty,
           .SelectionData = {stored.id(), i, 0},
           .CurrentZoziz = std::max(GetNextZoziz(*player.CampaignProgress(), stored.id(), i), 0),
           .MaxSieges = stored.difficulties(i).sieges_size()});
    }
    campaigns.push_back(std::make_shared<const CampaignData>(std::move(campaign)));
  }
  return MakeList(std::move(campaigns));
}

int CampaignSelectionScreen::GetStartingPage(const Progress& progress) {
  const auto& onGoing = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  const int32_t campaign = onGoing ? onGoing->id() : GetHighestUnlockedCampaignId(&progress);
  return std::max(campaign - 1, 0);  // the first campaign has no page
}

std::optional<Campaign> CampaignSelectionScreen::FindCampaign(int32_t id) const {
  return GetCampaign(*GetDocument<core::CampaignLibrary>(), id);
}

void CampaignSelectionScreen::MakeOnGoing(const DifficultySelectionData& difficulty) {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.SetOnGoingCampaign(difficulty.CampaignId, difficulty.DifficultyIndex);
  player.MarkCampaignEntered(difficulty.CampaignId);
}

void CampaignSelectionScreen::Reset(const Campaign& campaign, int32_t difficulty, ServerRequest* request) {
  Services::Get<PlayerDataService>().ResetCampaignProgress(campaign, difficulty, request);
}

int32_t CampaignSelectionScreen::GetNextSiege(const DifficultySelectionData& difficulty) const {
  return GetNextZoziz(*Services::Get<PlayerDataService>().Data().CampaignProgress(), difficulty.CampaignId,
                      difficulty.DifficultyIndex);
}

void CampaignSelectionScreen::OnReset(const DifficultySelectionData& difficulty) {
  LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  player.ClearNewIndicator(difficulty.CampaignId, difficulty.DifficultyIndex);
  campaignCollectionDisplay_->SetData(ListCampaigns(*player.CampaignProgress()));
  player.MarkCampaignProgressShown();
}

}  // namespace game
