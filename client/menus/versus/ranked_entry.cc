#include "client/menus/versus/ranked_entry.h"

#include "client/connection/network_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"

namespace game {

namespace {

constexpr char INCOMPLETE_ARMY_TITLE[] = "popup_incompletearmy_pvp_title";
constexpr char INCOMPLETE_ARMY_MESSAGE[] = "popup_incompletearmy_pvp_message";

}  // namespace

void PvpButton::Describe(Fields& fields) { fields.Add("pvpProgressText", pvpProgressText_); }

void PvpButton::OnStart() {
  Services::Get<PlayerDataService>().CampaignProgressChanged.Subscribe(this, [this](const auto&) { Show(); });
  Services::Get<LeagueService>().CurrentArenaChanged.Subscribe<&PvpButton::Show>(this);
  Show();
}

void PvpButton::Show() {
  const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena();
  pvpProgressText_->Owner().SetActive(arena && arena->id() != -1);
  if (arena) pvpProgressText_->SetVariable("NUM", arena->id());
  if (const Ref<Animator> animator = GetComponentInChildren<Animator>()) {
    animator->SetBool(LockableButton::ANIM_LOCKED_KEY, !Services::Get<PlayerDataService>().CanAccessPvp());
    animator->SetBool(AnimatedButton::ANIM_READY_KEY, true);
  }
}

std::optional<ButtonValidator::Error> PvpButton::GetValidationError() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (player.CanAccessPvp()) return std::nullopt;
  if (player.IsPvpUnlocked()) return Error{INCOMPLETE_ARMY_TITLE, INCOMPLETE_ARMY_MESSAGE, ""};
  return Error{"versus_locked_title", "versus_locked_message", ""};
}

void RankedEntryFlowBehaviour::ReceiveInput(const std::string&, const EventData&) {
  const auto refuse = [this](const char* eventName, const char* title, const char* message) {
    SendEvent(eventName, {{Popup::TITLE_DATA_KEY, title}, {Popup::MESSAGE_DATA_KEY, message}});
  };
  const std::shared_ptr<PlayerArmy> army = Services::Get<PlayerDataService>().ActiveArmy();
  const MaintenanceStatus& maintenance = Services::Get<NetworkManagerService>().GetMaintenanceStatus();
  if (!army || !army->IsComplete()) {
    refuse(INCOMPLETE_ARMY_EVENTNAME, INCOMPLETE_ARMY_TITLE, INCOMPLETE_ARMY_MESSAGE);
  } else if (maintenance.CurrentStatus() == MaintenanceStatus::Status::FeatureRestrictions) {
    refuse(MAINTENANCE_EVENTNAME, "popup_disabledformaintenance_title", "popup_disabledformaintenance_message");
  } else {
    SendEvent(RANKED_MATCH_EVENTNAME);
  }
}

}  // namespace game
