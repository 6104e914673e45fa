/*
 * Implements the running nodes and chooses among them by the message type of the template. Main,
 * state and additive nodes carry the behaviours that their template lists, while push, back and
 * close nodes act on the layer itself when activated. Events find their way through the outputs
 * stored in the template, looked up by name. A push node also links two layers: it listens for the
 * end of the one it opened and reports that to its own.
 */
#include "client/flow/node_kinds.h"

#include <stdexcept>
#include <utility>

#include "client/flow/behavioured_flow_node.h"
#include "client/flow/flow_layer.h"
#include "client/flow/flow_runtime.h"
#include "schemas/client/flow/flow_definition.pb.h"

namespace game {
namespace {

// Null means that the node has no connection for this event. Otherwise the pointer leads into the
// template and is good only as long as that is.
template <class Kind>
const ::NodeConnection* FindOutput(const Kind& node, const std::string& name) {
  const auto output = node.serializedoutputs().find(name);
  return output == node.serializedoutputs().end() ? nullptr : &output->second;
}

template <class Kind>
class BehaviouredFlowNodeOf : public BehaviouredFlowNode {
 public:
  explicit BehaviouredFlowNodeOf(Origin origin) : BehaviouredFlowNode(std::move(origin)) {
    // The origin has been moved into the base by now, so the template has to be read through
    // Template.
    ReadBehaviours(Template<Kind>().serializedbehaviours());
  }

  const ::NodeConnection* GetConnection(const std::string& name) const override {
    return FindOutput(Template<Kind>(), name);
  }
};

class MainNode final : public BehaviouredFlowNodeOf<::MainNode> {
 public:
  using BehaviouredFlowNodeOf::BehaviouredFlowNodeOf;

  bool IsPersistentNode() const override { return true; }

  // Turns the layer's input into an event, which the main node's own connections can then route.
  // The base goes first, because the event may already move the layer on to another node.
  void Activate(const std::string& input, const EventData& eventData) override {
    BehaviouredFlowNode::Activate(input, eventData);
    Layer().GetEventChannel()->SendEvent(input, eventData);
  }
};

class StateNode final : public BehaviouredFlowNodeOf<::StateNode> {
 public:
  using BehaviouredFlowNodeOf::BehaviouredFlowNodeOf;

  const std::string& Name() const override { return Template<::StateNode>().sname(); }
};

class AdditiveNode final : public BehaviouredFlowNodeOf<::AdditiveNode> {
 public:
  using BehaviouredFlowNodeOf::BehaviouredFlowNodeOf;

  const std::string& Name() const override { return Template<::AdditiveNode>().sname(); }
  bool IsAdditiveNode() const override { return true; }
};

class PushLayerNode final : public FlowNode {
 public:
  using FlowNode::FlowNode;

  bool IsAdditiveNode() const override { return true; }
  const ::NodeConnection* GetConnection(const std::string& name) const override {
    return FindOutput(Template<::PushLayerNode>(), name);
  }

  // Without an open layer, "Input" pushes one; a second "Input" restarts that layer instead of
  // stacking another. "Close" ends it, and does nothing if none is open.
  void Activate(const std::string& input, const EventData& eventData) override {
    if (input == INPUT_CLOSE) {
      if (HasOpenLayer()) Layer().DeactivateNode(this);
    } else if (HasOpenLayer()) {
      pushedLayer_->Restart(eventData, input);
    } else {
      Push(input, eventData);
    }
  }

  void Dispose() override {
    if (!HasOpenLayer()) return;
    // Must come before Close, or OnLayerClosed would send "P_pusherClosed" to the layer and ask it
    // to deactivate a node that is already being disposed of.
    pushedLayer_->Closed.UnsubscribeAll(this);
    pushedLayer_->Close("pusherClosed", std::make_shared<DataChannel>());
  }

 private:
  // The reference is kept after the layer has closed, so a null check alone wouldn't do.
  bool HasOpenLayer() const { return pushedLayer_ && !pushedLayer_->IsClosed(); }

  void Push(const std::string& input, const EventData& eventData) {
    const std::string& layerId = Template<::PushLayerNode>().layerid();
    if (layerId.empty()) throw std::logic_error("[PushLayerNode] No layer provided!");
    FlowRuntime& runtime = Layer().Runtime();
    pushedLayer_ = runtime.PushLayer(runtime.CreateLayer(layerId, eventData));
    // Subscribes before activating, since the new layer may close during its activation and the
    // node would miss that.
    pushedLayer_->Closed.Subscribe<&PushLayerNode::OnLayerClosed>(this);
    pushedLayer_->Activate(input);
  }

  void OnLayerClosed(const std::string& closeEvent, const EventData& closeData) {
    // If a popup closes with "Retry" and "P_Retry" leads back to this node, Activate finds the old
    // layer closed and pushes a new one during this call. The node must then stay active for the
    // new layer.
    Layer().GetEventChannel()->SendEvent(PUSHED_EVENT_PREFIX + closeEvent, closeData);
    // That event may have led here again, as when a popup offers to try once more.
    if (!HasOpenLayer()) Layer().DeactivateNode(this);
  }

  Ref<FlowLayer> pushedLayer_;
};

class BackNode final : public FlowNode {
 public:
  using FlowNode::FlowNode;

  bool IsAdditiveNode() const override { return true; }
  // Drops its own input: the node before gets "Back", whichever event led here.
  void Activate(const std::string&, const EventData& eventData) override { Layer().Back(BACK_EVENT, eventData); }
};

class CloseNode final : public FlowNode {
 public:
  using FlowNode::FlowNode;

  // The input becomes the close event. Reached by "P_Confirm", the layer closes with that name,
  // and a push node that had opened it sends "P_P_Confirm" to its own layer.
  void Activate(const std::string& input, const EventData& eventData) override { Layer().Close(input, eventData); }
};

}  // namespace

// Accepts the same kinds as IsNodeKind in layer_definition.cc, so a new kind has to be added in
// both places.
Owned<FlowNode> CreateFlowNode(FlowNode::Origin origin) {
  const google::protobuf::Descriptor* kind = origin.Template->GetDescriptor();
  if (kind == ::MainNode::descriptor()) return MakeOwned<MainNode>(std::move(origin));
  if (kind == ::StateNode::descriptor()) return MakeOwned<StateNode>(std::move(origin));
  if (kind == ::AdditiveNode::descriptor()) return MakeOwned<AdditiveNode>(std::move(origin));
  if (kind == ::PushLayerNode::descriptor()) return MakeOwned<PushLayerNode>(std::move(origin));
  if (kind == ::BackNode::descriptor()) return MakeOwned<BackNode>(std::move(origin));
  if (kind == ::CloseNode::descriptor()) return MakeOwned<CloseNode>(std::move(origin));
  throw std::invalid_argument("[FlowLayer] Type doesn't implement IFlowNode");
}

}  // namespace game
