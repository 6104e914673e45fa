// The behaviour tree that decides in every frame what a unit does. Leaves act; the other nodes choose between them.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <initializer_list>
#include <span>
#include <stdexcept>

namespace game {

enum class NodeResult { Failure, Success, Running };

class BaseNode {
 public:
  /// The name is for debugging.
  explicit BaseNode(const char* name) : name_(name) {}
  BaseNode(const BaseNode&) = delete;
  BaseNode& operator=(const BaseNode&) = delete;
  virtual ~BaseNode() = default;

  const char* Name() const { return name_; }
  virtual std::span<BaseNode* const> ChildNodes() const { return {}; }

  /// Whether the last Execute returned Running and the node hasn't been interrupted since.
  bool IsRunning() const { return isRunning_; }
  /// Whether earlier siblings may take over while this node is running.
  virtual bool Interuptable() const { return true; }

  /// Called once a frame on every node, before Execute, even on nodes that won't be executed.
  virtual void Update() {}
  NodeResult Execute();
  /// Aborts the node if it is running.
  void Interrupt();

 private:
  virtual NodeResult DoExecute() = 0;
  virtual void DoInterrupt() {}

  const char* name_;
  bool isRunning_ = false;
};

/// Executes its children in order while they return `passed`. The first different result becomes the node's result, and
/// interrupts any other child that was running.
class CompositeNode : public BaseNode {
 public:
  std::span<BaseNode* const> ChildNodes() const final { return {childNodes_.data(), childCount_}; }
  void Update() final;

 protected:
  CompositeNode(const char* name, std::initializer_list<BaseNode*> childNodes, NodeResult passed)
      : BaseNode(name), childCount_(childNodes.size()), passed_(passed) {
    if (childCount_ > childNodes_.size()) throw std::length_error("[CompositeNode] Too many child nodes");
    std::ranges::copy(childNodes, childNodes_.begin());
  }

 private:
  NodeResult DoExecute() final;
  void DoInterrupt() final { SetRunningChildNode(nullptr); }
  void SetRunningChildNode(BaseNode* node);

  // Not a vector, so that the nodes of a brain lie side by side in memory.
  std::array<BaseNode*, 4> childNodes_ = {};
  size_t childCount_;
  NodeResult passed_;
  BaseNode* runningChildNode_ = nullptr;
};

/// Executes its children until one doesn't fail.
class SelectorNode final : public CompositeNode {
 public:
  SelectorNode(const char* name, std::initializer_list<BaseNode*> childNodes)
      : CompositeNode(name, childNodes, NodeResult::Failure) {}
};

/// Executes its children until one doesn't succeed.
class SequenceNode final : public CompositeNode {
 public:
  SequenceNode(const char* name, std::initializer_list<BaseNode*> childNodes)
      : CompositeNode(name, childNodes, NodeResult::Success) {}
};

/// Swaps its child's Success and Failure.
class InvertNode final : public BaseNode {
 public:
  InvertNode(const char* name, BaseNode* childNode) : BaseNode(name), childNode_(childNode) {}

  std::span<BaseNode* const> ChildNodes() const override { return {&childNode_, 1}; }
  void Update() override { childNode_->Update(); }

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override { childNode_->Interrupt(); }

  BaseNode* childNode_;
};

}  // namespace game
