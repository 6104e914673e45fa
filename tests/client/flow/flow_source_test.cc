#include "client/flow/flow_source.h"

#include "client/flow/layer_definition.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class FlowSourceTest : public testing::Test {
 protected:
  BuiltFlow Build(const std::vector<YamlNode>& files) {
    return BuildFlow(files, Services::Get<FlowBehaviourFactory>(), &app_->GetAssets());
  }
  /// The nodes are added to a layer of another file, whose start leads to "A".
  BuiltFlow Build(const std::string& nodes) {
    return Build({ParseYaml("{main: {Start: {on: {Go: A}}}, popup: {Start: {on: {Input: close}}}}", "first.yaml"),
                  ParseYaml("main:\n  " + nodes, "second.yaml")});
  }

  ClientApp app_{{{"plain.yaml", "Transform: {}"}}, {.Drawing = Draws::Never, .LoadsContent = false}};
};

TEST_F(FlowSourceTest, NamesTheLineOfEachMistake) {
  const std::pair<const char*, const char*> cases[] = {
      {"A: {do: [FlyBehaviour]}", "there is no behaviour 'FlyBehaviour'"},
      {"A: {do: [StateNode]}", "there is no behaviour 'StateNode'"},
      {"A: {do: [InnerLayerBehaviour: {layer: popup}]}", "has no field 'layer'"},
      {"A: {do: [screen: missing.yaml]}", "there is no template 'missing.yaml'"},
      {"A: {do: [screen: plain.yaml]}", "has neither a UIScreen"},
      {"A: {do: [beside: A]}", "no additive node 'A'"},
      {"A: {do: [inner: cellar]}", "there is no layer 'cellar'"},
      {"A: {push: cellar}", "there is no layer 'cellar'"},
      {"A: {push: popup, on: {Again: A/Twice}}", "no way on from its input 'Twice'"},
      {"A: {push: popup, on: {P_Inpt: A}}", "'popup' never closes with 'Inpt'"},
      {"A: {on: {Next: B}}", "this layer has no node 'B'"},
      {"A: {goto: B}", "can't have 'goto'"},
      {"Start: {on: {Go: close}}", "'Go' already leads somewhere in first.yaml:1"},
  };
  for (const auto& [nodes, problem] : cases) {
    const std::string source = nodes;
    EXPECT_THAT([&] { Build(source); }, testing::ThrowsMessage<SourceError>(
                                            testing::AllOf(testing::StartsWith("second.yaml:2"), HasSubstr(problem))));
  }
}

TEST_F(FlowSourceTest, WarnsOfNodesThatCantBeReachedOrLeft) {
  EXPECT_THAT(Build("A: {on: {Ask: P, Again: A}}\n  P: {push: popup}\n  Lost: {on: {Next: A}}").Warnings,
              ElementsAre("second.yaml:2: nothing leads away from 'A'", "second.yaml:4: nothing leads to 'Lost'"));
  EXPECT_THAT(Build("A: {on: {Ask: P}}\n  P: {push: popup, on: {P_Input: back}}").Warnings, IsEmpty());
  EXPECT_THAT(Build("A: {do: [GameEndRoutingFlowBehaviour], on: {Next: close}}").Warnings, IsEmpty());
  EXPECT_THAT(Build("A: {do: [beside: Bar]}\n  Bar: {additive: true, on: {Quit: close}}").Warnings, IsEmpty());
}

TEST_F(FlowSourceTest, TheGamesFlowHasNoWarnings) {
  EXPECT_THAT(Build(LoadFlowSources(SourceFolder() / "content/flow")).Warnings, IsEmpty());
}

TEST_F(FlowSourceTest, ALayerListsItsCloseEventsAndIgnoresWhatIsNoNode) {
  ::FlowLayerDefinition stored = GetLayer(Build("A: {on: {Yes: close, Escape: close/No}}").Definition, "main");
  (*stored.mutable_serializednodes())["empty"];
  (*stored.mutable_serializednodes())["other"].PackFrom(::NodeConnection());
  const FlowLayerDefinition layer(stored);
  EXPECT_THAT(layer.Outputs(), ElementsAre("No", "Yes"));
  EXPECT_THAT(layer.AllNodes(), ElementsAre(testing::Key("A"), testing::Key("Start"), testing::Key("close")));
}

}  // namespace
}  // namespace game
