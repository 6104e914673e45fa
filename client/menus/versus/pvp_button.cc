#include "client/menus/versus/pvp_button.h"

#include "client/connection/network_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

std::optional<Refusal> WhyNoVersus() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!player.IsPvpUnlocked()) return Refusal{"versus_locked_title", "versus_locked_message"};
  const std::shared_ptr<PlayerArmy> army = player.ActiveArmy();
  if (!army || !army->IsComplete()) {
    return Refusal{"popup_incompletearmy_pvp_title", "popup_incompletearmy_pvp_message", "army_build",
                   "IncompleteArmy"};
  }
  const MaintenanceStatus& maintenance = Services::Get<NetworkManagerService>().GetMaintenanceStatus();
  if (maintenance.CurrentStatus() == MaintenanceStatus::Status::FeatureRestrictions) {
    return Refusal{"popup_disabledformaintenance_title", "popup_disabledformaintenance_message"};
  }
  return std::nullopt;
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
