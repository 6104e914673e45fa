/*
 * Builds a flow definition from YAML in three passes: reading into plain source structures,
 * checking for mistakes, and writing the nodes with their inputs resolved. Reading merges all
 * files first, so links between nodes and layers are checked only once everything is known.
 * Mistakes go to `Fail` with their source line, and the code after such a call counts on it not
 * returning. Unreachable nodes and dead ends only give warnings. The warnings and the writer run
 * after the checks and rely on them, for instance on each layer having a start node.
 */
#include "client/flow/flow_source.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <set>
#include <utility>

#include "client/flow/flow_behaviours.h"
#include "client/flow/flow_scene_object.h"
#include "client/flow/layer_definition.h"
#include "client/flow/node_kinds.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene_object.h"
#include "master_data/yaml_reader.h"
#include "schemas/client/flow/basic_behaviours.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

using google::protobuf::Message;

// Node names with a fixed meaning. A flow describes `Start` itself, while `back` and `close` serve
// only as targets, and the writer adds their nodes when an output needs them.
constexpr char START_NODE[] = "Start";
constexpr char BACK_NODE[] = "back";
constexpr char CLOSE_NODE[] = "close";

struct SourceBehaviour {
  SourceLine Line;
  std::shared_ptr<Message> Settings;

  template <class Kind>
  const Kind* As() const {
    // Null if the behaviour is of another kind, which is how the checks pick out the ones that
    // they know.
    return dynamic_cast<const Kind*>(Settings.get());
  }
};

struct SourceOutput {
  SourceLine Line;
  // A node of the same layer, or `back` or `close`.
  std::string Target;
  std::string Input;  // empty for the default
};

struct SourceNode {
  SourceLine Line;
  std::vector<SourceBehaviour> Behaviours;
  std::map<std::string, SourceOutput> Outputs;
  // Empty unless the node pushes a layer. The code below tells pushing nodes from the others by
  // this.
  std::string PushedLayer;
  bool IsAdditive = false;
  // Turns off the warning that nothing leads away from the node. It isn't written to the
  // definition.
  bool IsClosedFromOutside = false;

  std::vector<std::string> NodesBeside() const {
    std::vector<std::string> names;
    for (const SourceBehaviour& behaviour : Behaviours) {
      if (const auto* beside = behaviour.As<::AdditiveNodeBehaviour>()) names.push_back(beside->additivenodeid());
    }
    return names;
  }
};

struct SourceLayer {
  SourceLine Line;
  // Sorted by name, so the nodes are checked, warned about and written in that order, whatever
  // their order in the files.
  std::map<std::string, SourceNode> Nodes;
};

using SourceFlow = std::map<std::string, SourceLayer>;

// Reading.

/// The behaviours that have a short form. Its value is their first field.
const google::protobuf::Descriptor* FindShortForm(const std::string& key) {
  // The null at the end makes `ReadBehaviour` take the key as a message name.
  if (key == "screen") return ::SceneObjectFlowBehaviour::descriptor();
  if (key == "beside") return ::AdditiveNodeBehaviour::descriptor();
  if (key == "inner") return ::InnerLayerBehaviour::descriptor();
  if (key == "backKey") return ::HardwareBackButtonFlowBehaviour::descriptor();
  return nullptr;
}

