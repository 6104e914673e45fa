#pragma once

namespace game {

class DebugElementList;

/// Direct handles on the application, the device and the account.
void AddUtilities(DebugElementList& elements);

}  // namespace game
