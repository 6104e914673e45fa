#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Going back passes over its node.
class SkipHistoryFlowBehaviour final : public FlowBehaviourOf<::SkipHistoryFlowBehaviour> {
 public:
  bool SkipNodeFlowHistory() const override { return true; }
};

}  // namespace game
