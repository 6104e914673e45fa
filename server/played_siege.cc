/*
 * Finds a siege by its uid among the event and story campaigns, then reads and records an
 * account's progress in it. The constructor settles which kind it is: run_ is set only for an
 * event, and the other methods branch on it, directly or through GetProgress, EditProgress and
 * GetCampaign, to reach the matching data.
 */
#include "server/played_siege.h"

#include "protocol/campaign_progress.h"
#include "server/game_server.h"
#include "server/story_progress.h"

namespace game::server {

PlayedSiege::PlayedSiege(GameServer& server, const std::string& uid)
    : PlayedSiege(server.Data().campaigns, *server.Events(), uid, server.Now()) {}

PlayedSiege::PlayedSiege(const core::CampaignLibrary& library, const EventCalendar& events, const std::string& uid,
                         UtcTime time)
    : library_(&library) {
  const std::optional<CampaignIndex> eventSiege = IsPveEvent(library, uid);
  const std::optional<CampaignIndex> siege = eventSiege ? eventSiege : IsPve(library, uid);
  Require(siege.has_value(), "There is no such siege");
  index_ = *siege;
  if (!eventSiege) return;
  run_ = events.GetLatest(library.pveevents(index_.Campaign).id(), time);
  Require(run_.has_value(), "The event hasn't started");
  // A run that has ended is still accepted, but isOver_ then keeps IsNext false and makes Restart
  // return early, so its progress no longer changes here.
  isOver_ = !IsOpen(*run_, time);
}

bool PlayedSiege::IsUnlocked(const Account& account) const {
  return run_ ? HasUnlockedEvents(account, *library_) : GetProgress(account).state() != dtos::inventory::LOCKED;
}

bool PlayedSiege::IsNext(const Account& account) const {
  const dtos::inventory::Progress progress = GetProgress(account);
  return !isOver_ && progress.state() == dtos::inventory::PLAYABLE && progress.zoziz() == index_.Zoziz;
}

const core::RewardData& PlayedSiege::RecordWin(Account& account) const {
  const Campaign campaign = GetCampaign();
  // IsNext has to come first, because the right side edits the account. If the account stands at
  // zoziz 3, a win at 2 stops at IsNext, leaves the progress alone and earns rewards() instead of
  // firsttimerewards().
  const bool isFirstWin = IsNext(account) && server::RecordWin(EditProgress(account), campaign, index_);
  const core::CampaignZoziz& step = campaign.Difficulties()[index_.Difficulty].sieges(index_.Zoziz);
  return isFirstWin ? step.firsttimerewards() : step.rewards();
}

void PlayedSiege::Restart(Account& account) const {
  if (isOver_ || GetProgress(account).state() != dtos::inventory::PLAYABLE) return;
  server::Restart(EditProgress(account), GetCampaign(), index_.Difficulty);
}

void PlayedSiege::AnswerProgress(Request& request) const {
  if (run_) return AnswerEventProgress(request);
  request.Answer(msgtypes::CampaignProgress, GetCampaignProgress(request.Player(), *library_));
}

dtos::inventory::Progress PlayedSiege::GetProgress(const Account& account) const {
  if (run_) return GetEventProgress(account, *library_, *run_).difficulties().at(index_.Difficulty);
  const dtos::inventory::CampaignProgress story = GetCampaignProgress(account, *library_);
  const dtos::inventory::Campaign* campaign = GetCampaignById(story, GetCampaign().Id());
  // A campaign that isn't in the account's story progress yields a default Progress instead of an
  // error.
  return campaign ? campaign->difficulties().at(index_.Difficulty) : dtos::inventory::Progress();
}

SiegeProgress* PlayedSiege::EditProgress(Account& account) const {
  // Event progress is looked up for this run, while story progress is a single message in the
  // account.
  return run_ ? EditEventProgress(account, *run_) : account.mutable_progress();
}

Campaign PlayedSiege::GetCampaign() const {
  return run_ ? Campaign(library_->pveevents(index_.Campaign)) : Campaign(library_->pvecampaigns(index_.Campaign));
}

}  // namespace game::server
