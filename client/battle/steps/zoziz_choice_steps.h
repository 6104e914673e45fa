#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

namespace game {

/// Sets `ZOZIZ_DATA_ID` to the next siege of the campaign that the player is in, and sends "Selected".
class SelectCurrentZozizFlowBehavior final : public FlowBehaviourOf<::SelectCurrentZozizFlowBehavior> {
 public:
  static constexpr const char* EVENT_NAME = "Selected";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

}  // namespace game
