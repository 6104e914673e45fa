#pragma once

#include "engine/app/services.h"

namespace game {

void AddContentServices(ServiceFactories& factories);

}  // namespace game
