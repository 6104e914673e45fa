#include "server/story_progress.h"

#include <algorithm>

#include "protocol/campaign_progress.h"

namespace game::server {
namespace {

/// The position of the difficulty in the account's list, or the size of the list.
int FindProgress(const Account& account, int32_t campaignId, int32_t difficulty) {
  const auto found = std::ranges::find_if(account.progress(), [&](const DifficultyProgress& each) {
    return each.campaign() == campaignId && each.difficulty() == difficulty;
  });
  return static_cast<int>(found - account.progress().begin());
}

/// Adds the campaign's difficulties. Returns whether the first one is finished.
bool AddDifficulties(const Account& account, const core::Campaign& campaign, dtos::inventory::Campaign* shown) {
  int32_t finished = 0;
  for (int32_t i = 0; i < campaign.difficulties_size(); ++i) {
    const int index = FindProgress(account, campaign.id(), i);
    const DifficultyProgress& stored =
        index < account.progress_size() ? account.progress(index) : DifficultyProgress::default_instance();
    const int32_t siegeCount = campaign.difficulties(i).sieges_size();
    dtos::inventory::Progress& progress = (*shown->mutable_difficulties())[i];
    progress.set_state(finished == i ? dtos::inventory::PLAYABLE : dtos::inventory::LOCKED);
    progress.set_highestplayedzoziz(stored.siegeswon() - 1);
    progress.set_zoziz(stored.nextsiege() < siegeCount ? stored.nextsiege() : 0);  // new content may have fewer
    if (finished == i && stored.siegeswon() >= siegeCount) ++finished;
  }
  return finished > 0;
}

}  // namespace

dtos::inventory::CampaignProgress GetCampaignProgress(const Account& account, const core::CampaignLibrary& library) {
  dtos::inventory::CampaignProgress progress;
  for (const core::Campaign& campaign : library.pvecampaigns()) {
    dtos::inventory::Campaign* shown = progress.add_unlockedcampaigns();
    shown->set_id(campaign.id());
    if (!AddDifficulties(account, campaign, shown)) break;
  }
  return progress;
}

int32_t CountFinishedCampaigns(const Account& account, const core::CampaignLibrary& library) {
  dtos::inventory::Campaign ignored;
  const auto isFinished = [&](const core::Campaign& each) { return AddDifficulties(account, each, &ignored); };
  return static_cast<int32_t>(std::ranges::find_if_not(library.pvecampaigns(), isFinished) -
                              library.pvecampaigns().begin());
}

bool IsDifficultyPlayable(const Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege) {
  const dtos::inventory::CampaignProgress progress = GetCampaignProgress(account, library);
  return siege.Campaign < progress.unlockedcampaigns_size() &&
         progress.unlockedcampaigns(siege.Campaign).difficulties().at(siege.Difficulty).state() ==
             dtos::inventory::PLAYABLE;
}

bool MayPlay(const Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege) {
  const int32_t campaignId = library.pvecampaigns(siege.Campaign).id();
  return IsDifficultyPlayable(account, library, siege) &&
         GetNextZoziz(GetCampaignProgress(account, library), campaignId, siege.Difficulty) == siege.Zoziz;
}

bool RecordWin(Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege) {
  const core::Campaign& campaign = library.pvecampaigns(siege.Campaign);
  const int index = FindProgress(account, campaign.id(), siege.Difficulty);
  DifficultyProgress* progress =
      index < account.progress_size() ? account.mutable_progress(index) : account.add_progress();
  progress->set_campaign(campaign.id());
  progress->set_difficulty(siege.Difficulty);
  progress->set_nextsiege((siege.Zoziz + 1) % campaign.difficulties(siege.Difficulty).sieges_size());
  const bool isFirstWin = siege.Zoziz >= progress->siegeswon();
  if (isFirstWin) progress->set_siegeswon(siege.Zoziz + 1);
  return isFirstWin;
}

void Restart(Account& account, const core::CampaignLibrary& library, const CampaignIndex& siege) {
  const int index = FindProgress(account, library.pvecampaigns(siege.Campaign).id(), siege.Difficulty);
  if (index < account.progress_size()) account.mutable_progress(index)->set_nextsiege(0);
}

}  // namespace game::server
