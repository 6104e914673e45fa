#pragma once

namespace game {

struct AppOptions;

/// Adds this library's classes and services.
void SetUpContent(AppOptions& options);

}  // namespace game
