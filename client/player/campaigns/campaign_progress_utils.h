// Questions about the player's campaign progress. Null stands for a progress that hasn't arrived, in which nothing is
// unlocked.
#pragma once

#include <cstdint>

#include "schemas/protocol/campaign_progress.pb.h"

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

}  // namespace game
