#pragma once

namespace game {

struct Registries;

/// Adds this library's classes, services and flow behaviours.
void SetUpFlow(const Registries& registries);

}  // namespace game
