#pragma once

namespace game {

class DebugElementList;

void AddBattleElements(DebugElementList& elements);

}  // namespace game
