#include "client/player/campaigns/new_campaigns.h"

#include <algorithm>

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

}  // namespace

void UpdateNewCampaigns(client::NewCampaigns& markers, const dtos::inventory::CampaignProgress& oldProgress,
                        const dtos::inventory::CampaignProgress& newProgress) {
  for (const dtos::inventory::Campaign& campaign : newProgress.unlockedcampaigns()) {
    const dtos::inventory::Campaign* before = GetCampaignById(oldProgress, campaign.id());
    before ? MarkOpenedDifficulty(markers, *before, campaign) : SetNewMarker(markers, campaign.id(), 0);
  }
  auto& list = *markers.mutable_campaigns();
  const auto isPlayed = [&](const client::NewIndicator& marker) {
    return GetNextZoziz(newProgress, marker.campaign(), marker.difficulty()) >= 1;
  };
  list.erase(std::remove_if(list.begin(), list.end(), isPlayed), list.end());
}

}  // namespace game
