//     Animator: {controller: button_states.yaml, unscaledTime: true}     # on game time by default
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_driver.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/playhead.h"
#include "engine/animation/pose_mixer.h"

namespace game {

/// Runs the state machine of an `AnimatorController` on its object. Code sets parameters, and the animator follows them
/// in the frame's animation step. What the current states don't animate returns to its rest value. A pose that doesn't
/// change isn't written again.
///
/// All of it may be called while it is inactive or has no controller. Parameters are kept, also those that the
/// controller doesn't know. When it is disabled or deactivated, it drops its triggers and returns to its first states.
class Animator final : public AnimationDriver {
 public:
  void Describe(Fields& fields) override;
  std::vector<const AnimationClip*> GetClips() const override;

  /// Whether it is running a controller.
  bool IsInitialized() const { return IsActiveAndEnabled() && controller_; }

  bool GetBool(std::string_view name) const { return GetParameter(name) != 0; }
  void SetBool(std::string_view name, bool value) { SetParameter(name, value); }
  int GetInteger(std::string_view name) const;
  void SetInteger(std::string_view name, int value) { SetParameter(name, value); }
  float GetFloat(std::string_view name) const { return static_cast<float>(GetParameter(name)); }
  void SetFloat(std::string_view name, float value) { SetParameter(name, value); }
  /// It stays set until a transition has used it.
  void SetTrigger(std::string_view name) { SetParameter(name, 1); }

  /// Scales clips and blends. 0 holds the pose.
  float Speed() const { return speed_; }
  void SetSpeed(float speed) { speed_ = speed; }
  void SetUsesUnscaledTime(bool usesUnscaledTime) { usesUnscaledTime_ = usesUnscaledTime; }

  /// Jumps into a state without a blend, and without the events before that time. Logs an error if there is none.
  void Play(std::string_view state, size_t layer = 0, float normalizedTime = 0);

  // A state is the current one from the start of the blend into it. A layer that doesn't exist gives empty answers.

  std::optional<size_t> FindLayer(std::string_view name) const;
  bool IsInState(std::string_view state, std::string_view layer = AnimatorController::BASE_LAYER) const;
  std::string_view CurrentStateName(size_t layer = 0) const;
  /// The length of its clip, in seconds.
  float CurrentStateLength(size_t layer = 0) const;
  /// 1 is the end of the first pass, and it goes on beyond that. A state without a length counts as one second long.
  float CurrentNormalizedTime(size_t layer = 0) const;

 private:
  using Transition = AnimatorController::Transition;

  struct Parameter {
    std::string Name;
    double Value = 0;
    std::optional<size_t> UsedByLayer;  // a trigger is reset only after all layers have seen it
  };
  struct RunningState {
    Playhead Head;
    float WeightBeforeBlend = 0;
    std::vector<Owned<AnimatorStateBehaviour>> Behaviours;
  };
  struct RunningLayer {
    float WeightOf(size_t state) const;

    std::vector<RunningState> States;
    size_t Current = 0;
    double BlendTime = 0;
    double SinceEntry = 0;
    bool IsEntered = false;  // the behaviours of the current state were called
  };
  /// A transition, and the seconds until it is taken.
  struct NextStep {
    const Transition* Taken;
    double Seconds;
  };

  void OnDisabled() override;
  void Animate() override;

  /// Sets up parameters and layers on first use, since other components may come before `OnCreated`.
  void Prepare();
  double GetParameter(std::string_view name) const;
  void SetParameter(std::string_view name, double value);
  void PlayByName(const std::string& state) { Play(state); }
  void SetTriggerByName(const std::string& name) { SetTrigger(name); }
  /// Null if there is no such layer.
  const AnimatorController::State* FindCurrentState(size_t layer) const;
  double GetStateSpeed(const AnimatorController::State& state) const;

  void Enter(size_t layer, size_t state, double time, double blendTime);
  void RunLayer(size_t layer, double seconds);
  void CallBehaviours(size_t layer);
  NextStep FindNextStep(size_t layer, double seconds) const;
  bool AreConditionsMet(const Transition& transition, size_t layer) const;
  double GetSecondsUntilExit(size_t layer, float exitTime) const;
  /// Returns false if an event has made the layer jump.
  bool AdvanceStates(size_t layer, double seconds);
  void WritePose();

  Ref<AnimatorController> controller_;
  float speed_ = 1;
  bool usesUnscaledTime_ = false;

  std::vector<Parameter> parameters_;  // those of the controller come first
  std::vector<RunningLayer> layers_;
  PoseMixer mixer_;
};

}  // namespace game
