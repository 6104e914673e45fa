#include "tools/yaml_reader.h"

#include <gmock/gmock.h>

#include <fstream>

#include "schemas/sieges.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

/// The message as JSON, or what is wrong with the text.
std::string Read(const std::string& yaml) {
  const std::filesystem::path file = std::filesystem::path(testing::TempDir()) / "yaml_reader_test.yaml";
  std::ofstream(file) << yaml;
  core::ZozizSettings settings;
  try {
    ReadYaml(file, &settings);
    return ProtoUtils::ToJson(settings);
  } catch (const std::runtime_error& error) {
    const std::string text = error.what();
    return text.substr(text.find(".yaml:") + 6);
  }
}

TEST(YamlReaderTest, ReadsWhatDesignersWrite) {
  EXPECT_EQ(Read(R"(
deploymentArea: {sMaxAngle: 90, sMinRadius: -0.5}  # a comment
zozizBehaviours:
  uID: rules
  sComponents:
    QuantumGateComponent:
    TransformComponent: {sPosition: [1, 0, 2]}
    HealthComponent: {sMaxHealth: [100, 200], sArmor: 0.25, healthBarType: Hero}
    FactionMemberComponent: {overrideFactionID: 010}
    AddComponentOnHitComponent: {sValue: {StunnedComponent: {hide: true}}}
)"),
            R"({"deploymentArea":{"sMaxAngle":{"rawValue":"386547056640"},"sMinRadius":{"rawValue":"-2147483648"}},)"
            R"("zozizBehaviours":{"uID":"rules","sComponents":[)"
            R"({"@type":"type.googleapis.com/game.core.QuantumGateComponent"},)"
            R"({"@type":"type.googleapis.com/game.core.TransformComponent",)"
            R"("sPosition":{"X":{"rawValue":"4294967296"},"Y":{},"Z":{"rawValue":"8589934592"}}},)"
            R"({"@type":"type.googleapis.com/game.core.HealthComponent",)"
            R"("sMaxHealth":[{"rawValue":"429496729600"},{"rawValue":"858993459200"}],)"
            R"("sArmor":[{"rawValue":"1073741824"}],"healthBarType":"Hero"},)"
            R"({"@type":"type.googleapis.com/game.core.FactionMemberComponent","overrideFactionID":10},)"
            R"({"@type":"type.googleapis.com/game.core.AddComponentOnHitComponent",)"
            R"("sValue":{"@type":"type.googleapis.com/game.core.StunnedComponent","hide":true}}]}})");
}

TEST(YamlReaderTest, SaysWhereSomethingIsWrong) {
  for (const auto& [yaml, problem] : std::initializer_list<std::pair<const char*, const char*>>{
           {"deploymentArea:\n  sMaxAngel: 90", "2: DeploymentAreaData has no field 'sMaxAngel'"},
           {"deploymentArea: {sMaxAngle: wide}", "1: 'sMaxAngle' has no value that fits"},
           {"deploymentArea: {sMaxAngle: 3000000000}", "1: 'sMaxAngle' has no value that fits"},
           {"deploymentArea: {sMaxAngle: .nan}", "1: 'sMaxAngle' has no value that fits"},
           {"zozizBehaviours: {sComponents: {FactionMemberComponent: {overrideFactionID: 2.5}}}",
            "1: 'overrideFactionID' has no value that fits"},
           {"deploymentArea: 90", "1: expected the fields of DeploymentAreaData"},
           {"zozizBehaviours: {sComponents: {Helth: }}", "1: there is no 'Helth'"},
           {"zozizBehaviours: {sComponents: {SFixed3: {}}}", "1: 'SFixed3' is no component"},
           {"zozizBehaviours: {sComponents: {HealthComponent: {healthBarType: Big}}}", "1: 'Big' is no HealthBarType"},
           {"zozizBehaviours: {sComponents: {TransformComponent: {sScale: [1, 1]}}}", "1: expected [x, y, z]"},
           {"\n\ndeploymentArea: {", "3: end of map flow not found"},
           {"deploymentArea: {}\n---\ndeploymentArea: {}", "3: a file can't hold a second document"},
           {"zozizBehaviours: &rules\n  sComponents: {AddComponentOnHitComponent: {sValue: *rules}}",
            "1: this contains itself"},
       }) {
    EXPECT_EQ(Read(yaml), problem);
  }
}

}  // namespace
}  // namespace game
