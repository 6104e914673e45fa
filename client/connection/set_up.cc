#include "client/connection/set_up.h"

#include "engine/app/app.h"

namespace game {

void SetUpConnection([[maybe_unused]] AppOptions& options) {}

}  // namespace game
