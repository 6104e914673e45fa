#pragma once

namespace game {

class ClassRegistry;

void RegisterSeasons(ClassRegistry& classes);

}  // namespace game
