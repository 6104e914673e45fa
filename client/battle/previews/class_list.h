/*
 * Declares the one call that registers the preview components.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterPreviews(ClassRegistry& classes);

}  // namespace game
