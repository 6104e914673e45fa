/*
 * Announces the flow library to the client's registries: the components go to the class registry
 * and the behaviours to the flow's own.
 */
#include "client/flow/set_up.h"

#include "client/flow/behaviours/application_behaviours.h"
#include "client/flow/behaviours/deeplink_behaviours.h"
#include "client/flow/behaviours/layer_behaviours.h"
#include "client/flow/behaviours/routing_behaviours.h"
#include "client/flow/behaviours/scene_object_flow_behaviour.h"
#include "client/flow/flow_starter.h"
#include "client/flow/registries.h"
#include "client/flow/ui_screen.h"
#include "client/flow/unused/class_list.h"

namespace game {

// A new behaviour has to be added here or in the function called at the end, as BuildFlow throws
// for one it doesn't know.
void SetUpFlow(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<FlowSceneObject>();
  classes.Register<FlowStarter>();
  classes.Register<HardwareBackButtonListener>();
  classes.Register<KeepScreenAwake>();
  classes.Register<UIScreen>();

  FlowBehaviours& flow = registries.Flow;
  flow.Add<AdditiveNodeBehaviour>();
  flow.Add<DeeplinkBlockFlowBehaviour>();
  flow.Add<DeeplinkFlowBehaviour>();
  flow.Add<DeeplinkRoutingFlowBehaviour>();
  flow.Add<HardwareBackButtonFlowBehaviour>();
  flow.Add<InnerLayerBehaviour>();
  flow.Add<KeepScreenAwakeFlowBehaviour>();
  flow.Add<SceneObjectFlowBehaviour>();
  flow.Add<SkipHistoryFlowBehaviour>();
  // Takes all the registries rather than just the flow's, so it can add classes and services as
  // well.
  RegisterUnusedFlowBehaviours(registries);
}

}  // namespace game
