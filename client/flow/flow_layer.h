#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/flow/event_channel.h"
#include "client/flow/flow_node.h"
#include "engine/core/signal.h"

namespace game {

class FlowLayerDefinition;
class FlowRuntime;

/// In an event's data: the current node is dropped from the history, so going back passes over it.
inline constexpr DataKey<bool> POP_CURRENT{"popCurrent"};

/// A running graph of nodes. Each event on its channel follows the output of that name of an active node, and activates
/// the node there. An event for which there is no output is ignored.
///
/// Everything happens at once and may nest: a node that is being activated can send the next event, or close the layer.
/// Once it is closed, its operations throw.
class FlowLayer final : public Object {
 public:
  FlowLayer(std::shared_ptr<const FlowLayerDefinition> definition, FlowRuntime* runtime,
            std::shared_ptr<DataChannel> dataChannel);

  const std::string& Name() const;
  FlowRuntime& Runtime() const;
  const std::shared_ptr<EventChannel>& GetEventChannel() const { return eventChannel_; }
  const std::shared_ptr<DataChannel>& GetDataChannel() const { return dataChannel_; }
  /// What the last `Update` was told.
  bool IsActive() const { return isActive_; }
  bool IsClosed() const { return isClosed_; }
  const std::string& CloseEvent() const { return closeEvent_; }
  const EventData& CloseData() const { return closeData_; }
  /// Oldest first.
  const std::vector<Owned<FlowNode>>& ActiveNodes() const { return activeNodes_; }
  /// The active node of that id, or null.
  FlowNode* FindNode(std::string_view nodeId) const;
  /// The ids of the nodes that `Back` returns along. The last is the current one.
  const std::vector<std::string>& History() const { return history_; }

  /// Runs the start node, with the layer's data channel as its event data.
  void Activate(const std::string& inputEvent);
  /// Merges the event data into the layer's, and runs the start node again.
  void Restart(const EventData& eventData, const std::string& inputEvent);
  /// A node that isn't additive replaces the others, except for the persistent ones and the additive ones that it
  /// names. Throws if the layer has no such node.
  void ActivateNode(const std::string& nodeId, const std::string& inputEvent, const EventData& eventData,
                    bool skipHistory = false);
  /// Does nothing if it isn't active.
  void DeactivateNode(const FlowNode* node);
  /// Activates the node before the current one, if there is one.
  void Back(const std::string& backEvent, const EventData& eventData);
  void Close(const std::string& closeEvent, const EventData& eventData);
  void Update(bool active);
  /// Disposes its nodes without deactivating them.
  void Dispose();

  Signal<const std::string&, const EventData&> Closed;

 private:
  void OnEventFired(const std::string& eventName, const EventData& eventData);
  const ::NodeConnection* FindConnection(const std::string& eventName) const;
  FlowNode* AddNode(const std::string& nodeId);
  void DeactivateNodesReplacedBy(const FlowNode& node);
  /// Takes it off the list, so that what its last calls set off can't reach it again.
  Owned<FlowNode> TakeNode(const FlowNode* node);

  std::shared_ptr<const FlowLayerDefinition> definition_;
  Ref<FlowRuntime> runtime_;
  std::shared_ptr<EventChannel> eventChannel_ = std::make_shared<EventChannel>();
  std::shared_ptr<DataChannel> dataChannel_;
  std::vector<Owned<FlowNode>> activeNodes_;
  std::vector<std::string> history_;
  bool isActive_ = true;
  bool isClosed_ = false;
  bool isDisposed_ = false;
  std::string closeEvent_;
  EventData closeData_;
};

}  // namespace game
