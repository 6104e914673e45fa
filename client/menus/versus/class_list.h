#pragma once

namespace game {

struct Registries;

void RegisterVersus(const Registries& registries);

}  // namespace game
