#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/core/guard.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

/// States that lead to each other by exit times would otherwise be run through for as long as a frame may be.
constexpr int MAX_TRANSITIONS_PER_FRAME = 1000;

double GetPassLength(const AnimatorController::State& state) {
  return state.Clip().Length() > 0 ? state.Clip().Length() : 1;
}

}  // namespace

void Animator::Describe(Fields& fields) {
  fields.Add("controller", controller_);
  fields.Add("speed", speed_);
  fields.Add("unscaledTime", usesUnscaledTime_);
  fields.Add("PlayState", &Animator::PlayByName);
  fields.Add("SetTrigger", &Animator::SetTriggerByName);
}

std::vector<const AnimationClip*> Animator::GetClips() const {
  std::vector<const AnimationClip*> clips;
  if (!controller_) return clips;
  for (const AnimatorController::Layer& layer : controller_->Layers()) {
    for (const AnimatorController::State& state : layer.States) clips.push_back(&state.Clip());
  }
  return clips;
}

void Animator::Prepare() {
  if (!controller_ || !layers_.empty()) return;
  for (const auto& [name, value] : controller_->Parameters()) parameters_.push_back({name, value, {}});
  for (const AnimatorController::Layer& layer : controller_->Layers()) {
    RunningLayer& running = layers_.emplace_back();
    for (const AnimatorController::State& state : layer.States) {
      auto& behaviours = running.States.emplace_back().Behaviours;
      for (const ClassInfo* type : state.Behaviours) {
        behaviours.emplace_back(static_cast<AnimatorStateBehaviour*>(type->Create().release()));
      }
    }
  }
}

// Parameters.

int Animator::GetInteger(std::string_view name) const {
  const double value = GetParameter(name);
  return std::abs(value) <= std::numeric_limits<int>::max() ? static_cast<int>(value) : RoundToInt(GetFloat(name));
}

double Animator::GetParameter(std::string_view name) const {
  const auto set = std::ranges::find(parameters_, name, &Parameter::Name);
  if (set != parameters_.end()) return set->Value;
  if (!controller_) return 0;
  const auto initial = std::ranges::find(controller_->Parameters(), name, &AnimatorController::Parameter::Name);
  return initial != controller_->Parameters().end() ? initial->Value : 0;
}

void Animator::SetParameter(std::string_view name, double value) {
  Prepare();
  const auto found = std::ranges::find(parameters_, name, &Parameter::Name);
  if (found == parameters_.end()) return parameters_.push_back({std::string(name), value, {}});
  found->Value = value;
  found->UsedByLayer.reset();
}

// States.

void Animator::Play(std::string_view state, size_t layer, float normalizedTime) {
  if (!controller_) return;
  Prepare();
  for (size_t i = 0; layer < layers_.size() && i < layers_[layer].States.size(); ++i) {
    const AnimatorController::State& candidate = controller_->Layers()[layer].States[i];
    if (candidate.Name == state) return Enter(layer, i, double{normalizedTime} * GetPassLength(candidate), 0);
  }
  Log::Error("[Animator] '{}' has no state '{}' on layer {}.", Owner().Path(), state, layer);
}

std::optional<size_t> Animator::FindLayer(std::string_view name) const {
  for (size_t i = 0; controller_ && i < controller_->Layers().size(); ++i) {
    if (controller_->Layers()[i].Name == name) return i;
  }
  return std::nullopt;
}

bool Animator::IsInState(std::string_view state, std::string_view layer) const {
  const std::optional<size_t> index = FindLayer(layer);
  return index && CurrentStateName(*index) == state;
}

const AnimatorController::State* Animator::FindCurrentState(size_t layer) const {
  if (!controller_ || layer >= controller_->Layers().size()) return nullptr;
  return &controller_->Layers()[layer].States[layers_.empty() ? 0 : layers_[layer].Current];
}

std::string_view Animator::CurrentStateName(size_t layer) const {
  const AnimatorController::State* state = FindCurrentState(layer);
  return state ? std::string_view(state->Name) : std::string_view();
}

