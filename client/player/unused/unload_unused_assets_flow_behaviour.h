#pragma once

#include <memory>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/memory_steps.pb.h"

namespace game {

struct AssetRequest;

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
