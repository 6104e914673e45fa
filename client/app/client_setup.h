#pragma once

#include <functional>

#include "client/flow/flow_behaviours.h"

namespace game {

struct AppOptions;
struct Registries;

/// Adds the classes, services and flow behaviours of all the client's libraries, and then those of the caller.
/// Returns the behaviours, against which a flow is checked.
FlowBehaviours SetUpClient(AppOptions& options, const std::function<void(const Registries&)>& addMore = {});

}  // namespace game
