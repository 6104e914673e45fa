#pragma once

#include <functional>

namespace game {

struct AppOptions;
struct Registries;

/// Adds the classes, services and flow behaviours of all the client's libraries, and then those of the caller.
void SetUpClient(AppOptions& options, const std::function<void(const Registries&)>& addMore = {});

}  // namespace game
