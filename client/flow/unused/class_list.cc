#include "client/flow/unused/class_list.h"

#include "client/flow/registries.h"
#include "client/flow/unused/app_paused_flow_behaviour.h"
#include "client/flow/unused/routing_behaviours.h"

namespace game {

void RegisterUnusedFlowBehaviours(const Registries& registries) {
  registries.Flow.Add<AdditionalOutputsFlowBehaviour>();
  registries.Flow.Add<AppPausedFlowBehaviour>();
  registries.Flow.Add<RerouteFlowBehaviour>();
  registries.Flow.Add<SetDataChannelBoolBehaviour>();
}

}  // namespace game
