#pragma once

#include <memory>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/memory_steps.pb.h"

namespace game {

struct AssetRequest;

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

/// Frees the assets that nothing refers to, and then sends "Done" with the data that came.
class UnloadUnusedAssetsFlowBehaviour final : public FlowBehaviourOf<::UnloadUnusedAssetsFlowBehaviour> {
 public:
  static constexpr char DONE_EVENT[] = "Done";

  void Initialize() override;
  void ReceiveInput(const std::string&, const EventData& eventData) override { forwardEventData_ = eventData; }
  void Update(bool active) override;

 private:
  std::shared_ptr<const AssetRequest> unloadOperation_;
  EventData forwardEventData_ = std::make_shared<DataChannel>();
};

}  // namespace game
