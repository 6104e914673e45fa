#include "client/battle/set_up.h"

#include "client/battle/audio/class_list.h"
#include "client/battle/effects/class_list.h"
#include "client/battle/graphics/class_list.h"
#include "client/battle/hud/class_list.h"
#include "client/battle/input/class_list.h"
#include "client/battle/previews/class_list.h"
#include "client/battle/scene/class_list.h"
#include "client/battle/steps/class_list.h"
#include "client/battle/unused/class_list.h"
#include "client/flow/registries.h"

namespace game {

void SetUpBattle(const Registries& registries) {
  RegisterBattleAudio(registries.Classes);
  RegisterBattleEffects(registries);
  RegisterBattleGraphics(registries);
  RegisterBattleScene(registries);
  RegisterBattleSteps(registries);
  RegisterPreviews(registries.Classes);
  RegisterWorldInput(registries.Classes);
  RegisterHudClasses(registries.Classes);
  RegisterUnusedBattleClasses(registries);
}

}  // namespace game
