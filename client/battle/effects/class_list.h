#pragma once

namespace game {

struct Registries;

void RegisterBattleEffects(const Registries& registries);

}  // namespace game
