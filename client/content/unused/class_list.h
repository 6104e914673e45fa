#pragma once

namespace game {

class ClassRegistry;

/// Nothing in the game uses these classes yet. They work and are tested, so templates may name them; one that gets a
/// use moves to the folder where it belongs.
void RegisterUnusedContentClasses(ClassRegistry& classes);

}  // namespace game
