#pragma once

#include <functional>
#include <memory>

#include "client/connection/server_request.h"
#include "client/flow/event_channel.h"

namespace game {

/// Covers the screen with the flow's spinner until the server has answered, and then tells whether it has agreed:
///
///     Alliances().JoinAlliance(id, &request_);
///     SpinUntilAnswered(&request_, eventChannel_, [this](bool success) { ... });
void SpinUntilAnswered(ServerRequest* request, const std::shared_ptr<EventChannel>& flow,
                       const std::function<void(bool success)>& answered);

}  // namespace game
