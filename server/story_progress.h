// A player's way through the story campaigns.
//
// The sieges of a difficulty are played in order, and after the last one it starts again. Finishing a difficulty
// unlocks the next one, and finishing a campaign's first difficulty unlocks the next campaign.
#pragma once

#include "master_data/campaigns.h"
#include "schemas/protocol/campaign_progress.pb.h"
#include "schemas/server/account.pb.h"

namespace game::server {

/// The progress as the client sees it.
dtos::inventory::CampaignProgress GetCampaignProgress(const Account& account, const core::CampaignLibrary& library);

/// How many campaigns the player has finished the first difficulty of.
int32_t CountFinishedCampaigns(const Account& account, const core::CampaignLibrary& library);

bool IsDifficultyPlayable(const Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege);
/// Whether the siege is the next one of a playable difficulty.
bool MayPlay(const Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege);

/// Moves on to the siege after this one. Returns whether this was the player's first win of it.
bool RecordWin(Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege);
/// Goes back to the first siege of the siege's difficulty. Earlier wins still count.
void Restart(Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege);

}  // namespace game::server
