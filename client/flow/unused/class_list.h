#pragma once

namespace game {

struct Registries;

/// Nothing in the game uses these steps yet. They work and are tested, so a flow may name them; one that gets a
/// use moves to the folder where it belongs.
void RegisterUnusedFlowBehaviours(const Registries& registries);

}  // namespace game