float Animator::CurrentStateLength(size_t layer) const {
  const AnimatorController::State* state = FindCurrentState(layer);
  return state ? state->Clip().Length() : 0;
}

float Animator::CurrentNormalizedTime(size_t layer) const {
  const AnimatorController::State* state = FindCurrentState(layer);
  if (!state || layers_.empty()) return 0;
  return static_cast<float>(layers_[layer].States[layers_[layer].Current].Head.Time() / GetPassLength(*state));
}

double Animator::GetStateSpeed(const AnimatorController::State& state) const {
  return state.SpeedParameter ? parameters_[*state.SpeedParameter].Value : double{state.Speed};
}

float Animator::RunningLayer::WeightOf(size_t state) const {
  const float progress = IsTimeReached(SinceEntry, BlendTime) ? 1 : static_cast<float>(SinceEntry / BlendTime);
  return std::lerp(States[state].WeightBeforeBlend, state == Current ? 1.0f : 0.0f, progress);
}

void Animator::Enter(size_t layer, size_t state, double time, double blendTime) {
  RunningLayer& running = layers_[layer];
  for (size_t i = 0; i < running.States.size(); ++i) {
    running.States[i].WeightBeforeBlend = running.WeightOf(i);
    // Without a blend the other states end here, even in the middle of their events.
    if (blendTime == 0) running.States[i].Head.Seek(0);
  }
  running.States[state].Head.Seek(time);
  running.Current = state;
  running.BlendTime = blendTime;
  running.SinceEntry = 0;
  running.IsEntered = false;
}

// Frames.

void Animator::OnDisabled() {
  if (!controller_) return;
  mixer_.Invalidate();
  for (size_t layer = 0; layer < layers_.size(); ++layer) {
    Enter(layer, 0, 0, 0);
    for (const Transition& transition : controller_->Layers()[layer].Transitions) {
      if (transition.Trigger) parameters_[*transition.Trigger].Value = 0;
    }
  }
}

void Animator::Animate() {
  Prepare();
  const float seconds = (usesUnscaledTime_ ? Time().UnscaledDeltaTime() : Time().DeltaTime()) * speed_;
  for (size_t layer = 0; layer < layers_.size(); ++layer) RunLayer(layer, std::isnan(seconds) ? 0 : seconds);
  for (Parameter& parameter : parameters_) {
    if (std::exchange(parameter.UsedByLayer, std::nullopt)) parameter.Value = 0;
  }
  if (IsInitialized()) WritePose();
}

/// Splits the frame at each transition, so that a long frame does what many short ones would.
void Animator::RunLayer(size_t layer, double seconds) {
  size_t stepsWithoutTime = 0;
  for (int i = 0; i < MAX_TRANSITIONS_PER_FRAME && IsInitialized(); ++i) {
    CallBehaviours(layer);
    if (!IsInitialized()) return;
    // Transitions that lead round in a circle get one round in each frame.
    const bool mayLeave = stepsWithoutTime < layers_[layer].States.size();
    const NextStep step = mayLeave ? FindNextStep(layer, seconds) : NextStep{nullptr, seconds};
    const bool passesTime = !step.Taken || step.Taken->ExitTime;
    if (passesTime && !AdvanceStates(layer, step.Seconds)) return CallBehaviours(layer);
    if (!step.Taken) return;
    seconds -= step.Seconds;
    stepsWithoutTime = step.Seconds > 0 ? 0 : stepsWithoutTime + 1;
    if (step.Taken->Trigger) parameters_[*step.Taken->Trigger].UsedByLayer = layer;
    Enter(layer, step.Taken->To, 0, step.Taken->BlendTime);
  }
}

