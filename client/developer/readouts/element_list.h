/*
 * Declares the function that adds the readouts to the testers' menu.
 */
#pragma once

namespace game {

class DebugElementList;

void AddReadouts(DebugElementList& elements);

}  // namespace game
