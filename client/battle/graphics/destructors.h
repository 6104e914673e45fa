// What happens to a graphic when its entity leaves the match. Without a destructor it vanishes at once.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Lets its object live on for a while, as for a trail that has to fade.
///
///     KeepAliveDestructor: {keepAliveTime: 1, killImmediate: [Model], onDestructEvent: [Sparks.Stop]}
class KeepAliveDestructor final : public SceneComponent, public IGraphicsDestructor {
 public:
  void Describe(Fields& fields) override;

  void DestroyGraphic() override;
  void DestroyGraphicImmediate() override { Owner().Destroy(); }

 private:
  WiredEvent<> onDestructEvent_;
  float keepAliveTime_ = 1;
  std::vector<Ref<SceneObject>> killImmediate_;
};

/// Plays the clip "death", lets the unit finish what it is saying, waits, and then destroys its object.
///
///     AnimatedDeathDestructor: {destructionDelay: 0.5}
class AnimatedDeathDestructor final : public SceneComponent, public IGraphicsDestructor {
 public:
  static constexpr const char* DEATH_ANIMATION = "death";

  void Describe(Fields& fields) override;

  void DestroyGraphic() override;
  void DestroyGraphicImmediate() override;

 private:
  Routine AnimateAndDestroy();

  float destructionDelay_ = 0;
};

///     TriggerOnDestruction: {invokeEvent: [Smoke.Stop]}
class TriggerOnDestruction final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> InvokeEvent;

  void BeforeDestroy() override { InvokeEvent.Raise(); }
  void BeforeDestroyImmediate() override { InvokeEvent.Raise(); }
};

/// Leaves copies of templates, such as debris, beside its object when that is destroyed.
///
///     SpawnOnDestruction: {objects: [battle/effects/wreck.yaml], lifeTime: 3, targetTransform: Body}
class SpawnOnDestruction final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  /// Where the copies appear. None is its own place.
  const Ref<Transform>& TargetTransform() const { return targetTransform_; }
  void SetTargetTransform(Ref<Transform> place) { targetTransform_ = std::move(place); }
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
