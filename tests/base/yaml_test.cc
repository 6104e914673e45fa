#include "base/yaml.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace game {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Yaml, MergesMapsAndRemembersWhereEachEntryWasWritten) {
  const YamlNode root = ParseYaml(R"(a: &a {x: 1, y: 1}
b: &b {y: 2, z: 2}
c:
  first: 3
  <<: [*a, *b]
  x: 3
)",
                                  "file");
  std::string entries;
  for (const YamlNode& entry : root.Find("c")->AsMap()) {
    entries += fmt::format("{}={}@{} ", entry.Key, entry.Scalar, entry.Source.ToString());
  }
  EXPECT_EQ(entries, "first=3@file:4 y=1@file:1 z=2@file:2 x=3@file:6 ");
}

TEST(Yaml, RefusesWhatHasNoSoundMeaning) {
  std::string bomb = "a0: &a0 [1, 1, 1, 1, 1, 1, 1, 1]\n";
  for (int i = 1; i < 20; ++i) bomb += fmt::format("a{0}: &a{0} [*a{1}, *a{1}, *a{1}, *a{1}, *a{1}]\n", i, i - 1);
  const std::pair<std::string, std::string> cases[] = {
      {"a: 1\na: 2", "file:2: 'a' is here twice"},
      {"a: &a {b: *a}", "file:1: this contains itself"},
      {"a: &a {<<: *a}", "file:1: this contains itself"},
      {"a: 1\n<<: 2", "file:2: '<<' expects a map"},
      {"a: 1\n---\nb: 2", "file:3: a file can't hold a second document"},
      {"{a: 1}\n,", "file:2: a file can't hold a second document"},
      {std::string(200, '[') + std::string(200, ']'), "file:1: this is nested too deeply"},
      {"a: 1\nb: [1, }", "file:2: "},
      {"[a]: 1", "file:1: expected a name"},
      {bomb, "too many values"},
  };
  for (const auto& row : cases) {
    EXPECT_THAT([&] { ParseYaml(row.first, "file"); }, ThrowsMessage<SourceError>(HasSubstr(row.second)));
  }
}

TEST(Yaml, ReadsOnlyDecimalNumbersThatFit) {
  const auto value = [](const std::string& text) { return ParseYaml(text, "file"); };
  EXPECT_EQ(value("010").AsNumber<int>(), 10);
  EXPECT_EQ(value("-2.5e1").AsNumber<float>(), -25);
  for (const char* text : {"2147483648", "1.5", "0x10", "[1]", "~"}) {
    EXPECT_THROW(value(text).AsNumber<int32_t>(), SourceError) << text;
  }
  for (const char* text : {"nan", "inf", "1e99"}) EXPECT_THROW(value(text).AsNumber<float>(), SourceError) << text;
}

}  // namespace
}  // namespace game