void Animator::CallBehaviours(size_t layer) {
  RunningLayer& running = layers_[layer];
  // A behaviour may play another state, whose behaviours are then due.
  for (size_t i = 0; i <= running.States.size() && !running.IsEntered && IsInitialized(); ++i) {
    running.IsEntered = true;
    for (const Owned<AnimatorStateBehaviour>& behaviour : running.States[running.Current].Behaviours) {
      if (IsAlive()) Guard(this, "OnStateEnter", [&] { behaviour->OnStateEnter(*this, layer); });
    }
  }
}

Animator::NextStep Animator::FindNextStep(size_t layer, double seconds) const {
  const size_t current = layers_[layer].Current;
  NextStep next{nullptr, seconds};
  bool isHeld = false;
  for (const Transition& transition : controller_->Layers()[layer].Transitions) {
    const bool isFromAny = transition.From.empty();
    if (isFromAny ? isHeld : std::ranges::count(transition.From, current) == 0) continue;
    if (!AreConditionsMet(transition, layer)) continue;
    if (isFromAny && transition.To == current && !transition.Trigger) {
      isHeld = true;
      continue;
    }
    const double wait = transition.ExitTime ? GetSecondsUntilExit(layer, *transition.ExitTime) : 0;
    if (wait == 0) return {&transition, 0};
    const bool isFirst = next.Taken ? wait < next.Seconds : std::isfinite(wait) && IsTimeReached(seconds, wait);
    if (isFirst) next = {&transition, wait};
  }
  if (next.Taken) next.Seconds = std::min(next.Seconds, seconds);
  return next;
}

bool Animator::AreConditionsMet(const Transition& transition, size_t layer) const {
  if (transition.Trigger) {
    const Parameter& trigger = parameters_[*transition.Trigger];
    if (trigger.Value == 0 || trigger.UsedByLayer == layer) return false;
  }
  return std::ranges::all_of(transition.Conditions, [this](const AnimatorController::Condition& condition) {
    return condition.Holds(parameters_[condition.ParameterIndex].Value);
  });
}

double Animator::GetSecondsUntilExit(size_t layer, float exitTime) const {
  const AnimatorController::State& state = *FindCurrentState(layer);
  const double length = state.Clip().Length();
  double left = double{exitTime} * length - layers_[layer].States[layers_[layer].Current].Head.Time();
  // A loop that has missed its exit takes it in the next pass.
  if (left < 0 && length > 0 && state.IsLooping()) left -= std::floor(left / length) * length;
  if (left <= 0) return 0;
  const double speed = GetStateSpeed(state);
  return speed > 0 ? left / speed : std::numeric_limits<double>::infinity();
}

bool Animator::AdvanceStates(size_t layer, double seconds) {
  RunningLayer& running = layers_[layer];
  const std::vector<AnimatorController::State>& states = controller_->Layers()[layer].States;
  const double blendLeft = std::max(running.BlendTime - running.SinceEntry, 0.0);
  const auto advance = [&](size_t index, double time) {
    const double speed = GetStateSpeed(states[index]);
    if (speed == 0 || speed_ == 0) return true;
    return running.States[index].Head.Advance(states[index].Clip(), states[index].IsLooping(), time * speed, &Owner());
  };
  for (size_t i = 0; blendLeft > 0 && i < states.size(); ++i) {
    if (i != running.Current && running.WeightOf(i) > 0 && !advance(i, std::min(seconds, blendLeft))) return false;
  }
  if (!advance(running.Current, seconds)) return false;
  running.SinceEntry += std::abs(seconds);
  return true;
}

void Animator::WritePose() {
  for (size_t layer = 0; layer < layers_.size(); ++layer) {
    const std::vector<AnimatorController::State>& states = controller_->Layers()[layer].States;
    for (size_t i = 0; i < states.size(); ++i) {
      const float weight = layers_[layer].WeightOf(i);
      if (weight == 0) continue;
      const float time = layers_[layer].States[i].Head.TimeInClip(states[i].Clip(), states[i].IsLooping());
      mixer_.Add(states[i].Clip(), time, weight, static_cast<int>(layer));
    }
  }
  mixer_.Apply(Owner(), PoseMixer::Leftovers::ReturnToRest);
}

}  // namespace game
