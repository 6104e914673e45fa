#include "client/player/set_up.h"

#include "client/flow/registries.h"

namespace game {

void SetUpPlayer([[maybe_unused]] const Registries& registries) {}

}  // namespace game
