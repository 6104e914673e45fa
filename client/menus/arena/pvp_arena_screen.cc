#include "client/menus/arena/pvp_arena_screen.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/menus/arena/arena_display.h"
#include "client/menus/campaign/reward_screen.h"
#include "client/menus/errors/connection_notices.h"
#include "client/menus/leagues/league_displays.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/buttons/button_validator.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/units/army_selector.h"
#include "engine/animation/animator.h"
#include "engine/canvas/layout.h"

namespace game {
namespace {

std::optional<Refusal> WhyNoRankedMatch() {
  const std::shared_ptr<PlayerArmy> army = Services::Get<PlayerDataService>().ActiveArmy();
  if (!army || !army->IsComplete()) {
    return Refusal{"popup_incompletearmy_pvp_title", "popup_incompletearmy_pvp_message", "army_build",
                   PvpArenaScreen::INCOMPLETE_ARMY_EVENTNAME};
  }
  return WhyNoBattles();
}

int GetCurrentArenaPage() {
  const auto library = GetDocument<core::CampaignLibrary>();
  const auto& arenas = library->pvparenas();
  const auto found = std::ranges::find(arenas, Services::Get<LeagueService>().CurrentArena()->id(), &core::Arena::id);
  return found == arenas.end() ? 0 : static_cast<int>(found - arenas.begin());
}

}  // namespace

void PvpArenaScreen::Describe(Fields& fields) {
  fields.Add("inputBlocker", inputBlocker_);
  fields.Add("leagueBanner", leagueBanner_);
  fields.Add("arenaLibrary", arenaLibrary_);
  fields.Add("arenaPaginator", arenaPaginator_);
  fields.Add("armySelector", armySelector_);
}

void PvpArenaScreen::OnStart() {
  armySelector_->FollowPlayer();
  ShowArenas();
  LeagueService& leagues = Services::Get<LeagueService>();
  leagues.CurrentLeagueUpdated.Subscribe<&PvpArenaScreen::ShowCurrentLeague>(this);
  Follow<&PvpArenaScreen::ShowCurrentLeague>(leagues.CurrentLeagueChanged);
  leagues.UpdateCurrentLeague();
}

void PvpArenaScreen::ShowArenas() {
  const auto library = GetDocument<core::CampaignLibrary>();
  std::vector<Shared<core::Arena>> arenas;
  for (const core::Arena& arena : library->pvparenas()) arenas.emplace_back(library, &arena);
  arenaLibrary_->SetData(MakeList(std::move(arenas)));
  CanvasUpdater::Current().Update();
  arenaPaginator_->SetPage(GetCurrentArenaPage(), true);
}

void PvpArenaScreen::ShowCurrentLeague() {
  const Shared<League>& league = Services::Get<LeagueService>().CurrentLeague();
  leagueBanner_->SetData(league);
  GetComponent<Animator>()->SetBool("ShowBanner", league != nullptr);
}

void PvpArenaScreen::Play() {
  if (const std::optional<Refusal> refusal = WhyNoRankedMatch()) return refusal->SendTo(*eventChannel_);
  Start(ToMatchMaking());
}

Routine PvpArenaScreen::ToMatchMaking() {
  inputBlocker_->SetActive(true);
  arenaPaginator_->SetPage(GetCurrentArenaPage(), false);
  while (!arenaPaginator_->IsAtTargetPosition()) co_await NextFrame();
  co_await Seconds(0.2);
  SendEvent(RANKED_MATCH_EVENTNAME);
}

void PvpArenaScreen::OpenArenaRewards(const core::Arena& arena) {
  SendEvent(VIEW_REWARDS_EVENTNAME, {{RewardScreen::REWARDPROVIDER_KEY, RewardProvider::ForArena(arena)}});
}

}  // namespace game
