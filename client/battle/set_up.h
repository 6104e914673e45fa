#pragma once

namespace game {

struct Registries;

/// Adds this library's classes, services and flow behaviours.
void SetUpBattle(const Registries& registries);

}  // namespace game
