#pragma once

#include "client/battle/runner/game_facade.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The part of `InterpolatorDisplay` that doesn't depend on the interpolator's class.
///
///     ObjectiveTimeDisplay: {animationTime: 0.5}   # how long a shown number takes to change, in real seconds
class BaseInterpolatorDisplay : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override { Start(TryInitialize()); }
  void OnDisabled() override;

  virtual void ShowDisplay(bool show) = 0;
  virtual void SetDisplayValue(float value) = 0;
  /// Sets `interpolator_` if it succeeds. Otherwise it is started again in the next frame.
  virtual Routine FindInterpolator() = 0;
  /// Subscribes to the interpolator.
  virtual void InitializeInterpolator() = 0;
  /// Unsubscribes. Not called if the interpolator is gone, or wasn't found.
  virtual void CleanInterpolator() = 0;

  /// Moves the shown value in real time, so also while the match is paused.
  Routine AnimateValueTo(float start, float target);

  // For the derived class.
  Ref<GameFacade> game_;
  RoutineHandle animateValueRoutine_;

 private:
  virtual bool HasInterpolator() const = 0;
  Routine TryInitialize();

  float animationTime_ = 0.5f;
};

/// A display on the HUD that follows one interpolator of class T. It is hidden until it has found that.
template <class T>
class InterpolatorDisplay : public BaseInterpolatorDisplay {
 protected:
  Ref<T> interpolator_;

 private:
  bool HasInterpolator() const final { return static_cast<bool>(interpolator_); }
};

}  // namespace game
