#pragma once

#include <string>
#include <vector>

#include "client/flow/flow_behaviour.h"
#include "client/flow/flow_layer.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Runs an additive node beside its own. That node stays while the flow moves between nodes that name it.
///
///     - beside: MenuMusic
class AdditiveNodeBehaviour final : public FlowBehaviourOf<::AdditiveNodeBehaviour> {
 public:
  std::vector<std::string> AdditiveNodeIds() const override { return {settings_.additivenodeid()}; }
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
};

/// Runs a whole layer inside its node, with the event's data as its data channel. When that layer closes with "Done",
/// this node's layer gets "I_Done".
///
///     - inner: battle
class InnerLayerBehaviour final : public FlowBehaviourOf<::InnerLayerBehaviour> {
 public:
  static constexpr char EVENT_PREFIX[] = "I_";

  /// Null before the first input.
  FlowLayer* InnerLayer() const { return innerLayer_.get(); }

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  bool IsRunning() const { return innerLayer_ && !innerLayer_->IsClosed(); }

  Owned<FlowLayer> innerLayer_;
};

}  // namespace game
