#include "client/flow/set_up.h"

#include "client/flow/registries.h"

namespace game {

void SetUpFlow([[maybe_unused]] const Registries& registries) {}

}  // namespace game
