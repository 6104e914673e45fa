#include "client/menus/alliance/home_screen.h"

#include "base/log.h"
#include "client/menus/alliance/alliance_click_handler.h"
#include "client/player/alliances/alliance_service.h"
#include "engine/assets/codecs.h"

namespace game {

void AllianceHomeScreen::Describe(Fields& fields) {
  BaseAllianceCompoundObjectDisplay::Describe(fields);
  fields.Add("ShowAllianceProfile", &AllianceHomeScreen::ShowAllianceProfile);
}

void AllianceHomeScreen::OnStart() {
  AllianceService& alliances = Services::Get<AllianceService>();
  // The player may have been removed while the screen was made.
  if (!alliances.HasPlayerAlliance()) return SendEvent("Close");
  alliances.RefreshPlayerAllianceInfo();
  ShowAlliance(alliances.PlayerAllianceID());
  alliances.AllianceInformKickedEvent.Subscribe(this, [this, &alliances](const std::string& memberId) {
    Log::Info("Member kicked: {}: True", memberId);
    if (memberId == alliances.LocalPlayerId()) SendEvent("Close");
  });
  alliances.AllianceInformRoleChangedEvent.Subscribe(this, [](const std::string& memberId, AllianceMemberRole newRole) {
    Log::Info("Role changed: {} -> {}: True", memberId, dtos::alliance::AllianceMemberRole_Name(newRole));
  });
}

void AllianceHomeScreen::ShowAllianceProfile() {
  Log::Info("OnAllianceClicked");
  GetComponent<AllianceClickHandler>()->OnAllianceClicked(Services::Get<AllianceService>().PlayerAllianceID());
}

}  // namespace game
