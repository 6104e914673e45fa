#pragma once

namespace game {

struct AppOptions;

/// Adds this library's classes and services.
void SetUpConnection(AppOptions& options);

}  // namespace game