// An item is either a bare name, which leaves the settings at their defaults, or a map with one
// entry from the name to the settings. `screen: Shop` gives a `SceneObjectFlowBehaviour` whose
// first field is `Shop`.
SourceBehaviour ReadBehaviour(const YamlNode& item, const FlowBehaviours& behaviours) {
  if (!item.IsScalar() && item.AsMap().size() != 1) item.Fail("each item of 'do' is one behaviour");
  const YamlNode* values = item.IsScalar() ? nullptr : &item.Children.front();
  const std::string& name = values ? values->Key : item.Scalar;
  // A short form needs a value: a bare `screen` is looked up as a message name instead.
  const google::protobuf::Descriptor* shortForm = values ? FindShortForm(name) : nullptr;
  // A flow may also name the last one, which does nothing.
  const bool isKnown = shortForm || behaviours.Has(name) || name == ::GameEndRoutingFlowBehaviour::descriptor()->name();
  if (!isKnown) item.Fail(fmt::format("there is no behaviour '{}'", name));

  // The check above has to come first, because the pool also finds messages that belong to no
  // behaviour.
  const auto* type =
      shortForm ? shortForm : google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
  const std::shared_ptr<Message> settings(
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
  if (shortForm) {
    // Requires that the first field declared in the message is a single string. A new short form
    // has to keep to this.
    settings->GetReflection()->SetString(settings.get(), type->field(0), values->AsText());
  } else if (values) {
    ReadYaml(*values, settings.get());
  }
  return {item.Source, settings};
}

void ReadOutput(const YamlNode& entry, SourceNode* node) {
  const std::string& text = entry.AsText();
  // Only the first slash splits: `Shop/Open` leads to `Shop` with the input `Open`, and `A/B/C` to
  // `A` with `B/C`. Without a slash, `substr` gets `npos` and keeps the whole text as the target.
  const size_t slash = text.find('/');
  const SourceOutput output = {entry.Source, text.substr(0, slash), slash == text.npos ? "" : text.substr(slash + 1)};
  // `emplace` leaves an earlier output of that name in place, so the message can point to its
  // line. This also catches clashes between several descriptions of `Start`.
  const auto [first, isNew] = node->Outputs.emplace(entry.Key, output);
  if (!isNew) entry.Fail(fmt::format("'{}' already leads somewhere in {}", entry.Key, first->second.Line.ToString()));
}

// Adds a node to its layer. Only `Start` may be described more than once: its behaviours are then
// appended and its outputs merged, so several files can add to the start of one layer. It keeps
// the line of its first description.
void ReadNode(const YamlNode& source, const FlowBehaviours& behaviours, SourceLayer* layer) {
  if (source.Key == BACK_NODE || source.Key == CLOSE_NODE) source.Fail(fmt::format("every layer has '{}'", source.Key));
  const auto [entry, isNew] = layer->Nodes.try_emplace(source.Key);
  SourceNode& node = entry->second;
  if (isNew) node.Line = source.Source;
  if (!isNew && source.Key != START_NODE) {
    source.Fail(fmt::format("'{}' is already defined in {}", source.Key, node.Line.ToString()));
  }
  // `Start` can neither push a layer nor be additive, as it is written as the `MainNode`. Unknown
  // keys fail, so that a misspelt one doesn't go unnoticed.
  for (const YamlNode& field : source.AsMap()) {
    if (field.Key == "do") {
      for (const YamlNode& item : field.AsList()) node.Behaviours.push_back(ReadBehaviour(item, behaviours));
    } else if (field.Key == "on") {
      for (const YamlNode& output : field.AsMap()) ReadOutput(output, &node);
    } else if (field.Key == "push" && source.Key != START_NODE) {
      node.PushedLayer = field.AsText();
    } else if (field.Key == "additive" && source.Key != START_NODE) {
      node.IsAdditive = field.AsBool();
    } else if (field.Key == "closedFromOutside") {
      node.IsClosedFromOutside = field.AsBool();
    } else {
      field.Fail(fmt::format("the node '{}' can't have '{}'", source.Key, field.Key));
    }
  }
}

SourceFlow ReadFlow(const std::vector<YamlNode>& files, const FlowBehaviours& behaviours) {
  SourceFlow flow;
  for (const YamlNode& file : files) {
    for (const YamlNode& source : file.AsMap()) {
      // A layer that occurs in several files has one entry here, with the line of its first
      // occurrence.
      SourceLayer& layer = flow.try_emplace(source.Key, SourceLayer{source.Source, {}}).first->second;
      for (const YamlNode& node : source.AsMap()) ReadNode(node, behaviours, &layer);
    }
  }
  return flow;
}

// Chooses what the target is told: the input after the slash, else `INPUT_PUSH` if the target
// pushes a layer, else the name of the event. So `Buy: Shop` gives `Buy` to a plain node. `back`
// and `close` aren't in `Nodes` and also get the event's name by default. The checks and the
// writer share this function, so the input that is checked is the one that is stored.
std::string GetInput(const SourceLayer& layer, const std::string& event, const SourceOutput& output) {
  if (!output.Input.empty()) return output.Input;
  const auto target = layer.Nodes.find(output.Target);
  return target != layer.Nodes.end() && !target->second.PushedLayer.empty() ? INPUT_PUSH : event;
}

// Mistakes.

void RequireLayer(const SourceFlow& flow, const std::string& name, const SourceLine& line) {
  if (!flow.contains(name)) line.Fail(fmt::format("there is no layer '{}'", name));
}

void RequireScreen(Assets& assets, const std::string& name, const SourceLine& line) {
  if (!assets.Packaged().Files().contains(name)) line.Fail(fmt::format("there is no template '{}'", name));
  const Ref<SceneObject> screen = assets.Load<DescribedObject>(name).As<SceneObject>();
  if (!screen || !screen->GetComponent<FlowSceneObject>()) {
    line.Fail(fmt::format("the root of '{}' has neither a UIScreen nor a FlowSceneObject", name));
  }
}

// Three kinds of behaviour name something that must exist elsewhere; the others pass without a
// check. If `assets` is null, the templates are left out, but links within the flow are still
// checked.
void CheckBehaviour(const SourceFlow& flow, const SourceLayer& layer, const SourceBehaviour& behaviour,
                    Assets* assets) {
  if (const auto* screen = behaviour.As<::SceneObjectFlowBehaviour>()) {
    if (assets) RequireScreen(*assets, screen->stemplatereference(), behaviour.Line);
  } else if (const auto* inner = behaviour.As<::InnerLayerBehaviour>()) {
    RequireLayer(flow, inner->layerid(), behaviour.Line);
  } else if (const auto* beside = behaviour.As<::AdditiveNodeBehaviour>()) {
    const auto node = layer.Nodes.find(beside->additivenodeid());
    if (node == layer.Nodes.end() || !node->second.IsAdditive) {
      behaviour.Line.Fail(fmt::format("this layer has no additive node '{}'", beside->additivenodeid()));
    }
  }
}

void CheckOutput(const SourceFlow& flow, const SourceLayer& layer, const std::string& event,
                 const SourceOutput& output) {
  if (output.Target == BACK_NODE || output.Target == CLOSE_NODE) return;
  const auto target = layer.Nodes.find(output.Target);
  if (target == layer.Nodes.end()) output.Line.Fail(fmt::format("this layer has no node '{}'", output.Target));

  // A pushed layer that does nothing with its input would lie over the game for good, empty.
  const auto pushed = flow.find(target->second.PushedLayer);
  const std::string input = GetInput(layer, event, output);
  if (pushed == flow.end() || input == INPUT_CLOSE) return;
  // `at` finds the node because `CheckFlow` has already required a start node in each layer.
  const SourceNode& start = pushed->second.Nodes.at(START_NODE);
  // Behaviours may react to any input, so only a start node without them needs an output of that
  // name. If `OpenShop` pushes a layer, the output `Buy: OpenShop/Gold` needs an output `Gold` on
  // the bare start node of that layer.
  if (start.Behaviours.empty() && !start.Outputs.contains(input)) {
    output.Line.Fail(fmt::format("the layer '{}' has no way on from its input '{}'", pushed->first, input));
  }
}

bool ClosesWith(const SourceLayer& layer, std::string_view closeEvent) {
  for (const auto& [name, node] : layer.Nodes) {
    for (const auto& [event, output] : node.Outputs) {
      // Compares the resolved input, not the event: `Done: close/Bought` counts as closing with
      // `Bought`, and `Done: close` as closing with `Done`.
      if (output.Target == CLOSE_NODE && GetInput(layer, event, output) == closeEvent) return true;
    }
  }
  return false;
}

void CheckPushNode(const SourceFlow& flow, const SourceNode& node) {
  // Has to come first, as `flow.at` below needs the layer to exist.
  RequireLayer(flow, node.PushedLayer, node.Line);
  // `Fill` writes no behaviours for such a node, so without this check they would be dropped
  // silently.
  if (!node.Behaviours.empty()) node.Line.Fail("a node that pushes a layer can't have behaviours");
  for (const auto& [event, output] : node.Outputs) {
    // Only outputs with this prefix wait for the pushed layer to close. What follows the prefix
    // must be an event with which that layer can close.
    if (!event.starts_with(PUSHED_EVENT_PREFIX)) continue;
    const std::string closeEvent = event.substr(std::string_view(PUSHED_EVENT_PREFIX).size());
    if (ClosesWith(flow.at(node.PushedLayer), closeEvent)) continue;
    output.Line.Fail(fmt::format("the layer '{}' never closes with '{}'", node.PushedLayer, closeEvent));
  }
}

void CheckFlow(const SourceFlow& flow, Assets* assets) {
  // Needs a loop of its own: the checks in the next one follow links into other layers, and take
  // the start nodes there for granted.
  for (const auto& [name, layer] : flow) {
    if (!layer.Nodes.contains(START_NODE)) layer.Line.Fail(fmt::format("the layer '{}' has no node 'Start'", name));
  }
  for (const auto& [layerName, layer] : flow) {
    for (const auto& [name, node] : layer.Nodes) {
      if (!node.PushedLayer.empty()) CheckPushNode(flow, node);
      for (const SourceBehaviour& behaviour : node.Behaviours) CheckBehaviour(flow, layer, behaviour, assets);
      for (const auto& [event, output] : node.Outputs) CheckOutput(flow, layer, event, output);
    }
  }
}

// Warnings.

void CollectReachable(const SourceLayer& layer, const std::string& name, std::set<std::string>* reached) {
  const auto node = layer.Nodes.find(name);
  // The name is inserted before its links are followed, so cycles come to an end. `back` and
  // `close` are inserted too, but lead no further.
  if (!reached->insert(name).second || node == layer.Nodes.end()) return;
  for (const auto& [event, output] : node->second.Outputs) CollectReachable(layer, output.Target, reached);
  for (const std::string& beside : node->second.NodesBeside()) CollectReachable(layer, beside, reached);
}

/// Whether an output of the node, or of one that can run beside it, leads to a node that replaces the current one.
bool HasWayOut(const SourceLayer& layer, const std::string& name, std::set<std::string>* visited) {
  // A node that the search has already visited adds no way out, which also ends cycles.
  if (!visited->insert(name).second) return false;
  const SourceNode& node = layer.Nodes.at(name);
  for (const auto& [event, output] : node.Outputs) {
    const auto target = layer.Nodes.find(output.Target);
    if (target == layer.Nodes.end()) return true;  // back or close
    // An additive or pushing target doesn't count as replacing the current node, so the search
    // goes on through its outputs.
    const bool replaces = !target->second.IsAdditive && target->second.PushedLayer.empty();
    // A replacing target counts only if it is new to the search. For a node `A` whose one output
    // is `Again: A`, `visited` already holds `A`, so this gives no way out.
    if (replaces ? !visited->contains(output.Target) : HasWayOut(layer, output.Target, visited)) return true;
  }
  // Nodes beside this one count as well, since a layer looks for an event's output among all its
  // active nodes.
  return std::ranges::any_of(node.NodesBeside(), [&](const auto& beside) { return HasWayOut(layer, beside, visited); });
}

void AddWarnings(const SourceLayer& layer, std::vector<std::string>* warnings) {
  std::set<std::string> reached;
  CollectReachable(layer, START_NODE, &reached);
  // If `Start` itself has an output that closes the layer, no node of the layer is reported as a
  // dead end.
  const bool startCloses = std::ranges::any_of(layer.Nodes.at(START_NODE).Outputs,
                                               [](const auto& output) { return output.second.Target == CLOSE_NODE; });
  for (const auto& [name, node] : layer.Nodes) {
    const bool needsWayOut =
        name != START_NODE && !node.IsAdditive && node.PushedLayer.empty() && !node.IsClosedFromOutside && !startCloses;
    // Made anew for each node, because what counts as a way out depends on where the search began.
    std::set<std::string> visited;
    if (!reached.contains(name)) {
      warnings->push_back(fmt::format("{}: nothing leads to '{}'", node.Line.ToString(), name));
    } else if (needsWayOut && !HasWayOut(layer, name, &visited)) {
      warnings->push_back(fmt::format("{}: nothing leads away from '{}'", node.Line.ToString(), name));
    }
  }
}

// Writing.

class LayerWriter {
 public:
  // Keeps a reference to `source`, which must outlive the writer. `BuildFlow` uses the writer
  // within a single statement.
  LayerWriter(const std::string& name, const SourceLayer& source)
      : source_(source), layer_(FlowLayerDefinition::Create(name, START_NODE)) {}

  ::FlowLayerDefinition Write() {
    // The nodes are written first, because filling in their outputs is what shows whether `back`
    // and `close` are needed, and with which events the layer closes.
    for (const auto& [name, node] : source_.Nodes) WriteNode(name, node);
    if (goesBack_) layer_.AddNode<::BackNode>(BACK_NODE);
    if (!closeEvents_.empty()) {
      layer_.AddNode<::CloseNode>(CLOSE_NODE).mutable_outputevents()->Add(closeEvents_.begin(), closeEvents_.end());
    }
    return layer_.WriteNodes();
  }

 private:
  void WriteNode(const std::string& name, const SourceNode& node) {
    if (name == START_NODE) {
      // This node is filled in and not added, as `Create` was given its name in the constructor.
      Fill(node, static_cast<::MainNode&>(*layer_.AllNodes().at(name)));
    } else if (!node.PushedLayer.empty()) {
      // Tested before `IsAdditive`, so a node with both `push` and `additive` is written as a
      // `PushLayerNode`.
      Fill(node, layer_.AddNode<::PushLayerNode>(name)).set_layerid(node.PushedLayer);
    } else if (node.IsAdditive) {
      Fill(node, layer_.AddNode<::AdditiveNode>(name)).set_sname(name);
    } else {
      Fill(node, layer_.AddNode<::StateNode>(name)).set_sname(name);
    }
  }

  // Writes what the kinds have in common, and returns the stored node so that the caller can set
  // the field of its own kind.
  template <class Kind>
  Kind& Fill(const SourceNode& node, Kind& stored) {
    // `if constexpr` keeps the call to `add_serializedbehaviours` from being compiled for
    // `PushLayerNode`.
    if constexpr (!std::is_same_v<Kind, ::PushLayerNode>) {
      for (const SourceBehaviour& behaviour : node.Behaviours) {
        AnyUtils::Set(stored.add_serializedbehaviours(), *behaviour.Settings);
      }
    }
    for (const auto& [event, output] : node.Outputs) {
      ::NodeConnection& connection = (*stored.mutable_serializedoutputs())[event];
      connection.set_nodeid(output.Target);
      // The default is resolved here, so the stored connection always names its input in full.
      connection.set_input(GetInput(source_, event, output));
      goesBack_ |= output.Target == BACK_NODE;
      // A set, so two outputs that close with the same event are listed once in the `CloseNode`.
      if (output.Target == CLOSE_NODE) closeEvents_.insert(connection.input());
    }
    return stored;
  }

  const SourceLayer& source_;
  FlowLayerDefinition layer_;
  bool goesBack_ = false;
  std::set<std::string> closeEvents_;
};

}  // namespace

BuiltFlow BuildFlow(const std::vector<YamlNode>& files, const FlowBehaviours& behaviours, Assets* assets) {
  const SourceFlow flow = ReadFlow(files, behaviours);
  CheckFlow(flow, assets);
  BuiltFlow built;
  for (const auto& [name, layer] : flow) {
    // Warnings are only collected; a layer that has some is written all the same.
    AddWarnings(layer, &built.Warnings);
    (*built.Definition.mutable_layers())[name] = LayerWriter(name, layer).Write();
  }
  return built;
}

}  // namespace game
