#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// A component on a graphic that is told before the graphic goes.
class IGraphicsDestructionObserver {
 public:
  /// The destruction begins, and may take a while.
  virtual void BeforeDestroy() = 0;
  virtual void BeforeDestroyImmediate() = 0;

 protected:
  ~IGraphicsDestructionObserver() = default;
};

/// Leaves copies of templates, such as debris, beside its object when that is destroyed.
class SpawnOnDestruction final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  /// Where the copies appear. None is its own place.
  const Ref<Transform>& TargetTransform() const { return targetTransform_; }
  void SetTargetTransform(Ref<Transform> target);
  bool IsActive() const { return isActive_; }
  void SetIsActive(bool isActive) { isActive_ = isActive; }

  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override { BeforeDestroy(); }

 private:
  void OnDestroyed() override { BeforeDestroy(); }

  std::vector<Ref<SceneObject>> objects_;
  Ref<Transform> targetTransform_;
  float lifeTime_ = 10;
  bool isActive_ = true;
  bool hasExecuted_ = false;
};

}  // namespace game
