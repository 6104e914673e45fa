#pragma once

#include <google/protobuf/any.pb.h>

#include <string>
#include <vector>

#include "client/flow/flow_behaviour.h"
#include "client/flow/flow_node.h"

namespace game {

/// A node whose work is done by behaviours.
class BehaviouredFlowNode : public FlowNode {
 public:
  /// In the order in which they run: by priority, and then as they are listed.
  const std::vector<Owned<FlowBehaviour>>& Behaviours() const { return behaviours_; }

  bool SkipHistory() const override;
  std::vector<std::string> AdditiveNodeIds() const override;
  void Activate(const std::string& input, const EventData& eventData) override;
  void Update(bool active) override;
  void Deactivate() override;
  void Dispose() override;

 protected:
  using FlowNode::FlowNode;

  /// Throws for a message of an unknown type.
  void ReadBehaviours(const google::protobuf::RepeatedPtrField<google::protobuf::Any>& packedBehaviours);

 private:
  // Any call to a behaviour may dispose this node and empty the list, so loop over it by index.
  std::vector<Owned<FlowBehaviour>> behaviours_;
  size_t initializedCount_ = 0;
};

}  // namespace game
