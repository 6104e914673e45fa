#include "client/menus/alliance/home_screen.h"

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
    if (memberId == alliances.LocalPlayerId()) SendEvent("Close");
  });
}

void AllianceHomeScreen::ShowAllianceProfile() {
  GetComponent<AllianceClickHandler>()->OnAllianceClicked(Services::Get<AllianceService>().PlayerAllianceID());
}

}  // namespace game
