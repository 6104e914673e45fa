#include "client/menus/campaign/campaign_selection_screen.h"

#include <google/protobuf/util/message_differencer.h>

#include <algorithm>

#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/assets/codecs.h"
#include "protocol/campaign_progress.h"

namespace game {

namespace {

/// Their bytes may differ all the same, because a map has no order.
bool IsSame(const dtos::inventory::CampaignProgress& a, const dtos::inventory::CampaignProgress& b) {
  return google::protobuf::util::MessageDifferencer::Equals(a, b);
}

}  // namespace

void CampaignSelectionScreen::Describe(Fields& fields) {
  BaseCampaignSelectionScreen::Describe(fields);
  fields.Add("campaignCollectionDisplay", campaignCollectionDisplay_);
}

void CampaignSelectionScreen::OnCreated() {
  Services::Get<PlayerDataService>().CampaignProgressChanged.Subscribe<&CampaignSelectionScreen::ShowLateWin>(this);
}

/// The server may confirm a win after the screen has opened.
void CampaignSelectionScreen::ShowLateWin(const Shared<Progress>& now) {
  const bool isOpen = campaignCollectionDisplay_->Data() && !IsBlocked();
  if (isOpen && !IsSame(*Services::Get<PlayerDataService>().Data().LastShownCampaignProgress, *now)) Start(Open());
}

Routine CampaignSelectionScreen::Populate() {
  LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  if (!player.CampaignProgress()) co_return;
  const bool isOpening = !campaignCollectionDisplay_->Data();
  Shared<Progress> shown =
      player.LastShownCampaignProgress ? player.LastShownCampaignProgress : player.CampaignProgress();
  campaignCollectionDisplay_->SetData(ListCampaigns(*shown));
  co_await NextFrame();  // the cards get their places
  if (isOpening) paginator_->SetPage(GetStartingPage(*shown), true);
  while (!IsSame(*shown, *player.CampaignProgress())) {  // it may change again meanwhile
    shown = player.CampaignProgress();
    co_await Seconds(0.2);
    Routine update = campaignCollectionDisplay_->UpdateData(ListCampaigns(*shown));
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
    CampaignData campaign{Campaign(stored), !IsUnlocked(progress, stored.id()), {}};
    for (int32_t i = 0; i < stored.difficulties_size(); ++i) {
      campaign.Difficulties.push_back(
          {.State = GetDifficultyState(progress, stored.id(), i),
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
  const int32_t campaign = onGoing ? onGoing->id() : GetHighestUnlockedCampaignId(progress);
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
