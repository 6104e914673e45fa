#pragma once

namespace game {

struct Registries;

void SetUpAccount(const Registries& registries);

}  // namespace game
