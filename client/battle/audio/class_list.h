/*
 * Declares the function that registers the battle's sound components.
 */
#pragma once

namespace game {

class ClassRegistry;

void RegisterBattleAudio(ClassRegistry& classes);

}  // namespace game
