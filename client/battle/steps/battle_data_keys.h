#pragma once

#include <string>

#include "client/battle/runner/game_facade.h"
#include "client/flow/data_channel.h"

// What the flow can say about the coming battle. `ZozizFlowBehaviour` has a default for each.

namespace game {

/// The `uID` of a campaign's step or an arena's slot, never the id of a map.
inline constexpr DataKey<std::string> ZOZIZ_DATA_ID{"zozizDataID"};
inline constexpr DataKey<int32_t> MATCH_ID{"matchID"};
inline constexpr DataKey<PlayerControllerList> PLAYERS{"players"};
/// The relay, for a match against another player.
inline constexpr DataKey<Ref<NetworkConnection>> PVP_CONNECTION{"pvpConnection"};

}  // namespace game
