#pragma once

namespace game {

struct Registries;

void RegisterResults(const Registries& registries);

}  // namespace game
