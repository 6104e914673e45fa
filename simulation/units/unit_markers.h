// Marker interfaces: a component that derives from one classifies its entity.
#pragma once

namespace game {

/// The entity is a unit.
class IUnit {};

/// The entity is a building or a machine.
class IConstruct {};

/// The component has work to finish: automatic clean-up doesn't dispose an entity while it has such a component.
class IAtomicBehaviour {};

}  // namespace game
