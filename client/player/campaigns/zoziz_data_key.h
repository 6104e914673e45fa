#pragma once

#include "client/flow/data_channel.h"
#include "client/toolkit/object_display.h"
#include "schemas/campaigns.pb.h"

namespace game {

/// The battle that is about to be played, or is being played.
inline constexpr DataKey<Shared<core::ZozizData>> ZOZIZ_DATA{"zozizData"};

}  // namespace game
