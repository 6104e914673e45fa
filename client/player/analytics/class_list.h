#pragma once

namespace game {

struct Registries;

void RegisterAnalytics(const Registries& registries);

}  // namespace game
