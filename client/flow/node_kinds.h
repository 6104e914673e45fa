#pragma once

#include "client/flow/flow_node.h"

namespace game {

/// The input with which a back node returns to the node before.
inline constexpr char BACK_EVENT[] = "Back";
/// The usual input of a push node, and so of the layer that it pushes.
inline constexpr char INPUT_PUSH[] = "Input";
/// The input at which a push node closes its layer.
inline constexpr char INPUT_CLOSE[] = "Close";
/// With the close event behind it, the event that tells a layer that the one it pushed has closed.
inline constexpr char PUSHED_EVENT_PREFIX[] = "P_";

/// Makes the running node for a template.
Owned<FlowNode> CreateFlowNode(FlowNode::Origin origin);

}  // namespace game
