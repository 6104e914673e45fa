/*
 * Turns the YAML of a controller into layers of states and transitions that refer to states and
 * parameters by index. The order of reading matters: the start values of parameters come first,
 * then the states at the top as the base layer, then the other layers, and within a layer the
 * states before the transitions that look them up by name. All layers share one list of
 * parameters, which grows when a speed, condition or trigger names a new one.
 */
#include "engine/animation/animator_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <initializer_list>
#include <span>
#include <utility>

#include "base/text.h"
#include "engine/assets/class_registry.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

void RequireKnownKeys(const YamlNode& map, std::string_view what, std::initializer_list<std::string_view> keys) {
  for (const YamlNode& entry : map.AsMap()) {
    if (std::ranges::count(keys, entry.Key) == 0) entry.Fail(fmt::format("{} has no field '{}'", what, entry.Key));
  }
}

/// The elements of a list, or the one value that stands in its place. Empty for null.
std::span<const YamlNode> OneOrMany(const YamlNode* node) {
  if (!node || node->IsNull()) return {};
  // A single value becomes a span of one that points at the node itself, so it must not outlive
  // the node. `from: Hidden` yields one element, `from: [Intro, Normal]` two.
  return node->IsList() ? std::span(node->Children) : std::span(node, 1);
}

float ReadNonNegative(const YamlNode& node) {
  const float number = node.AsNumber<float>();
  if (number < 0) node.FailExpecting("a number that isn't negative");
  return number;
}

size_t ReadStateIndex(const YamlNode& node, const AnimatorController::Layer& layer) {
  const auto state = std::ranges::find(layer.States, node.AsText(), &AnimatorController::State::Name);
  if (state == layer.States.end()) node.Fail(fmt::format("'{}' has no state '{}'", layer.Name, node.Scalar));
  return static_cast<size_t>(state - layer.States.begin());
}

const ClassInfo* ReadBehaviour(const YamlNode& node, const ClassRegistry& classes) {
  const ClassRegistry::Entry* type = classes.Find(node.AsText());
  // A temporary instance is made just to test that the class derives from
  // `AnimatorStateBehaviour`; only its class info is kept.
  if (!type || !dynamic_cast<AnimatorStateBehaviour*>(type->Class->Create().get())) {
    node.Fail(fmt::format("there is no state behaviour '{}'", node.Scalar));
  }
  return type->Class;
}

}  // namespace

bool AnimatorController::Condition::Holds(double value) const {
  if (Is == Comparison::Less) return value < Operand;
  if (Is == Comparison::Greater) return value > Operand;
  // For `NotEqual` the right side is false, which turns the result round: 2 against an operand of
  // 2 gives true == false, so it doesn't hold.
  return (value == Operand) == (Is == Comparison::Equal);
}

void AnimatorController::Read(const YamlNode& map, AssetReader& reader) {
  RequireKnownKeys(map, "AnimatorController", {"parameters", "blend", "states", "transitions", "layers"});
  if (const YamlNode* parameters = map.Find("parameters")) {
    for (const YamlNode& entry : parameters->AsMap()) {
      const bool isBool = entry.Scalar == "true" || entry.Scalar == "false";
      parameters_.push_back({entry.Key, isBool ? entry.AsBool() : entry.AsNumber<double>()});
    }
  }
  const YamlNode* blend = map.Find("blend");
  const float blendTime = blend ? ReadNonNegative(*blend) : 0;
  ReadLayer(map, BASE_LAYER, blendTime, reader);
  if (const YamlNode* layers = map.Find("layers")) {
    for (const YamlNode& entry : layers->AsMap()) {
      RequireKnownKeys(entry, "a layer", {"states", "transitions"});
      if (entry.Key == BASE_LAYER) entry.Fail("the states of the base layer are written at the top");
      ReadLayer(entry, entry.Key, blendTime, reader);
    }
  }
}

void AnimatorController::ReadLayer(const YamlNode& map, std::string_view name, float blendTime, AssetReader& reader) {
  const YamlNode* states = map.Find("states");
  if (!states || states->AsMap().empty()) map.Fail(fmt::format("'{}' needs at least one state", name));
  Layer& layer = layers_.emplace_back();
  layer.Name = name;
  for (const YamlNode& entry : states->Children) {
    // The state is added before it is read, so one that fails halfway keeps its place and the
    // indexes of the states after it don't shift.
    reader.Try([&] { ReadState(entry, layer.States.emplace_back(), reader); });
  }
  for (const YamlNode& entry : OneOrMany(map.Find("transitions"))) {
    // Here the entry is added only after it was read in full, so a failed transition leaves
    // nothing in the list.
    reader.Try([&] { layer.Transitions.push_back(ReadTransition(entry, layer, blendTime)); });
  }
}

