/*
 * Execute and Interrupt wrap the virtual methods and keep isRunning_ in step with them, so
 * DoInterrupt reaches only nodes that are running.
 */
#include "simulation/navigation/behaviour_tree.h"

namespace game {

NodeResult BaseNode::Execute() {
  const NodeResult result = DoExecute();
  isRunning_ = result == NodeResult::Running;
  return result;
}

void BaseNode::Interrupt() {
  if (!isRunning_) return;
  DoInterrupt();
  isRunning_ = false;
}

void CompositeNode::Update() {
  for (BaseNode* child : ChildNodes()) child->Update();
}

NodeResult CompositeNode::DoExecute() {
  // A running child that can't be interrupted goes before its earlier siblings. Once it stops
  // running, all children are asked from the first on, so it may be executed a second time in this
  // frame.
  if (runningChildNode_ && !runningChildNode_->Interuptable() && runningChildNode_->Execute() == NodeResult::Running) {
    return NodeResult::Running;
  }
  for (BaseNode* child : ChildNodes()) {
    const NodeResult result = child->Execute();
    if (result != passed_) {
      SetRunningChildNode(result == NodeResult::Running ? child : nullptr);
      return result;
    }
  }
  SetRunningChildNode(nullptr);
  return passed_;
}

void CompositeNode::SetRunningChildNode(BaseNode* node) {
  // A child that ended by itself is no longer running, so Interrupt does nothing to it.
  if (runningChildNode_ && runningChildNode_ != node) runningChildNode_->Interrupt();
  runningChildNode_ = node;
}

NodeResult InvertNode::DoExecute() {
  switch (childNode_->Execute()) {
    case NodeResult::Failure:
      return NodeResult::Success;
    case NodeResult::Success:
      return NodeResult::Failure;
    default:
      return NodeResult::Running;
  }
}

}  // namespace game
