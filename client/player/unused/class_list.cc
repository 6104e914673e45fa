#include "client/player/unused/class_list.h"

#include "client/flow/registries.h"
#include "client/player/unused/support_initializer.h"
#include "client/player/unused/tag_reroute_flow_behaviour.h"
#include "client/player/unused/unload_unused_assets_flow_behaviour.h"

namespace game {

void RegisterUnusedPlayerClasses(const Registries& registries) {
  registries.Classes.Register<SupportInitializer>();
  registries.Flow.Add<TagRerouteFlowBehaviour>();
  registries.Flow.Add<UnloadUnusedAssetsFlowBehaviour>();
}

}  // namespace game
