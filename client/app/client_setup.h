#pragma once

#include "engine/app/app.h"

namespace game {

/// Adds the classes and the services of all the client's libraries.
void SetUpClient(AppOptions& options);

}  // namespace game
