#include "engine/core/chance.h"

#include "engine/app/app.h"

namespace game {

Chance& Random() { return App::Current().GetChance(); }

}  // namespace game
