#include "client/toolkit/set_up.h"

#include "client/flow/registries.h"

namespace game {

void SetUpToolkit([[maybe_unused]] const Registries& registries) {}

}  // namespace game
