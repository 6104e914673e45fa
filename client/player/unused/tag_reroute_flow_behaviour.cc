#include "client/player/unused/tag_reroute_flow_behaviour.h"

#include "client/player/data/player_data_service.h"

namespace game {

void TagRerouteFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  for (const std::string& tag : settings_.tags()) {
    if (player.HasTag(tag)) return SendEvent(tag, eventData);
  }
  SendEvent(DEFAULT_EVENT, eventData);
}

}  // namespace game
