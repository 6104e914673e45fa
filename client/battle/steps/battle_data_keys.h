#pragma once

#include "client/battle/runner/game_facade.h"
#include "client/flow/data_channel.h"
#include "client/player/campaigns/zoziz_data_key.h"

// What the flow can say about the coming battle, beside `ZOZIZ_DATA_ID`. `ZozizFlowBehaviour` has a default for each.

namespace game {

inline constexpr DataKey<int32_t> MATCH_ID{"matchID"};
inline constexpr DataKey<PlayerControllerList> PLAYERS{"players"};
/// The relay, for a match against another player.
inline constexpr DataKey<Ref<NetworkConnection>> PVP_CONNECTION{"pvpConnection"};

}  // namespace game
