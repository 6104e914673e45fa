#include "client/app/client_content.h"

#include <sstream>

#include "engine/animation/missing_targets.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

TEST(ClientContentTest, RefusesTranslationsThatClash) {
  const std::pair<const char*, const char*> cases[] = {
      {"Key,English [en]\nyes,Aye\n", "b.csv:2: 'yes' is already defined in"},
      {"Key,German [de]\nno,Nein\n", "b.csv:1: the other tables start with another line"},
  };
  for (const auto& [table, problem] : cases) {
    const TemporaryFolder folder;
    folder.Write("translations/a.csv", "Key,English [en]\nyes,Yes");
    folder.Write("translations/b.csv", table);
    std::ostringstream report;
    EXPECT_FALSE(BuildClientContent(folder.Path(), folder.Path(), report));
    EXPECT_THAT(report.str(), testing::HasSubstr(problem));
  }
}

TEST(ClientContentTest, EveryAnimationOfTheKitAndTheMenusFindsItsTargets) {
  ClientApp app({}, {.Drawing = Draws::Never, .LoadsContent = false});
  int count = 0;
  for (const auto& [name, range] : app->GetAssets().Packaged().Files()) {
    const bool isInterface = name.starts_with("kit/") || name.starts_with("menus/") || name.starts_with("scenes/");
    const Ref<SceneObject> root =
        isInterface ? app->GetAssets().Load<DescribedObject>(name).As<SceneObject>() : nullptr;
    if (!root) continue;
    ++count;
    EXPECT_THAT(FindMissingAnimationTargets(*root), testing::IsEmpty()) << name;
  }
  EXPECT_GT(count, 0);
}

}  // namespace
}  // namespace game
