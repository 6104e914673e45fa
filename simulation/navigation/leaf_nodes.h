// The simple leaf nodes of brains. Moving and attacking have their own files.
#pragma once

#include <string>

#include "simulation/match/recordable.h"
#include "simulation/navigation/behaviour_tree.h"

namespace game {

class AnimationComponent;
class BaseTargetFinder;
class Entity;
class IAimable;
class TurretComponent;

/// The state that the nodes of a brain share.
struct BrainData {
  Entity* Target = nullptr;
};

/// A node that acts on its unit, usually by recording actions on the timeline.
class LeafNode : public BaseNode {
 protected:
  LeafNode(const char* name, Entity* self, Recorder* recorder) : BaseNode(name), self_(self), recorder_(recorder) {}

  /// The frame duration multiplied by the unit's time scale.
  Fixed ScaledFrameDuration() const;

  Entity* self_;
  Recorder* recorder_;
};

class FindTargetNode final : public BaseNode {
 public:
  FindTargetNode(const char* name, BrainData* data, BaseTargetFinder* targetFinder)
      : BaseNode(name), data_(data), targetFinder_(targetFinder) {}

 private:
  NodeResult DoExecute() override;

  BrainData* data_;
  BaseTargetFinder* targetFinder_;
};

class AimAtTargetNode final : public LeafNode {
 public:
  AimAtTargetNode(const char* name, Entity* self, const BrainData* data, Recorder* recorder);

 private:
  NodeResult DoExecute() override;

  const BrainData* data_;
  IAimable* aimable_;
};

/// A node that plays one of the unit's clips.
class AnimatedNode : public LeafNode {
 public:
  AnimatedNode(const char* name, Entity* self, Recorder* recorder);

 protected:
  void PlayIfThere(const std::string& animation);

  AnimationComponent* animations_;  // may be null
};

/// Succeeds, and so blocks all other behaviour, while the unit's activation delay lasts.
class ActivatingNode final : public AnimatedNode {
 public:
  using AnimatedNode::AnimatedNode;

 private:
  NodeResult DoExecute() override;
};

class StunnedNode final : public AnimatedNode {
 public:
  using AnimatedNode::AnimatedNode;

 private:
  NodeResult DoExecute() override;
};

class IdleNode final : public AnimatedNode {
 public:
  using AnimatedNode::AnimatedNode;

 private:
  NodeResult DoExecute() override;
};

/// Returns a turret to its resting pose after it has been idle for a while.
class TurretIdleNode final : public LeafNode {
 public:
  TurretIdleNode(const char* name, Entity* self, Recorder* recorder, Fixed inactiveTargetPitch);

 private:
  NodeResult DoExecute() override;
  void DoInterrupt() override { idleTime_ = 0; }

  TurretComponent* turret_;
  Fixed inactiveTargetPitch_;
  Fixed idleTime_;
};

}  // namespace game
