#pragma once

namespace game {

struct Registries;

/// Adds this library's classes and flow behaviours.
void SetUpDeveloperTools(const Registries& registries);

}  // namespace game
