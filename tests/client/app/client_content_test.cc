#include "client/app/client_content.h"

#include <sstream>

#include "client/flow/ui_screen.h"
#include "engine/widgets/toggle.h"
#include "tests/client/client_app.h"
#include "tests/engine/animation/missing_targets.h"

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

// The build doesn't read their scenes.
TEST(ClientContentTest, EveryPhotoCanBeTakenAgain) {
  const std::filesystem::path scenes = SourceFolder() / "tools/photos";
  ClientApp app({}, {.Drawing = Draws::Never,
                     .Setup = [&](AppOptions& options) { options.MoreAssets.push_back(scenes); },
                     .LoadsContent = false});
  for (const std::filesystem::path& scene : ListFiles(scenes)) {
    EXPECT_TRUE(app->GetAssets().Load<SceneObject>(scene.lexically_relative(scenes).string())) << scene;
  }
}

/// The results of a match can't be shown without one, so only the pictures of their own tests check them.
bool IsScreen(Assets& assets, const std::string& name) {
  if (!(name.starts_with("menus/") || name.starts_with("battle/hud/")) || name.starts_with("menus/results/")) {
    return false;
  }
  const Ref<SceneObject> root = assets.Load<DescribedObject>(name).As<SceneObject>();
  return root && root->GetComponent<UIScreen>();
}

TEST(ClientContentTest, EveryScreenHasRoomForItsTextsInAllLanguagesAndShapes) {
  for (const PixelSize size : {PixelSize(1280, 720), PixelSize(1024, 768), PixelSize(2340, 1080)}) {
    ClientApp app({}, {.Size = size, .Drawing = Draws::Never});
    std::string events;
    std::string nodes;
    int count = 0;
    for (const auto& [name, range] : app->GetAssets().Packaged().Files()) {
      if (!IsScreen(app->GetAssets(), name)) continue;
      events += fmt::format("{0}: Screen{0}, ", count);
      nodes += fmt::format("  Screen{}: {{do: [screen: {}]}}\n", count++, name);
    }
    FlowLayer& flow = app.StartFlow("test:\n  Start: {on: {" + events + "}}\n" + nodes);
    for (int i = 0; i < count; ++i) {
      flow.GetEventChannel()->SendEvent(std::to_string(i));
      app.Frames(10);
      EXPECT_THAT(FindTextProblems(*app), testing::IsEmpty());
      for (const Ref<Toggle>& tab : app->GetScene().FindComponents<Toggle>()) {
        tab->SetOn(true);
        app.Frames(1);
        EXPECT_THAT(FindTextProblems(*app), testing::IsEmpty());
      }
    }
    EXPECT_GT(count, 20);
    app.TakeErrors();  // a screen may miss the data that the flow would give it
  }
}

}  // namespace
}  // namespace game
