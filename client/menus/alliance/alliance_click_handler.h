#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/player/alliances/alliance_steps.h"

namespace game {

/// The entry of "ShowAlliance". That of "ShowPlayer" is `PLAYER_ID_DATA_KEY`.
inline constexpr DataKey<std::string> SHOWN_ALLIANCE_ID_DATA_KEY{"Alliance"};

/// Leads from the rows of the lists below it to profiles, with "ShowAlliance" and "ShowPlayer". Rows call it:
///
///     GetComponentInParents<AllianceClickHandler>()->OnPlayerClicked(data_->id());
class AllianceClickHandler final : public SceneComponent, public IEventSender {
 public:
  void OnAllianceClicked(const std::string& allianceId) const {
    SendEvent("ShowAlliance", {{SHOWN_ALLIANCE_ID_DATA_KEY, allianceId}});
  }
  void OnPlayerClicked(const std::string& playerId) const { SendEvent("ShowPlayer", {{PLAYER_ID_DATA_KEY, playerId}}); }
};

}  // namespace game
