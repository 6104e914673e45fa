#pragma once

namespace game {

/// Marks a component whose work decides how long its entity stays: nothing tidies the entity away before.
class IAtomicBehaviour {};

}  // namespace game
