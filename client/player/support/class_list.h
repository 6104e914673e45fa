#pragma once

namespace game {

struct Registries;

void RegisterSupport(const Registries& registries);

}  // namespace game
