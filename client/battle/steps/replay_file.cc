/*
 * Waits for the master data, requests the replay's text asset, polls it until it is there or the
 * time is up, and then hands the parsed match to the callback.
 */
#include "client/battle/steps/replay_file.h"

#include "client/battle/steps/game_preloading.h"
#include "client/content/resource_manager_service.h"
#include "engine/assets/asset.h"
#include "engine/core/guard.h"
#include "schemas/match_validation.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {

// The parameters are values because the routine outlives the call that starts it, and references
// could dangle after the first wait.
Routine LoadReplay(std::string assetName, std::function<void(const dtos::validation::ValidateGame&)> receive) {
  while (!Services::Get<ResourceManagerService>().MasterLoaded()) co_await NextFrame();
  ResourceManagerService::Request<Ref<TextAsset>> file;
  Guard(nullptr, "loading the replay " + assetName,
        [&] { file = Services::Get<ResourceManagerService>().LoadAsset<TextAsset>(assetName); });
  if (!file) co_return;

  // A request that fails never finishes.
  const double end = Time().RealTime() + GamePreloading::ASSET_LOAD_TIMEOUT;
  while (!file->IsFinished() && Time().RealTime() <= end) co_await NextFrame();
  // The callback runs inside the guard too, so what it throws is handled like a parsing error.
  Guard(nullptr, "reading the replay " + assetName, [&] {
    dtos::validation::ValidateGame replay;
    ProtoUtils::ParseJson(file->GetAsset()->Text, &replay);
    receive(replay);
  });
}

}  // namespace game
