// The flow as designers write it: the YAML files in content/flow/, one for each area of the game.
//
//     main:                                 # a layer; several files can add nodes to it
//       Start:                              # each layer starts here; several files can add to this node
//         on: {Main-Start: Menu}            # the layer's input comes as an event
//       Menu:                               # a node, which replaces the one before it
//         do:                               # its behaviours, by the names of their messages
//           - KeepScreenAwakeFlowBehaviour
//           - ReportMemoryFlowBehaviour: {context: menu}
//           - screen: menus/main_menu.yaml  # short for SceneObjectFlowBehaviour
//           - beside: Music                 # ... AdditiveNodeBehaviour
//           - inner: battle                 # ... InnerLayerBehaviour
//           - backKey: AskToQuit            # ... HardwareBackButtonFlowBehaviour
//         on:                               # where events lead
//           ShowArmy: Army                  # the node gets the event's name as its input
//           ShowHeroes: Army/Heroes         # ... or the one after the slash
//           AskToQuit: QuitPopup
//           Back: back                      # to the node before this one
//       Music: {additive: true, do: [...]}  # runs beside the current node
//       QuitPopup:
//         push: confirmation                # opens that layer on top; its input is "Input" unless another is given
//         on: {P_Confirm: close}            # it closed with "Confirm". `close` closes this layer, with "P_Confirm"
//       Spinner: {closedFromOutside: true}  # the check doesn't ask for a way out
//
// An event is offered to the current node, then to Start, whose outputs so hold for the whole layer, and then to the
// additive nodes and the open push nodes.
#pragma once

#include <string>
#include <vector>

#include "base/yaml.h"
#include "schemas/client/flow/flow_definition.pb.h"

namespace game {

class Assets;
class FlowBehaviours;

struct BuiltFlow {
  ::FlowDefinition Definition;
  /// For each node that can't be reached or left, as "file:line: problem".
  std::vector<std::string> Warnings;
};

/// Throws a `SourceError` for a mistake, such as an unknown behaviour, a connection to nothing or a missing screen.
/// Without assets the screens aren't checked, which saves loading them all.
BuiltFlow BuildFlow(const std::vector<YamlNode>& files, const FlowBehaviours& behaviours, Assets* assets);

}  // namespace game
