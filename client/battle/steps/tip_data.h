// An event that opens a tip carries these entries, for `IngameTipsPopup`: terms, and the names of sprites.
#pragma once

#include <string>
#include <vector>

#include "client/flow/data_channel.h"

namespace game {

namespace client {
class TutorialData_TutorialTipData;
}

inline constexpr DataKey<std::string> TIP_TITLE{"TITLE"};
inline constexpr DataKey<std::vector<std::string>> TIP_TEXTS{"TIP_TEXTS"};
inline constexpr DataKey<std::vector<std::string>> TIP_IMAGES{"TIP_IMAGES"};

EventData MakeTipData(const client::TutorialData_TutorialTipData& tip);

}  // namespace game
