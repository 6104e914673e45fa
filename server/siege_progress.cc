#include "server/siege_progress.h"

#include <algorithm>

namespace game::server {
namespace {

/// The position of the difficulty in the list, or the size of the list.
int FindDifficulty(const SiegeProgress& progress, int32_t campaignId, int32_t difficulty) {
  const auto found = std::ranges::find_if(progress, [&](const DifficultyProgress& each) {
    return each.campaign() == campaignId && each.difficulty() == difficulty;
  });
  return static_cast<int>(found - progress.begin());
}

const DifficultyProgress& GetDifficulty(const SiegeProgress& progress, int32_t campaignId, int32_t difficulty) {
  const int index = FindDifficulty(progress, campaignId, difficulty);
  return index < progress.size() ? progress[index] : DifficultyProgress::default_instance();
}

DifficultyProgress* EditDifficulty(SiegeProgress* progress, int32_t campaignId, int32_t difficulty) {
  const int index = FindDifficulty(*progress, campaignId, difficulty);
  if (index < progress->size()) return progress->Mutable(index);
  DifficultyProgress* added = progress->Add();
  added->set_campaign(campaignId);
  added->set_difficulty(difficulty);
  return added;
}

}  // namespace

bool IsFinished(const SiegeProgress& progress, const Campaign& campaign, int32_t difficulty) {
  if (difficulty >= campaign.Difficulties().size()) return false;
  const DifficultyProgress& stored = GetDifficulty(progress, campaign.Id(), difficulty);
  return stored.wasfinished() || stored.siegeswon() >= campaign.Difficulties()[difficulty].sieges_size();
}

void RememberFinished(SiegeProgress* progress, const Campaign& campaign) {
  for (DifficultyProgress& stored : *progress) {
    if (stored.campaign() != campaign.Id() || !IsFinished(*progress, campaign, stored.difficulty())) continue;
    stored.set_wasfinished(true);
  }
}

dtos::inventory::Campaign ShowProgress(const SiegeProgress& progress, const Campaign& campaign) {
  dtos::inventory::Campaign shown;
  shown.set_id(campaign.Id());
  bool isUnlocked = true;
  for (int32_t i = 0; i < campaign.Difficulties().size(); ++i) {
    const DifficultyProgress& stored = GetDifficulty(progress, campaign.Id(), i);
    dtos::inventory::Progress& difficulty = (*shown.mutable_difficulties())[i];
    difficulty.set_state(isUnlocked ? dtos::inventory::PLAYABLE : dtos::inventory::LOCKED);
    difficulty.set_highestplayedzoziz(stored.siegeswon() - 1);
    const bool hasNext = stored.nextsiege() < campaign.Difficulties()[i].sieges_size();  // new content may have fewer
    difficulty.set_zoziz(hasNext ? stored.nextsiege() : 0);
    isUnlocked = isUnlocked && IsFinished(progress, campaign, i);
  }
  return shown;
}

bool RecordWin(SiegeProgress* progress, const Campaign& campaign, const CampaignIndex& siege) {
  DifficultyProgress* difficulty = EditDifficulty(progress, campaign.Id(), siege.Difficulty);
  difficulty->set_nextsiege((siege.Zoziz + 1) % campaign.Difficulties()[siege.Difficulty].sieges_size());
  const bool isFirstWin = siege.Zoziz >= difficulty->siegeswon();
  if (isFirstWin) difficulty->set_siegeswon(siege.Zoziz + 1);
  RememberFinished(progress, campaign);
  return isFirstWin;
}

void Finish(SiegeProgress* progress, const Campaign& campaign, int32_t difficulty) {
  DifficultyProgress* edited = EditDifficulty(progress, campaign.Id(), difficulty);
  edited->set_siegeswon(std::max(edited->siegeswon(), campaign.Difficulties()[difficulty].sieges_size()));
  RememberFinished(progress, campaign);
}

void Restart(SiegeProgress* progress, const Campaign& campaign, int32_t difficulty) {
  const int index = FindDifficulty(*progress, campaign.Id(), difficulty);
  if (index < progress->size()) progress->Mutable(index)->set_nextsiege(0);
}

}  // namespace game::server
