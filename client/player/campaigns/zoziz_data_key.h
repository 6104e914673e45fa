#pragma once

#include <string>

#include "client/flow/data_channel.h"
#include "client/toolkit/object_display.h"
#include "schemas/campaigns.pb.h"

namespace game {

/// The battle that is about to be played, or is being played.
inline constexpr DataKey<Shared<core::ZozizData>> ZOZIZ_DATA{"zozizData"};
/// Its `uID`, never the id of a map. This is what the match is built from.
inline constexpr DataKey<std::string> ZOZIZ_DATA_ID{"zozizDataID"};

}  // namespace game
