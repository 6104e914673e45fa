#pragma once

#include <chrono>

#include "server/request.h"

namespace game::server {

/// Sends the store's catalogue, whose keys are those of the campaigns and arenas that the player has reached. To be
/// called when that may have changed.
void AnswerCatalogue(Request& request);

/// Ends the player's offer of units after that time, unless it ends sooner anyway.
void EndUnitOffer(Request& request, std::chrono::seconds delay);
/// Makes and sends a new offer, if the last one has ended.
void RenewUnitOffer(Request& request);

}  // namespace game::server
