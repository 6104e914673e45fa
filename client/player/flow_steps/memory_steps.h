#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/memory_steps.pb.h"

namespace game {

/// Sends the memory in use to the analytics, about one time in twenty: when its node gets an input, or with
/// `ON_DESTROY` when the node ends. `FIRST` has the lowest priority, so it runs after the node's other behaviours; the
/// other two run before them.
///
///     - ReportMemoryFlowBehaviour: {context: battle, behaviourOrder: ON_DESTROY, includeLevel: true}
class ReportMemoryFlowBehaviour final : public FlowBehaviourOf<::ReportMemoryFlowBehaviour> {
 public:
  int Priority() const override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Dispose() override;

 private:
  void Report();
};

}  // namespace game
