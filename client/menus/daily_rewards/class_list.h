#pragma once

namespace game {

class ClassRegistry;

void RegisterDailyRewards(ClassRegistry& classes);

}  // namespace game
