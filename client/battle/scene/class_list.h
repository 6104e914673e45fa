#pragma once

namespace game {

struct Registries;

void RegisterBattleScene(const Registries& registries);

}  // namespace game
