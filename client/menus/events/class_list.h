#pragma once

namespace game {

struct Registries;

void RegisterEvents(const Registries& registries);

}  // namespace game
