/*
 * Waits for the player's data, then makes the menu once if the player is a debug user, and passes
 * later updates and the disposal on to it.
 */
#include "client/developer/menu/debug_menu_flow_behaviour.h"

#include "client/flow/flow_scene_object.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/scene/instantiate.h"

namespace game {

void DebugMenuFlowBehaviour::Update(bool active) {
  if (menu_) menu_->FlowUpdate(active);
  if (isDecided_) return;
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!player.IsInitialized()) return;
  // Set before the check, so that a "no" is final too and later updates stop early.
  isDecided_ = true;
  if (!player.IsDebugUser()) return;
  menu_ = Instantiate(*App::Current().GetAssets().Load<SceneObject>(MENU_TEMPLATE))->GetComponent<FlowSceneObject>();
  menu_->Initialize(eventChannel_, dataChannel_);
}

void DebugMenuFlowBehaviour::Dispose() {
  if (menu_) menu_->Dispose();
}

}  // namespace game
