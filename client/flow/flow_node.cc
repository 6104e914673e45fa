/*
 * By default, names a node after its template's message type.
 */
#include "client/flow/flow_node.h"

#include <google/protobuf/message.h>

namespace game {

const std::string& FlowNode::Name() const { return origin_.Template->GetDescriptor()->name(); }

}  // namespace game
