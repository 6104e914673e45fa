#pragma once

namespace game {

/// Registers every component class.
void RegisterComponents();

}  // namespace game