void AnimatorController::ReadState(const YamlNode& node, State& state, AssetReader& reader) {
  state.Name = node.Key;
  state.OwnClip = CreateAsset<AnimationClip>();
  // Collects the keys that aren't the state's own, to be read as a clip. Of `{speed: 2, loop:
  // true, tracks: ...}` the clip gets `loop` and `tracks`.
  YamlNode ownClip = node;
  ownClip.Children.clear();
  for (const YamlNode& entry : node.AsMap()) {
    if (entry.Key == "clip") {
      Codec<Ref<AnimationClip>>::Read(entry, state.File, reader);
    } else if (entry.Key == "speed" && ParseNumber<float>(entry.AsText())) {
      state.Speed = ReadNonNegative(entry);
    } else if (entry.Key == "speed") {
      state.SpeedParameter = GetParameterIndex(entry.Scalar);
    } else if (entry.Key == "behaviours") {
      for (const YamlNode& name : OneOrMany(&entry)) state.Behaviours.push_back(ReadBehaviour(name, reader.Classes()));
    } else {
      ownClip.Children.push_back(entry);
    }
  }
  // Decided after the loop, since `clip` may come after other keys. With a file, the leftover keys
  // have no clip to go to, so all but `loop` are refused.
  if (!state.File) return state.OwnClip->Read(ownClip, reader);
  RequireKnownKeys(ownClip, "a state with a 'clip'", {"loop"});
  if (const YamlNode* loop = node.Find("loop")) state.Loop = loop->AsBool();
}

AnimatorController::Transition AnimatorController::ReadTransition(const YamlNode& node, const Layer& layer,
                                                                  float blendTime) {
  RequireKnownKeys(node, "a transition", {"from", "to", "when", "trigger", "exit", "blend"});
  const YamlNode* to = node.Find("to");
  if (!to) node.Fail("a transition needs a 'to'");
  Transition transition;
  transition.To = ReadStateIndex(*to, layer);
  for (const YamlNode& from : OneOrMany(node.Find("from"))) transition.From.push_back(ReadStateIndex(from, layer));
  for (const YamlNode& when : OneOrMany(node.Find("when"))) transition.Conditions.push_back(ReadCondition(when));
  if (const YamlNode* trigger = node.Find("trigger")) transition.Trigger = GetParameterIndex(trigger->AsText());
  if (const YamlNode* exit = node.Find("exit")) transition.ExitTime = ReadNonNegative(*exit);
  const YamlNode* blend = node.Find("blend");
  // Tests for the key and not its value, so `blend: 0` overrides a longer default.
  transition.BlendTime = blend ? ReadNonNegative(*blend) : blendTime;
  return transition;
}

AnimatorController::Condition AnimatorController::ReadCondition(const YamlNode& node) {
  using Comparison = Condition::Comparison;
  static constexpr std::pair<std::string_view, Comparison> SIGNS[] = {
      {"==", Comparison::Equal}, {"!=", Comparison::NotEqual}, {"<", Comparison::Less}, {">", Comparison::Greater}};
  const std::vector<std::string_view> words = Split(node.AsText(), ' ');
  // `State==2` without spaces is also one word, and the search for signs keeps it from becoming a
  // parameter of that name.
  if (words.size() == 1 && !words[0].empty() && words[0].find_first_of("=!<>") == std::string_view::npos) {
    return {GetParameterIndex(words[0]), Comparison::NotEqual, 0};
  }
  if (words.size() == 2 && words[0] == "not") return {GetParameterIndex(words[1]), Comparison::Equal, 0};
  for (const auto& [sign, comparison] : SIGNS) {
    // Only a number may stand on the right, so `State == Locked` matches no sign and ends in the
    // failure below.
    const std::optional<double> operand = words.size() == 3 ? ParseNumber<double>(words[2]) : std::nullopt;
    if (operand && words[1] == sign) return {GetParameterIndex(words[0]), comparison, *operand};
  }
  node.Fail("a condition is written like 'Locked', 'not Locked' or 'State == 2', with ==, !=, < or >");
}

size_t AnimatorController::GetParameterIndex(std::string_view name) {
  const auto found = std::ranges::find(parameters_, name, &Parameter::Name);
  if (found != parameters_.end()) return static_cast<size_t>(found - parameters_.begin());
  // New names go to the end, so indexes already stored in states and transitions stay valid.
  parameters_.push_back({std::string(name)});
  return parameters_.size() - 1;
}

void AnimatorController::VisitRefs(const RefVisitor& visit) {
  for (Layer& layer : layers_) {
    for (State& state : layer.States) {
      visit(state.File);
      // `OwnClip` is made before anything else is read in `ReadState`, so it exists even if
      // reading the state failed.
      state.OwnClip->VisitRefs(visit);
    }
  }
}

}  // namespace game
