// A player's way through the story campaigns. Finishing a campaign's first difficulty unlocks the next campaign.
#pragma once

#include "server/siege_progress.h"

namespace game::server {

/// The progress as the client sees it.
dtos::inventory::CampaignProgress GetCampaignProgress(const Account& account, const core::CampaignLibrary& library);

bool HasUnlockedRankedPlay(const Account& account, const core::CampaignLibrary& library);

/// How many campaigns the player has finished the first difficulty of.
int32_t CountFinishedCampaigns(const Account& account, const core::CampaignLibrary& library);

}  // namespace game::server
