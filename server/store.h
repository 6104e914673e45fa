#pragma once

#include "server/request.h"

namespace game::server {

/// Sends the store's catalogue, whose keys are those of the campaigns and arenas that the player has reached. To be
/// called when that may have changed.
void AnswerCatalogue(Request& request);

}  // namespace game::server
