#include "protocol/campaign_progress.h"

#include <algorithm>

namespace game {
namespace {

using dtos::inventory::Campaign;
using Campaigns = google::protobuf::RepeatedPtrField<Campaign>;

constexpr int32_t NOTHING = -1;

const Campaign* Find(const Campaigns& campaigns, int32_t id) {
  const auto found = std::ranges::find(campaigns, id, &Campaign::id);
  return found != campaigns.end() ? &*found : nullptr;
}

int32_t FindNext(const Campaigns& campaigns, int32_t id, int32_t difficulty) {
  const Campaign* campaign = Find(campaigns, id);
  if (!campaign || difficulty >= campaign->difficulties_size()) return NOTHING;
  const auto found = campaign->difficulties().find(difficulty);
  return found != campaign->difficulties().end() ? found->second.zoziz() : NOTHING;
}

}  // namespace

const Campaign* GetCampaignById(const dtos::inventory::CampaignProgress& progress, int32_t id) {
  return Find(progress.unlockedcampaigns(), id);
}

int32_t GetHighestUnlockedCampaignId(const dtos::inventory::CampaignProgress& progress) {
  int32_t highest = NOTHING;
  for (const Campaign& campaign : progress.unlockedcampaigns()) highest = std::max(highest, campaign.id());
  return highest;
}

int32_t GetNextZoziz(const dtos::inventory::CampaignProgress& progress, int32_t campaignId, int32_t difficulty) {
  return FindNext(progress.unlockedcampaigns(), campaignId, difficulty);
}

int32_t GetNextZoziz(const dtos::inventory::Event& event, int32_t campaignId, int32_t difficulty) {
  return FindNext(event.unlockedcampaigns(), campaignId, difficulty);
}

dtos::inventory::DifficultyState GetDifficultyState(const dtos::inventory::Event& event, int32_t campaignId,
                                                    int32_t difficultyIndex) {
  const Campaign* campaign = Find(event.unlockedcampaigns(), campaignId);
  if (!campaign) return dtos::inventory::LOCKED;
  const auto found = campaign->difficulties().find(difficultyIndex);
  return found != campaign->difficulties().end() ? found->second.state() : dtos::inventory::LOCKED;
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
  return event ? game::GetNextZoziz(event->Message, campaignId, difficulty) : NOTHING;
}

}  // namespace game
