#include "client/menus/arena/arena_display.h"

#include "client/content/documents.h"
#include "client/menus/arena/pvp_arena_screen.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/resources/resource_image_display.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "master_data/campaigns.h"

namespace game {

void ArenaDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("title", title_);
  fields.Add("description", description_);
  fields.Add("rankingThreshold", rankingThreshold_);
  fields.Add("lockedText", lockedText_);
  fields.Add("lockedRating", lockedRating_);
  fields.Add("image", image_);
  fields.Add("PlayRanked", &ArenaDisplay::Play);
  fields.Add("ViewRewards", &ArenaDisplay::ViewRewards);
}

void ArenaDisplay::OnCreated() {
  Services::Get<LeagueService>().CurrentArenaChanged.Subscribe<&ArenaDisplay::ShowState>(this);
}

void ArenaDisplay::OnDataChanged() {
  ShowState();
  if (!data_) return;
  title_->SetTerm(GetTitle(*data_));
  description_->SetTerm(GetDescription(*data_));
  lockedText_->SetVariable("NUM", data_->minimumplayerrating());
  lockedRating_->SetVariable("NUM_FROM", data_->minimumplayerrating());
  image_->DisplayData(data_->simage());
  ShowRatings();
}

void ArenaDisplay::ShowRatings() {
  const core::Arena* next = GetArenaAfter(*GetDocument<core::CampaignLibrary>(), *data_);
  rankingThreshold_->SetVariable("NUM_FROM", data_->minimumplayerrating());
  if (next) rankingThreshold_->SetVariable("NUM_TO", next->minimumplayerrating());
  rankingThreshold_->SetTerm(next ? PLAYER_RATING_RANGE_TERM : PLAYER_RATING_LIMIT_TERM);
}

void ArenaDisplay::ShowState() { GetComponent<Animator>()->SetInteger(ANIM_PARAM_STATE, static_cast<int>(GetState())); }

ArenaDisplay::State ArenaDisplay::GetState() const {
  const Shared<core::Arena>& current = Services::Get<LeagueService>().CurrentArena();
  if (!data_ || !current) return State::NotReady;
  if (data_->id() == current->id()) return State::Normal;
  return data_->id() < current->id() ? State::Completed : State::Locked;
}

void ArenaDisplay::Play() { GetComponentInParents<PvpArenaScreen>()->Play(); }

void ArenaDisplay::ViewRewards() { GetComponentInParents<PvpArenaScreen>()->OpenArenaRewards(*data_); }

}  // namespace game
