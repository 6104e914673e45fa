#include "client/app/client_setup.h"

#include "client/battle/battle_classes.h"
#include "client/content/content_services.h"

namespace game {

void SetUpClient(AppOptions& options) {
  RegisterBattleClasses(options.Classes);
  AddContentServices(options.Factories);
}

}  // namespace game
