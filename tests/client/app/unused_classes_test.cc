// Classes and steps of the flow that nothing in the game uses yet stand in folders of their own, so that everybody sees
// what the game needs.

#include <gmock/gmock.h>

#include <map>
#include <regex>
#include <set>
#include <string>

#include "base/files.h"
#include "base/yaml.h"
#include "client/app/client_setup.h"
#include "engine/app/app.h"
#include "tests/project_folders.h"

namespace game {
namespace {

/// What the content needs without naming it.
const std::set<std::string> NEEDED = {
    // Code creates these, derives from them, or looks for them.
    "AudioListener",
    "Bloom",
    "DestroyWhenNoChildren",
    "LockableButton",
    "Mask",
    "MaterialParamModifier",
    "MultiplyColor",
    "Popup",
    "ProfabHolderEventChannel",
    "Selectable",
    "UnitColor",
    "UnitPortraitManager",
    // A release adds these to the boot scene, with keys that are never committed.
    "PluginSettingsOverride",
    "PluginSettingsOverrideInitializer",
    // The flow has short forms for these, such as `screen`.
    "AdditiveNodeBehaviour",
    "HardwareBackButtonFlowBehaviour",
    "InnerLayerBehaviour",
    "SceneObjectFlowBehaviour",
};

/// The file in which each class and each step is registered.
std::map<std::string, std::string> FindRegistrations() {
  const std::regex pattern(R"re((?:Register|[Ff]low\.Add)<([^;]+)>\(\s*"?(\w*)"?\);)re");
  std::map<std::string, std::string> fileOfName;
  for (const char* folder : {"engine", "client"}) {
    for (const std::filesystem::path& file : ListFiles(SourceFolder() / folder)) {
      if (file.extension() != ".cc") continue;
      const std::string text = ReadFile(file);
      for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found) {
        fileOfName[found->str(found->length(2) > 0 ? 2 : 1)] = file.lexically_relative(SourceFolder()).string();
      }
    }
  }
  return fileOfName;
}

/// The classes in a template, also those that an animator's state names, or the steps in the flow.
void AddUses(const YamlNode& node, bool isFlow, std::set<std::string>* names) {
  if (!isFlow) names->insert(node.Key.substr(0, node.Key.find('#')));  // "Label#2"
  for (const YamlNode& child : node.Children) {
    if (node.Key == "behaviours" || node.Key == "do") {
      names->insert(child.Children.empty() ? child.Scalar : child.Children.front().Key);
    }
    AddUses(child, isFlow, names);
  }
}

std::set<std::string> FindUses() {
  std::set<std::string> names;
  for (const char* folder : {"content/assets", "content/flow"}) {
    for (const std::filesystem::path& file : ListFiles(SourceFolder() / folder)) {
      if (file.extension() != ".yaml" || file.filename().string().starts_with('.')) continue;
      AddUses(LoadYaml(file), folder == std::string("content/flow"), &names);
    }
  }
  return names;
}

TEST(UnusedClassesTest, StandInFoldersOfTheirOwn) {
  const std::map<std::string, std::string> registrations = FindRegistrations();
  const std::set<std::string> uses = FindUses();
  for (const auto& [name, file] : registrations) {
    const bool isInUse = uses.contains(name);
    const bool isNeeded = NEEDED.contains(name);
    const bool isApart = file.find("/unused/") != file.npos;
    EXPECT_TRUE(isInUse || isNeeded || isApart)
        << file << " registers " << name << ", but no template and no flow names it. If it waits for its first use, "
        << "move it to the folder unused/ of its library. If code needs it, add it to NEEDED in this test.";
    EXPECT_FALSE(isApart && (isInUse || isNeeded))
        << name << " has a use now, so move it from " << file << " to the folder where it belongs.";
    EXPECT_FALSE(isInUse && isNeeded) << "The content names " << name << " now, so take it off NEEDED in this test.";
  }
  for (const std::string& name : NEEDED) EXPECT_TRUE(registrations.contains(name)) << "NEEDED has the unknown " << name;

  AppOptions options;
  SetUpClient(options);
  for (const auto& [name, entry] : options.Classes.All()) {
    EXPECT_TRUE(registrations.contains(name)) << "This test doesn't find where " << name << " is registered.";
  }
}

}  // namespace
}  // namespace game
