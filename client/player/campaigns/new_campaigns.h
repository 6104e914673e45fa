#pragma once

#include "schemas/client/local_player_data.pb.h"
#include "schemas/protocol/campaign_progress.pb.h"

namespace game {

/// Marks the campaigns and difficulties that have opened between two progresses as new, and removes the markers of
/// those that the player has played into.
void UpdateNewCampaigns(client::NewCampaigns& markers, const dtos::inventory::CampaignProgress& oldProgress,
                        const dtos::inventory::CampaignProgress& newProgress);

}  // namespace game
