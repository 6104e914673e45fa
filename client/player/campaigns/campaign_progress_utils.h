// Questions about the player's campaign progress. Null stands for a progress that hasn't arrived, in which nothing is
// unlocked.
#pragma once

#include <cstdint>

#include "protocol/campaign_progress.h"

namespace game {

// These give -1 if there is no such campaign.
int32_t GetHighestUnlockedCampaignId(const dtos::inventory::CampaignProgress* progress);
int32_t GetHighestUnlockedCampaignIndex(const dtos::inventory::CampaignProgress* progress);
int32_t GetIndexForCampaignId(const dtos::inventory::CampaignProgress* progress, int32_t campaignId);

/// Null if the campaign is locked.
const dtos::inventory::Campaign* GetCampaignProgress(const dtos::inventory::CampaignProgress* progress,
                                                     int32_t campaignId);
bool IsUnlocked(const dtos::inventory::CampaignProgress* progress, int32_t campaignId);

/// Null if the campaign is locked or has no such difficulty. The next three then give -1, `LOCKED` and false.
const dtos::inventory::Progress* GetDifficultyProgress(const dtos::inventory::CampaignProgress* progress,
                                                       int32_t campaignId, int32_t difficultyIndex);
int32_t GetHighestPlayedZoziz(const dtos::inventory::CampaignProgress* progress, int32_t campaignId,
                              int32_t difficultyIndex);
dtos::inventory::DifficultyState GetDifficultyState(const dtos::inventory::CampaignProgress* progress,
                                                    int32_t campaignId, int32_t difficultyIndex);
bool IsZozizCompleted(const dtos::inventory::CampaignProgress* progress, int32_t campaignId, int32_t difficultyIndex,
                      int32_t zozizIndex);

// The same for a running event. Null stands for one that isn't running.

const dtos::inventory::Progress* GetDifficultyProgress(const dtos::inventory::Event* event, int32_t campaignId,
                                                       int32_t difficultyIndex);
bool IsZozizCompleted(const dtos::inventory::Event* event, int32_t campaignId, int32_t difficultyIndex,
                      int32_t zozizIndex);

/// Whether the same events run, and the player has got as far in them. After each reconnect the server sends the events
/// again, with less time left.
bool IsSameProgress(const EventProgress& left, const EventProgress& right);

}  // namespace game
