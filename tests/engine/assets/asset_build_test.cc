/*
 * Checks how sources become built files and then assets, with a small ".shout" file kind whose
 * build step adds a '!'. RegisterShouts hands its load and build functions to an app or to bare
 * options. One test loads the results through a running app, the other calls BuildAssets on a
 * temporary folder and sets file times to decide what counts as changed.
 */
#include "engine/assets/asset_build.h"

#include <chrono>

#include "base/files.h"
#include "base/yaml.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

Owned<Asset> LoadShout(const AssetFile& file) {
  Owned<TextAsset> asset = CreateAsset<TextAsset>();
  asset->Text = file.Bytes;
  return asset;
}

/// A source that starts with '@' names another.
std::string BuildShout(const AssetSource& source) {
  const std::string text = ReadFile(source.Path());
  // With "@a.shout" in b.shout and "New" in a.shout, the call for b goes on to a, in the same
  // folder, and returns "New!".
  return text.starts_with('@') ? BuildShout({source.Folder, text.substr(1)}) : text + '!';
}

void RegisterShouts(AppOptions& options) {
  options.Classes.RegisterFileKind({".shout", LoadShout, BuildShout, ".txt", true});
}

TEST(BuiltAssets, KeepTheNameOfTheirSourceAndAreToldApartByTheirClass) {
  TestApp app({{"hello.shout", "Hello"}, {"hello.yaml", "Transform: {}"}}, RegisterShouts);
  EXPECT_EQ(app->GetAssets().Load<TextAsset>("hello")->Text, "Hello!");
  EXPECT_EQ(app->GetAssets().Load<TextAsset>("hello")->Name(), "hello.shout");
  EXPECT_TRUE(app->GetAssets().Load<DescribedObject>("hello").As<SceneObject>());
}

TEST(BuiltAssets, FollowTheirSources) {
  const TemporaryFolder folder;
  const auto sources = folder.Path() / "in", built = folder.Path() / "out";
  AppOptions options;
  RegisterShouts(options);
  const auto now = std::filesystem::file_time_type::clock::now();
  const auto write = [&](const char* name, const char* text, int hoursFromNow) {
    std::filesystem::last_write_time(folder.Write(sources / name, text), now + std::chrono::hours(hoursFromNow));
  };
  write("a.shout", "A", -1);
  write("b.shout", "@a.shout", -1);
  write("c.txt", "old", -1);
  EXPECT_THAT(BuildAssets(sources, built, options.Classes), IsEmpty());

  write("a.shout", "New", 1);
  // New text under the old time isn't noticed, so the output stays "old". b.shout keeps its time
  // as well, yet is built again because a.shout, which it names, is newer.
  write("c.txt", "new", -1);
  EXPECT_THAT(BuildAssets(sources, built, options.Classes), IsEmpty());
  EXPECT_EQ(ReadFile(built / "b.shout.txt"), "New!");
  EXPECT_EQ(ReadFile(built / "c.txt"), "old");

  std::filesystem::remove(sources / "a.shout");
  // The second run shows that a failed source is tried and reported again, not taken for done.
  for (int run = 0; run < 2; ++run) {
    EXPECT_THAT(BuildAssets(sources, built, options.Classes), ElementsAre(testing::HasSubstr("b.shout:1: ")));
  }
  // The time given here lies ahead of the earlier output, so c.txt is copied again although its
  // own time hasn't changed.
  BuildAssets(sources, built, options.Classes, now + std::chrono::hours(1));
  EXPECT_THAT(ListFiles(built), ElementsAre(built / "c.txt"));
  EXPECT_EQ(ReadFile(built / "c.txt"), "new");
}

}  // namespace
}  // namespace game
