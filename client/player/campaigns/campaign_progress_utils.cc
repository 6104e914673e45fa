#include "client/player/campaigns/campaign_progress_utils.h"

#include <google/protobuf/util/message_differencer.h>

#include <algorithm>

namespace game {
namespace {

using dtos::inventory::CampaignProgress;

const dtos::inventory::Progress* FindDifficulty(const dtos::inventory::Campaign* campaign, int32_t index) {
  if (!campaign) return nullptr;
  const auto found = campaign->difficulties().find(index);
  return found != campaign->difficulties().end() ? &found->second : nullptr;
}

bool HasWon(const dtos::inventory::Progress* difficulty, int32_t zozizIndex) {
  return difficulty && difficulty->highestplayedzoziz() >= zozizIndex;
}

}  // namespace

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
  return FindDifficulty(GetCampaignProgress(progress, campaignId), difficultyIndex);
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
  return HasWon(GetDifficultyProgress(progress, campaignId, difficultyIndex), zozizIndex);
}

const dtos::inventory::Progress* GetDifficultyProgress(const dtos::inventory::Event* event, int32_t campaignId,
                                                       int32_t difficultyIndex) {
  if (!event) return nullptr;
  const auto& campaigns = event->unlockedcampaigns();
  const auto found = std::ranges::find(campaigns, campaignId, &dtos::inventory::Campaign::id);
  return found != campaigns.end() ? FindDifficulty(&*found, difficultyIndex) : nullptr;
}

bool IsZozizCompleted(const dtos::inventory::Event* event, int32_t campaignId, int32_t difficultyIndex,
                      int32_t zozizIndex) {
  return HasWon(GetDifficultyProgress(event, campaignId, difficultyIndex), zozizIndex);
}

bool IsSameProgress(const EventProgress& left, const EventProgress& right) {
  google::protobuf::util::MessageDifferencer differencer;
  differencer.IgnoreField(
      dtos::inventory::Event::descriptor()->FindFieldByNumber(dtos::inventory::Event::kTimeoutFieldNumber));
  return std::ranges::equal(left.OngoingEvents, right.OngoingEvents, [&](const auto& one, const auto& other) {
    return differencer.Compare(one.Message, other.Message);
  });
}

}  // namespace game
