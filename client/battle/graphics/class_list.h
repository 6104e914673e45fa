#pragma once

namespace game {

struct Registries;

void RegisterBattleGraphics(const Registries& registries);

}  // namespace game
