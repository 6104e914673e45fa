#include "client/player/unused/unload_unused_assets_flow_behaviour.h"

#include "base/log.h"
#include "engine/app/app.h"

namespace game {

void UnloadUnusedAssetsFlowBehaviour::Initialize() {
  Log::Info("[UnloadUnusedAssetsFlowBehaviour] Unloading unused assets.");
  unloadOperation_ = App::Current().GetAssets().UnloadUnused();
  Log::Info("[UnloadUnusedAssetsFlowBehaviour] Unused assets unloaded.");
}

void UnloadUnusedAssetsFlowBehaviour::Update(bool) {
  if (!unloadOperation_ || unloadOperation_->IsDone) SendEvent(DONE_EVENT, forwardEventData_);
}

}  // namespace game
