#include "client/platform/close_engine_service.h"

#include <vector>

#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"

namespace game {

CloseEngineService::CloseEngineService(EngineCallbackService& engineCallbacks) {
  engineCallbacks.ApplicationQuitEvent.Subscribe<&CloseEngineService::CloseEngine>(this);
}

void CloseEngineService::CloseEngine() {
  Log::Info("[CloseEngineService] Closing the engine");
  Services::ResetAll();
  Log::Info("[CloseEngineService] The services are reset");

  int count = 0;
  for (SceneObject* root : std::vector(CurrentScene().Roots())) {
    if (!root->IsActive()) continue;
    count += static_cast<int>(root->GetComponentsInChildren<Transform>().size());
    root->SetActive(false);  // it lasts until the end of the frame, and would make new services
    root->Destroy();
  }
  Log::Info("[CloseEngineService] Destroying {} objects", count);

  App::Current().GetAssets().UnloadUnused();
  Log::Info("[CloseEngineService] Unloading the unused assets");
  Log::Info("[CloseEngineService] The engine is closed");
}

}  // namespace game
