#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/flow/data_channel.h"
#include "engine/core/object.h"

class NodeConnection;

namespace google::protobuf {
class Message;
}

namespace game {

class FlowLayer;

/// A node of a layer while it is active. A node that is left and returned to starts anew. node_kinds.cc has the kinds.
class FlowNode : public Object {
 public:
  struct Origin {
    std::string UID;
    FlowLayer* Layer;  // its owner
    std::shared_ptr<const google::protobuf::Message> Template;
  };

  explicit FlowNode(Origin origin) : origin_(std::move(origin)) {}

  /// Its id in the layer.
  const std::string& UID() const { return origin_.UID; }
  virtual const std::string& Name() const;
  /// Null if it has no such output.
  virtual const ::NodeConnection* GetConnection(const std::string& /*outputName*/) const { return nullptr; }
  /// Whether no other node replaces it.
  virtual bool IsPersistentNode() const { return false; }
  /// Whether it replaces no other node.
  virtual bool IsAdditiveNode() const { return false; }
  virtual bool SkipHistory() const { return IsAdditiveNode(); }
  /// The nodes that it doesn't replace.
  virtual std::vector<std::string> AdditiveNodeIds() const { return {}; }

  virtual void Activate(const std::string& input, const EventData& eventData) = 0;
  virtual void Update(bool /*active*/) {}
  virtual void Deactivate() {}
  virtual void Dispose() {}

 protected:
  FlowLayer& Layer() const { return *origin_.Layer; }
  template <class Kind>
  const Kind& Template() const {
    return static_cast<const Kind&>(*origin_.Template);
  }

 private:
  Origin origin_;
};

}  // namespace game
