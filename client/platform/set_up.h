#pragma once

namespace game {

struct AppOptions;

/// Adds this library's classes and services.
void SetUpPlatform(AppOptions& options);

}  // namespace game
