#include "client/player/campaigns/campaign_progress_utils.h"

#include "protocol/campaign_progress.h"

namespace game {

using dtos::inventory::CampaignProgress;

int32_t GetHighestUnlockedCampaignId(const CampaignProgress* progress) {
  return progress ? GetHighestUnlockedCampaignId(*progress) : -1;
}

int32_t GetHighestUnlockedCampaignIndex(const CampaignProgress* progress) {
  return progress ? progress->unlockedcampaigns_size() - 1 : -1;
}

int32_t GetIndexForCampaignId(const CampaignProgress* progress, int32_t campaignId) {
  for (int32_t index = 0; index <= GetHighestUnlockedCampaignIndex(progress); ++index) {
    if (progress->unlockedcampaigns(index).id() == campaignId) return index;
  }
  return -1;
}

const dtos::inventory::Campaign* GetCampaignProgress(const CampaignProgress* progress, int32_t campaignId) {
  return progress ? GetCampaignById(*progress, campaignId) : nullptr;
}

bool IsUnlocked(const CampaignProgress* progress, int32_t campaignId) {
  return GetCampaignProgress(progress, campaignId) != nullptr;
}

const dtos::inventory::Progress* GetDifficultyProgress(const CampaignProgress* progress, int32_t campaignId,
                                                       int32_t difficultyIndex) {
  const dtos::inventory::Campaign* campaign = GetCampaignProgress(progress, campaignId);
  if (!campaign) return nullptr;
  const auto found = campaign->difficulties().find(difficultyIndex);
  return found != campaign->difficulties().end() ? &found->second : nullptr;
}

int32_t GetHighestPlayedZoziz(const CampaignProgress* progress, int32_t campaignId, int32_t difficultyIndex) {
  const dtos::inventory::Progress* difficulty = GetDifficultyProgress(progress, campaignId, difficultyIndex);
  return difficulty ? difficulty->highestplayedzoziz() : -1;
}

dtos::inventory::DifficultyState GetDifficultyState(const CampaignProgress* progress, int32_t campaignId,
                                                    int32_t difficultyIndex) {
  const dtos::inventory::Progress* difficulty = GetDifficultyProgress(progress, campaignId, difficultyIndex);
  return difficulty ? difficulty->state() : dtos::inventory::LOCKED;
}

bool IsZozizCompleted(const CampaignProgress* progress, int32_t campaignId, int32_t difficultyIndex,
                      int32_t zozizIndex) {
  const dtos::inventory::Progress* difficulty = GetDifficultyProgress(progress, campaignId, difficultyIndex);
  return difficulty && difficulty->highestplayedzoziz() >= zozizIndex;
}

}  // namespace game
