#pragma once

#include <deque>
#include <string>
#include <utility>

#include "client/flow/flow_behaviour.h"
#include "client/flow/flow_scene_object.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Shows a screen while its node is active. Inputs that come while the template loads wait for it.
///
///     - screen: menus/main_menu.yaml
class SceneObjectFlowBehaviour final : public FlowBehaviourOf<::SceneObjectFlowBehaviour> {
 public:
  void Initialize() override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void OnTemplateLoaded(const SceneObject& screenTemplate);

  Ref<FlowSceneObject> flowObjectInstance_;
  std::deque<std::pair<std::string, EventData>> queuedInputs_;
};

}  // namespace game
