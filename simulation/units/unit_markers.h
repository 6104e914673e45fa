// Bases that say something about the entity of a component.
#pragma once

namespace game {

/// The entity is a unit.
class IUnit {};

/// The entity is a building or a machine.
class IConstruct {};

/// The component decides when its entity ends: nobody else cleans the entity up while it has one.
class IAtomicBehaviour {};

}  // namespace game
