/*
 * Feeds small YAML texts to ReadYaml and compares the resulting message, printed as JSON, with
 * what is expected. Read makes the whole trip and returns either the JSON or the text of the
 * SourceError, so one string comparison covers success and failure alike. The tests share no
 * state, as each call of Read fills a new message.
 */
#include "master_data/yaml_reader.h"

#include <gmock/gmock.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/wrappers.pb.h>

#include "schemas/input.pb.h"
#include "schemas/sieges.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

/// The message as JSON, or the error that reading it throws.
template <class Message = core::ZozizSettings>
std::string Read(const std::string& yaml) {
  Message message;
  try {
    // The name "file" comes back at the front of the errors, as in "file:2: ...".
    ReadYaml(ParseYaml(yaml, "file"), &message);
    return ProtoUtils::ToJson(message);
  } catch (const SourceError& error) {
    // Exceptions of other types aren't caught here, so they fail the test instead of passing for
    // an expected message.
    return error.what();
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

TEST(YamlReaderTest, PutsTheElementsOfAnInnerListInItsPlace) {
  // The alias repeats the anchored list, and both dissolve into the outer one: a, b, c, a, b.
  EXPECT_EQ(Read<core::Zoziz>("entityData: [&walls [{uID: a}, {uID: b}], {uID: c}, *walls]"),
            Read<core::Zoziz>("entityData: [{uID: a}, {uID: b}, {uID: c}, {uID: a}, {uID: b}]"));
  // Only one level dissolves, so here a list is left where the fields of an Entity are due.
  EXPECT_THAT(Read<core::Zoziz>("entityData: [[[{uID: a}]]]"), testing::HasSubstr("expected the fields of Entity"));
}

TEST(YamlReaderTest, ReadsAnyMessage) {
  using namespace google::protobuf;
  // This is -(2^53 + 1), which no double holds exactly, so a detour through double would change
  // it.
  EXPECT_EQ(Read<Int64Value>("value: -9007199254740993"), R"("-9007199254740993")");
  EXPECT_EQ(Read<UInt64Value>("value: 18446744073709551615"), R"("18446744073709551615")");
  EXPECT_EQ(Read<UInt32Value>("value: 4294967295"), "4294967295");
  EXPECT_EQ(Read<UInt32Value>("value: -1"), "file:1: 'value' expects a number that fits");
  EXPECT_EQ(Read<DoubleValue>("value: 1e300"), "1e+300");
  EXPECT_EQ(Read<BytesValue>("value: AP8="), R"("AP8=")");
  EXPECT_EQ(Read<BytesValue>("value: no base64!"), "file:1: 'value' expects bytes in base64");

  // Maps and oneofs.
  EXPECT_EQ(Read<Struct>("fields: {a: {bool_value: true}}"), R"({"a":true})");
  // Both fields belong to one oneof, where the second would silently replace the first. The error
  // gives the line of the second.
  EXPECT_EQ(Read<Value>("bool_value: false\nnumber_value: 1"),
            "file:2: 'number_value' can't be set beside 'bool_value'");
  EXPECT_EQ(Read<core::GameInput>("inputFrames: {7: }"), R"({"inputFrames":{"7":{}}})");
  EXPECT_EQ(Read<core::GameInput>("inputFrames:\n  seven:"), "file:2: expected a number that fits");

  // The key names the type inside the Any. Its own matchID 2 wins over the merged 1, while version
  // comes from the merge.
  EXPECT_EQ(Read<Any>("dtos.validation.MatchRecord: {<<: {matchID: 1, version: a}, matchID: 2}"),
            R"({"@type":"type.googleapis.com/dtos.validation.MatchRecord","matchID":2,"version":"a"})");
}

TEST(YamlReaderTest, SaysWhereSomethingIsWrong) {
  // Each problem starts with the line it is on. 3000000000 is refused because its raw value, times
  // 2^32, is beyond 2^63 - 1.
  for (const auto& [yaml, problem] : std::initializer_list<std::pair<const char*, const char*>>{
           {"deploymentArea:\n  sMaxAngel: 90", "2: DeploymentAreaData has no field 'sMaxAngel'"},
           {"deploymentArea: {sMaxAngle: wide}", "1: 'sMaxAngle' expects a number that fits"},
           {"deploymentArea: {sMaxAngle: 3000000000}", "1: 'sMaxAngle' expects a number that fits"},
           {"deploymentArea: {sMaxAngle: .nan}", "1: 'sMaxAngle' expects a number that fits"},
           {"zozizBehaviours: {sComponents: {FactionMemberComponent: {overrideFactionID: 2.5}}}",
            "1: 'overrideFactionID' expects a number that fits"},
           {"deploymentArea: 90", "1: 'deploymentArea' expects the fields of DeploymentAreaData"},
           {"zozizBehaviours: {sComponents: {Helth: }}", "1: there is no 'Helth'"},
           {"zozizBehaviours: {sComponents: {HealthComponent: {healthBarType: Big}}}", "1: 'Big' is no HealthBarType"},
           {"zozizBehaviours: {sComponents: {TransformComponent: {sScale: [1, 1]}}}", "1: 'sScale' expects [x, y, z]"},
           {"zozizBehaviours:\n  sComponents:", "2: 'sComponents' is empty"},
       }) {
    EXPECT_EQ(Read(yaml), std::string("file:") + problem);
  }
}

}  // namespace
}  // namespace game
