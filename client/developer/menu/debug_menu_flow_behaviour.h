#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/developer.pb.h"

namespace game {

class FlowSceneObject;

/// Gives testers their menu, as soon as the server has said who the player is. Others never load any of it.
///
///     - DebugMenuFlowBehaviour
class DebugMenuFlowBehaviour final : public FlowBehaviourOf<::DebugMenuFlowBehaviour> {
 public:
  static constexpr char MENU_TEMPLATE[] = "menus/testers/menu.yaml";

  void Update(bool active) override;
  void Dispose() override;

 private:
  bool isDecided_ = false;
  Ref<FlowSceneObject> menu_;
};

}  // namespace game
