#include "client/player/support/player_id_text.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"

namespace game {

void PlayerIDText::OnStart() {
  if (const Ref<DynamicLocalize> label = GetComponent<DynamicLocalize>()) {
    label->SetVariable("PLAYERID", Services::Get<PlayerDataService>().PlayerID());
  }
}

}  // namespace game
