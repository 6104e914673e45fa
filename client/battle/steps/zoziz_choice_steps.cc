/*
 * Finds the next siege from the player's ongoing campaign, its difficulty and the progress in it,
 * and publishes the siege's id. It all happens in Initialize, and a missing campaign or siege
 * throws before anything is set or sent.
 */
#include "client/battle/steps/zoziz_choice_steps.h"

#include <fmt/format.h>

#include <stdexcept>

#include "client/battle/steps/battle_data_keys.h"
#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "master_data/campaigns.h"

namespace game {

void SelectCurrentZozizFlowBehavior::Initialize() {
  const auto campaigns = GetDocument<core::CampaignLibrary>();
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const auto& onGoing = player.OnGoingCampaign();
  if (!onGoing) throw std::logic_error("[SelectCurrentZozizFlowBehavior] No OnGoingCampaign known for local player");
  const core::CampaignZoziz* next =
      GetZoziz(*campaigns, onGoing->id(), onGoing->difficulty(), player.NextZozizInOnGoingCampaign());
  if (!next) {
    throw std::logic_error(
        fmt::format("[SelectCurrentZozizFlowBehavior] Campaign {} has no next siege in difficulty {}", onGoing->id(),
                    onGoing->difficulty()));
  }
  // The id has to be set before the event, whose receivers may read it at once.
  dataChannel_->Set(ZOZIZ_DATA_ID, next->gamedata().uid());
  SendEvent(EVENT_NAME);
}

}  // namespace game
