#include "client/player/campaigns/player_campaigns.h"

#include <algorithm>

#include "master_data/campaigns.h"
#include "protocol/campaign_progress.h"

namespace game {
namespace {

/// Moves the campaign's marker to that difficulty, or adds one.
void SetNewMarker(client::NewCampaigns& markers, int32_t campaignId, int32_t difficulty) {
  if (std::ranges::count(markers.campaigns(), campaignId, &client::NewIndicator::campaign) == 0) {
    markers.add_campaigns()->set_campaign(campaignId);
  }
  for (client::NewIndicator& marker : *markers.mutable_campaigns()) {
    if (marker.campaign() == campaignId) marker.set_difficulty(difficulty);
  }
}

void MarkOpenedDifficulty(client::NewCampaigns& markers, const dtos::inventory::Campaign& before,
                          const dtos::inventory::Campaign& now) {
  for (int32_t difficulty = 0; difficulty < now.difficulties_size(); ++difficulty) {
    const auto current = now.difficulties().find(difficulty);
    if (current == now.difficulties().end() || current->second.state() != dtos::inventory::PLAYABLE) continue;
    const auto previous = before.difficulties().find(difficulty);
    if (previous == before.difficulties().end()) {
      SetNewMarker(markers, now.id(), difficulty);
    } else if (previous->second.state() == dtos::inventory::LOCKED) {
      return SetNewMarker(markers, now.id(), difficulty);
    }
  }
}

template <class Reset>
Reset MakeReset(const Campaign& campaign, int32_t difficultyIndex) {
  Reset reset;
  reset.set_zozizid(campaign.Difficulties().at(difficultyIndex).sieges().at(0).gamedata().uid());
  return reset;
}

}  // namespace

// ---- What the server sends

void PlayerCampaigns::OnCampaignProgress(const dtos::inventory::CampaignProgress& progress) {
  CheckNewCampaigns(progress);
  LocalPlayerData& data = account_->Data();
  const bool wasOnGoing = data.OnGoingCampaign().has_value();
  data.NewCampaignProgressReceived(progress);
  if (data.OnGoingCampaign().has_value() != wasOnGoing) SendOnGoingCampaign();
  CampaignProgressChanged.Raise(data.CampaignProgress());
  account_->SaveLocalPlayerData();
}

void PlayerCampaigns::CheckNewCampaigns(const dtos::inventory::CampaignProgress& newProgress) {
  LocalPlayerData& data = account_->Data();
  if (!data.CampaignProgress()) return;
  client::NewCampaigns& markers = *data.Stored().mutable_newcampaignindicators();
  for (const dtos::inventory::Campaign& campaign : newProgress.unlockedcampaigns()) {
    const dtos::inventory::Campaign* before = GetCampaignById(*data.CampaignProgress(), campaign.id());
    before ? MarkOpenedDifficulty(markers, *before, campaign) : SetNewMarker(markers, campaign.id(), 0);
  }
  auto& list = *markers.mutable_campaigns();
  const auto isPlayed = [&](const client::NewIndicator& marker) {
    return GetNextZoziz(newProgress, marker.campaign(), marker.difficulty()) >= 1;
  };
  list.erase(std::remove_if(list.begin(), list.end(), isPlayed), list.end());
  account_->SetClientData(LocalPlayerData::CLIENT_DATA_NEW_INDICATORS_KEY, data.NewCampaignIndicators());
}

void PlayerCampaigns::OnEventProgress(const Received<dtos::inventory::EventProgress>& progress) {
  LocalPlayerData& data = account_->Data();
  const bool wasOnGoing = data.OnGoingEvent().has_value();
  const Shared<EventProgress> before = data.EventProgress();
  data.NewEventProgressReceived(EventProgress(progress));
  if (data.OnGoingEvent().has_value() != wasOnGoing) SendOnGoingEvent();
  if (!before || !IsSameProgress(*before, *data.EventProgress())) EventProgressUpdated.Raise();
  account_->SaveLocalPlayerData();
}

// ---- What the player may enter

bool PlayerCampaigns::HasUnlocked(int32_t campaignId) const {
  return GetHighestUnlockedCampaignId(account_->Data().CampaignProgress()) >= campaignId;
}

// ---- Progress

void PlayerCampaigns::SetOnGoingCampaign(int32_t id, int32_t difficulty) {
  client::OnGoingCampaign campaign;
  campaign.set_id(id);
  campaign.set_difficulty(difficulty);
  account_->Data().SetOnGoingCampaign(campaign);
  SendOnGoingCampaign();
  account_->SaveLocalPlayerData();
}

void PlayerCampaigns::SetOnGoingEventCampaign(const std::string& instanceId, int32_t campaignId, int32_t difficulty) {
  client::OnGoingEvent event;
  event.set_instanceid(instanceId);
  event.set_campaignid(campaignId);
  event.set_difficulty(difficulty);
  account_->Data().SetOnGoingEvent(event);
  SendOnGoingEvent();
  account_->SaveLocalPlayerData();
}

void PlayerCampaigns::SendOnGoingCampaign() {
  account_->SetClientData(LocalPlayerData::CLIENT_DATA_ONGOING_CAMPAIGN, account_->Data().OnGoingCampaign());
}

void PlayerCampaigns::SendOnGoingEvent() {
  account_->SetClientData(LocalPlayerData::CLIENT_DATA_ONGOING_EVENT, account_->Data().OnGoingEvent());
}

void PlayerCampaigns::MarkCampaignEntered(int32_t campaignIndex) {
  if (!account_->Data().IsNewCampaign(campaignIndex)) return;
  account_->Data().Stored().set_highestenteredcampaign(campaignIndex);
  account_->SaveLocalPlayerData();
}

bool PlayerCampaigns::HasShownCampaignRewards(int32_t campaignIndex) const {
  return account_->Data().Stored().highestcampaignrewardsshown() > campaignIndex;
}

void PlayerCampaigns::MarkCampaignRewardsShown(int32_t campaignIndex) {
  if (HasShownCampaignRewards(campaignIndex)) return;
  account_->Data().Stored().set_highestcampaignrewardsshown(campaignIndex + 1);
  account_->SaveLocalPlayerData();
}

void PlayerCampaigns::ResetCampaignProgress(const Campaign& campaign, int32_t difficultyIndex, ServerRequest* request) {
  request->Ask(msgtypes::ResetCampaign, MakeReset<dtos::inventory::ResetCampaign>(campaign, difficultyIndex));
}

void PlayerCampaigns::ResetEventProgress(const Campaign& campaign, int32_t difficultyIndex, ServerRequest* request) {
  request->Ask(msgtypes::ResetEvent, MakeReset<dtos::inventory::ResetEvent>(campaign, difficultyIndex));
}

// ---- Stories

bool PlayerCampaigns::IsStoryRead(std::string_view storyId) const {
  return std::ranges::count(account_->Data().Stored().storyread(), storyId) > 0;
}

void PlayerCampaigns::MarkStoryRead(const std::string& storyId) {
  if (IsStoryRead(storyId)) return;
  client::LocalPlayerData& stored = account_->Data().Stored();
  stored.add_storyread(storyId);
  client::StoriesRead stories;
  *stories.mutable_value() = stored.storyread();
  account_->SetClientData(LocalPlayerData::CLIENT_DATA_STORYS_READ_KEY, stories);
}

}  // namespace game
