#include "client/player/support/class_list.h"

#include "client/flow/registries.h"
#include "client/player/support/player_id_text.h"
#include "client/player/support/support_components.h"
#include "client/player/support/support_service.h"
#include "engine/app/engine_callback_service.h"

namespace game {

void RegisterSupport(const Registries& registries) {
  registries.Classes.Register<PlayerIDText>();
  registries.Classes.Register<SupportEnableOnNotifications>();
  registries.Classes.Register<SupportOpenConversation>();
  registries.Classes.Register<SupportOpenFAQ>();
  registries.Classes.Register<SupportOpenInbox>();
  registries.Factories.Add<SupportService>(
      [] { return MakeOwned<SupportService>(Services::Get<EngineCallbackService>()); });
}

}  // namespace game
