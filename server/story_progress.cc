#include "server/story_progress.h"

#include "server/siege_progress.h"

namespace game::server {

dtos::inventory::CampaignProgress GetCampaignProgress(const Account& account, const core::CampaignLibrary& library) {
  dtos::inventory::CampaignProgress progress;
  for (const core::Campaign& campaign : library.pvecampaigns()) {
    *progress.add_unlockedcampaigns() = ShowProgress(account.progress(), Campaign(campaign));
    if (!IsFinished(account.progress(), Campaign(campaign), 0)) break;
  }
  return progress;
}

bool RecordWin(Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege) {
  return RecordWin(account.mutable_progress(), Campaign(library.pvecampaigns(siege.Campaign)), siege);
}

}  // namespace game::server
