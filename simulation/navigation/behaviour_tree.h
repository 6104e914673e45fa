// A tree by which a unit decides in every frame what to do. The leaves act, the other nodes choose between them.
#pragma once

#include <initializer_list>
#include <span>
#include <vector>

namespace game {

enum class NodeResult { Failure, Success, Running };

class BaseNode {
 public:
  /// The name is for developers.
  explicit BaseNode(const char* name) : name_(name) {}
  BaseNode(const BaseNode&) = delete;
  BaseNode& operator=(const BaseNode&) = delete;
  virtual ~BaseNode() = default;

  const char* Name() const { return name_; }
  virtual std::span<BaseNode* const> ChildNodes() const { return {}; }

  /// The node has begun something that takes more than a frame.
  bool IsRunning() const { return isRunning_; }
  /// Whether nodes before it may take over while it is running.
  virtual bool Interuptable() const { return true; }

  /// Comes once in every frame, before anything is executed, also for nodes that don't get their turn.
  virtual void Update() {}
  NodeResult Execute();
  /// Gives up what is running.
  void Interrupt();

 private:
  virtual NodeResult DoExecute() = 0;
  virtual void DoInterrupt() {}

  const char* name_;
  bool isRunning_ = false;
};

/// Executes its children in order, as long as they give one certain result. The first other result is its own, and
/// interrupts the child that was running before.
class CompositeNode : public BaseNode {
 public:
  std::span<BaseNode* const> ChildNodes() const final { return childNodes_; }
  void Update() final;

 protected:
  CompositeNode(const char* name, std::initializer_list<BaseNode*> childNodes, NodeResult passed)
      : BaseNode(name), childNodes_(childNodes), passed_(passed) {}

 private:
  NodeResult DoExecute() final;
  void DoInterrupt() final { SetRunningChildNode(nullptr); }
  void SetRunningChildNode(BaseNode* node);

  std::vector<BaseNode*> childNodes_;
  NodeResult passed_;
  BaseNode* runningChildNode_ = nullptr;
};

/// Does the first thing that can be done.
class SelectorNode final : public CompositeNode {
 public:
  SelectorNode(const char* name, std::initializer_list<BaseNode*> childNodes)
      : CompositeNode(name, childNodes, NodeResult::Failure) {}
};

/// Does one thing after the other.
class SequenceNode final : public CompositeNode {
 public:
  SequenceNode(const char* name, std::initializer_list<BaseNode*> childNodes)
      : CompositeNode(name, childNodes, NodeResult::Success) {}
};

/// Fails where its child succeeds, and the other way round.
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
