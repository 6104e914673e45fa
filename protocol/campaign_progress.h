// The player's progress in campaigns and events. If several of them share an id, the first is used.
#pragma once

#include <string_view>
#include <vector>

#include "protocol/received.h"
#include "schemas/protocol/campaign_progress.pb.h"

namespace game {

/// Returns null if the player hasn't unlocked the campaign.
const dtos::inventory::Campaign* GetCampaignById(const dtos::inventory::CampaignProgress& progress, int32_t id);

/// -1 if no campaign is unlocked.
int32_t GetHighestUnlockedCampaignId(const dtos::inventory::CampaignProgress& progress);

// The campaigns with which ranked matches and events open.
inline constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVP = 1;
inline constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS = 2;

// The index of the next battle in that difficulty, or -1 if there is none.

int32_t GetNextZoziz(const dtos::inventory::CampaignProgress& progress, int32_t campaignId, int32_t difficulty);
int32_t GetNextZoziz(const dtos::inventory::Event& event, int32_t campaignId, int32_t difficulty);

/// Returns LOCKED if the event has no such campaign or difficulty.
dtos::inventory::DifficultyState GetDifficultyState(const dtos::inventory::Event& event, int32_t campaignId,
                                                    int32_t difficultyIndex);

/// The player's ongoing events.
class EventProgress {
 public:
  explicit EventProgress(const Received<dtos::inventory::EventProgress>& message);

  std::vector<Received<dtos::inventory::Event>> OngoingEvents;

  const Received<dtos::inventory::Event>* GetEvent(std::string_view instanceId) const;
  int32_t GetNextZoziz(std::string_view instanceId, int32_t campaignId, int32_t difficulty) const;
};

}  // namespace game
