#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

namespace game {

/// Sets `ZOZIZ_DATA_ID` to a siege for as long as its node lives.
///
///     OverrideZozizFlowBehavior: {zozizDataID: start_1}
class OverrideZozizFlowBehavior final : public FlowBehaviourOf<::OverrideZozizFlowBehavior> {
 public:
  void Initialize() override;
  void Dispose() override;
};

}  // namespace game
