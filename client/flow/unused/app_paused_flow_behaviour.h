#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Sends an event when the application goes to the background or comes back, also under another layer.
class AppPausedFlowBehaviour final : public FlowBehaviourOf<::AppPausedFlowBehaviour> {
 public:
  static constexpr char PAUSED_EVENT[] = "AppPaused";
  static constexpr char UNPAUSED_EVENT[] = "AppUnpaused";

  void Initialize() override;
};

}  // namespace game
