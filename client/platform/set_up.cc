#include "client/platform/set_up.h"

#include "engine/app/app.h"

namespace game {

void SetUpPlatform([[maybe_unused]] AppOptions& options) {}

}  // namespace game
