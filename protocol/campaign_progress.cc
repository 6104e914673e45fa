#include "protocol/campaign_progress.h"

#include <google/protobuf/util/message_differencer.h>

#include <algorithm>

namespace game {

using dtos::inventory::Campaign;

int32_t GetHighestUnlockedCampaignId(const UnlockedCampaigns& campaigns) {
  int32_t highest = -1;
  for (const Campaign& campaign : campaigns) highest = std::max(highest, campaign.id());
  return highest;
}

int32_t GetHighestUnlockedCampaignIndex(const UnlockedCampaigns& campaigns) {
  return static_cast<int32_t>(std::ranges::distance(campaigns)) - 1;
}

int32_t GetIndexForCampaignId(const UnlockedCampaigns& campaigns, int32_t campaignId) {
  const auto found = std::ranges::find(campaigns, campaignId, &Campaign::id);
  return found != campaigns.end() ? static_cast<int32_t>(found - campaigns.begin()) : -1;
}

const Campaign* GetCampaignById(const UnlockedCampaigns& campaigns, int32_t campaignId) {
  const auto found = std::ranges::find(campaigns, campaignId, &Campaign::id);
  return found != campaigns.end() ? &*found : nullptr;
}

bool IsUnlocked(const UnlockedCampaigns& campaigns, int32_t campaignId) {
  return GetCampaignById(campaigns, campaignId) != nullptr;
}

const dtos::inventory::Progress* GetDifficultyProgress(const UnlockedCampaigns& campaigns, int32_t campaignId,
                                                       int32_t difficulty) {
  const Campaign* campaign = GetCampaignById(campaigns, campaignId);
  if (!campaign) return nullptr;
  const auto found = campaign->difficulties().find(difficulty);
  return found != campaign->difficulties().end() ? &found->second : nullptr;
}

dtos::inventory::DifficultyState GetDifficultyState(const UnlockedCampaigns& campaigns, int32_t campaignId,
                                                    int32_t difficulty) {
  const auto* progress = GetDifficultyProgress(campaigns, campaignId, difficulty);
  const bool isKnown = progress && dtos::inventory::DifficultyState_IsValid(progress->state());
  return isKnown ? progress->state() : dtos::inventory::LOCKED;
}

int32_t GetNextZoziz(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty) {
  const auto* progress = GetDifficultyProgress(campaigns, campaignId, difficulty);
  const bool isAfterGap = progress && difficulty >= GetCampaignById(campaigns, campaignId)->difficulties_size();
  return progress && !isAfterGap ? progress->zoziz() : -1;
}

int32_t GetHighestPlayedZoziz(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty) {
  const auto* progress = GetDifficultyProgress(campaigns, campaignId, difficulty);
  return progress ? progress->highestplayedzoziz() : -1;
}

bool IsZozizCompleted(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty, int32_t zoziz) {
  const auto* progress = GetDifficultyProgress(campaigns, campaignId, difficulty);
  return progress && progress->highestplayedzoziz() >= zoziz;
}

EventProgress::EventProgress(const Received<dtos::inventory::EventProgress>& message) {
  for (const dtos::inventory::Event& event : message.Message.ongoingevents()) {
    OngoingEvents.push_back({event, message.At});
  }
}

const Received<dtos::inventory::Event>* EventProgress::GetEvent(std::string_view instanceId) const {
  const auto found =
      std::ranges::find_if(OngoingEvents, [&](const auto& event) { return event.Message.instanceid() == instanceId; });
  return found != OngoingEvents.end() ? &*found : nullptr;
}

int32_t EventProgress::GetNextZoziz(std::string_view instanceId, int32_t campaignId, int32_t difficulty) const {
  const auto* event = GetEvent(instanceId);
  return event ? game::GetNextZoziz(event->Message, campaignId, difficulty) : -1;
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
