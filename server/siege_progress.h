// What an account stores about the sieges of campaigns and events. The sieges of a difficulty are played in order, and
// finishing it unlocks the next difficulty.
#pragma once

#include "master_data/campaigns.h"
#include "schemas/protocol/campaign_progress.pb.h"
#include "schemas/server/account.pb.h"

namespace game::server {

using SiegeProgress = google::protobuf::RepeatedPtrField<DifficultyProgress>;

/// Whether each siege of the difficulty was won, or each that it had at that time.
bool IsFinished(const SiegeProgress& progress, const Campaign& campaign, int32_t difficulty);
/// Keeps finished difficulties finished, and what they unlocked open, when new content adds sieges to them.
void RememberFinished(SiegeProgress* progress, const Campaign& campaign);

/// The campaign as the client sees it. A finished difficulty starts again.
dtos::inventory::Campaign ShowProgress(const SiegeProgress& progress, const Campaign& campaign);

/// Moves on to the siege after this one. Returns whether this was the first win of it.
bool RecordWin(SiegeProgress* progress, const Campaign& campaign, const CampaignIndex& siege);
/// Counts every siege of the difficulty as won. The player goes on where they are.
void Finish(SiegeProgress* progress, const Campaign& campaign, int32_t difficulty);
/// Goes back to the first siege of the difficulty. Earlier wins still count.
void Restart(SiegeProgress* progress, const Campaign& campaign, int32_t difficulty);

}  // namespace game::server
