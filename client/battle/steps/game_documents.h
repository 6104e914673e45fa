#pragma once

#include "master_data/game_data.h"

namespace game {

/// The documents that a match is built from. Throws if the content isn't there yet.
GameData CopyGameDocuments();

}  // namespace game
