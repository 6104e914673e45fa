/*
 * Derives a player's position in the story from the stored siege progress each time, by walking
 * the campaigns in the library's order up to the first one whose difficulty 0 isn't finished.
 */
#include "server/story_progress.h"

#include <algorithm>

#include "protocol/campaign_progress.h"
#include "server/siege_progress.h"

namespace game::server {

dtos::inventory::CampaignProgress GetCampaignProgress(const Account& account, const core::CampaignLibrary& library) {
  dtos::inventory::CampaignProgress progress;
  for (const core::Campaign& campaign : library.pvecampaigns()) {
    *progress.add_unlockedcampaigns() = ShowProgress(account.progress(), Campaign(campaign));
    // Checked after adding, so the list ends with the campaign that the player is still working
    // on.
    if (!IsFinished(account.progress(), Campaign(campaign), 0)) break;
  }
  return progress;
}

bool HasUnlockedRankedPlay(const Account& account, const core::CampaignLibrary& library) {
  return GetHighestUnlockedCampaignId(GetCampaignProgress(account, library)) >= REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVP;
}

int32_t CountFinishedCampaigns(const Account& account, const core::CampaignLibrary& library) {
  const auto isFinished = [&](const core::Campaign& each) { return IsFinished(account.progress(), Campaign(each), 0); };
  // Counts up to the first gap: if the first, second and fourth campaigns are finished, the result
  // is 2.
  return static_cast<int32_t>(std::ranges::find_if_not(library.pvecampaigns(), isFinished) -
                              library.pvecampaigns().begin());
}

}  // namespace game::server
