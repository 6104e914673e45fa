#include "client/menus/versus/pvp_button.h"

#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

std::optional<Refusal> WhyNoVersus() {
  if (Services::Get<PlayerDataService>().IsPvpUnlocked()) return std::nullopt;
  return Refusal{"versus_locked_title", "versus_locked_message"};
}

void PvpButton::Describe(Fields& fields) {
  GatedButton::Describe(fields);
  fields.Add("pvpProgressText", pvpProgressText_);
}

void PvpButton::OnStart() {
  Services::Get<LeagueService>().CurrentArenaChanged.Subscribe<&PvpButton::ShowArena>(this);
  ShowArena();
}

void PvpButton::ShowArena() {
  const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena();
  pvpProgressText_->Owner().SetActive(arena && arena->id() != -1);
  if (arena) pvpProgressText_->SetVariable("NUM", arena->id());
}

}  // namespace game
