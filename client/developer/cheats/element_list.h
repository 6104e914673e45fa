#pragma once

namespace game {

class DebugElementList;

/// What changes the player's state on the server, or ends the running match.
void AddCheats(DebugElementList& elements);

}  // namespace game
