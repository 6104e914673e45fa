#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

// Steps that decide which siege is played next, by setting `ZOZIZ_DATA_ID`.

namespace game {

/// Chooses the next siege of the campaign that the player is in, and sends "Selected".
class SelectCurrentZozizFlowBehavior final : public FlowBehaviourOf<::SelectCurrentZozizFlowBehavior> {
 public:
  static constexpr const char* EVENT_NAME = "Selected";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// Chooses a siege for as long as its node lives.
///
///     OverrideZozizFlowBehavior: {zozizDataID: start_1}
class OverrideZozizFlowBehavior final : public FlowBehaviourOf<::OverrideZozizFlowBehavior> {
 public:
  void Initialize() override;
  void Dispose() override;
};

}  // namespace game
