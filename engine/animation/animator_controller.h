// The states of an `Animator`, and when it goes from one to another:
//
//     AnimatorController:
//       parameters: {Speed: 1}               # only those that don't start as 0 or false
//       blend: 0.1                           # seconds, for transitions that don't say; 0 by default
//       states:                              # it starts in the first
//         Hidden: {tracks: {.: {scale: 0}}}  # the keys of an `AnimationClip`
//         Intro: {clip: intro.yaml, speed: Speed, loop: false}     # or a file; the speed is a number or a parameter
//         Normal:                            # animates nothing, so all is at rest
//         Locked: {behaviours: [ButtonLockedState]}
//       transitions:
//         - {from: Hidden, to: Intro, trigger: Show, blend: 0}
//         - {from: Intro, to: Normal, exit: 1}                     # after that many passes of the clip
//         - {from: [Intro, Normal], to: Locked, when: [Locked, not IsReady, State == 2]}
//         - {to: Hidden, trigger: Hide}                            # from any state
//       layers:                              # each overrides the fields that its states animate
//         New Layer: {states: ..., transitions: ...}
//
// The states at the top form the layer "Base Layer". Conditions compare with ==, !=, < or >, and all of them must hold.
// Of the transitions that can be taken, the first wins. A transition from any state into the current one needs a
// trigger to start that state again. Without one it holds the state against the later transitions from any state, so
// those work as a list of priorities:
//
//         - {to: Disabled, when: Disabled}
//         - {to: Pressed, when: Pressed}
//         - {to: Normal}
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_clip.h"

namespace game {

class Animator;

/// Code that a state names under `behaviours`. It is registered like a component, and each animator makes its own.
class AnimatorStateBehaviour : public Asset {
 public:
  /// Called before the state's first pose and events, also when it is started again.
  virtual void OnStateEnter(Animator& animator, size_t layer) = 0;
};

class AnimatorController final : public Asset {
 public:
  static constexpr std::string_view BASE_LAYER = "Base Layer";

  /// Bools, ints, floats and triggers are all kept as numbers.
  struct Parameter {
    std::string Name;
    double Value = 0;
  };
  struct Condition {
    enum class Comparison { Equal, NotEqual, Less, Greater };

    bool Holds(double value) const;

    size_t ParameterIndex;
    Comparison Is;
    double Operand;
  };
  struct State {
    /// Never null: a state without a file has a clip of its own, if only an empty one.
    const AnimationClip& Clip() const { return File ? *File : *OwnClip; }
    bool IsLooping() const { return Loop.value_or(Clip().IsLooping()); }

    std::string Name;
    Ref<AnimationClip> File;
    Owned<AnimationClip> OwnClip;
    std::optional<bool> Loop;
    float Speed = 1;
    std::optional<size_t> SpeedParameter;
    std::vector<const ClassInfo*> Behaviours;
  };
  struct Transition {
    std::vector<size_t> From;  // empty for any state
    size_t To = 0;
    std::vector<Condition> Conditions;
    std::optional<size_t> Trigger;
    std::optional<float> ExitTime;  // normalised
    float BlendTime = 0;
  };
  struct Layer {
    std::string Name;
    std::vector<State> States;  // at least one
    std::vector<Transition> Transitions;
  };

  void Read(const YamlNode& map, AssetReader& reader) override;
  void VisitRefs(const RefVisitor& visit) override;

  const std::vector<Parameter>& Parameters() const { return parameters_; }
  const std::vector<Layer>& Layers() const { return layers_; }

 private:
  void ReadLayer(const YamlNode& map, std::string_view name, float blendTime, AssetReader& reader);
  void ReadState(const YamlNode& node, State& state, AssetReader& reader);
  Transition ReadTransition(const YamlNode& node, const Layer& layer, float blendTime);
  Condition ReadCondition(const YamlNode& node);
  /// Adds the parameter if it is new.
  size_t GetParameterIndex(std::string_view name);

  std::vector<Parameter> parameters_;
  std::vector<Layer> layers_;
};

}  // namespace game
