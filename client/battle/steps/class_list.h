#pragma once

namespace game {

struct Registries;

void RegisterBattleSteps(const Registries& registries);

}  // namespace game
