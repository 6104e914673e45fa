#pragma once

#include <google/protobuf/message.h>

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "schemas/client/flow/flow_definition.pb.h"

namespace game {

/// Throws if there is no such layer.
const ::FlowLayerDefinition& GetLayer(const ::FlowDefinition& flow, const std::string& layerId);

/// The graph of one layer, with its nodes unpacked.
class FlowLayerDefinition {
 public:
  using Node = google::protobuf::Message;
  using Nodes = std::map<std::string, std::shared_ptr<Node>, std::less<>>;

  /// Leaves out entries that hold no node. Throws for a message of an unknown type.
  explicit FlowLayerDefinition(const ::FlowLayerDefinition& stored);

  const std::string& Name() const { return name_; }
  const std::string& StartNodeID() const { return startNodeId_; }
  const Nodes& AllNodes() const { return nodes_; }
  /// Null if there is no such node.
  std::shared_ptr<const Node> GetNodeTemplate(std::string_view nodeId) const;
  /// The events with which the layer can close.
  std::vector<std::string> Outputs() const;

  // For tools that write a flow.

  /// A layer with nothing but a main node, at which it starts.
  static FlowLayerDefinition Create(std::string name, std::string startNodeId);
  /// Adds an empty node. Throws if the kind is no node, or if the id is taken.
  Node& AddNode(const google::protobuf::Descriptor& kind, const std::string& nodeId);
  template <class Kind>
  Kind& AddNode(const std::string& nodeId) {
    return static_cast<Kind&>(AddNode(*Kind::descriptor(), nodeId));
  }
  /// Throws if there is no such node.
  void RemoveNode(const std::string& nodeId);
  /// The stored form.
  ::FlowLayerDefinition WriteNodes() const;

 private:
  std::string name_;
  std::string startNodeId_;
  Nodes nodes_;
};

}  // namespace game
