/*
 * Turns the engine's pause callback into flow events, from Initialize on: true sends "AppPaused",
 * false "AppUnpaused".
 */
#include "client/flow/unused/app_paused_flow_behaviour.h"

#include "engine/app/engine_callback_service.h"
#include "engine/app/services.h"

namespace game {

void AppPausedFlowBehaviour::Initialize() {
  Services::Get<EngineCallbackService>().ApplicationPauseEvent.Subscribe(
      this, [this](bool isPaused) { SendEvent(isPaused ? PAUSED_EVENT : UNPAUSED_EVENT); });
}

}  // namespace game
