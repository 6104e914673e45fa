#include <google/protobuf/text_format.h>

#include "base/files.h"
#include "client/content/documents.h"
#include "client/content/obb_service.h"
#include "client/content/optimized_resolution.h"
#include "schemas/client/resources.pb.h"
#include "schemas/configuration.pb.h"
#include "tests/client/content/content_host.h"
#include "tests/small_disk.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

std::string ReadContent(const std::string& name) {
  return *ContentApp::Resources().LoadConfiguration<std::string>(name, "txt")->GetAsset();
}

bool LoadAfterRestart(ContentApp& app) {
  Services::ResetAll();
  return app.LoadContent();
}

TEST(ContentLoader, DownloadsOnlyWhatTheDeviceLacks) {
  ContentApp app;
  app.Host.Files = {{"a.txt", "aaaa"}, {"iOS/units.engine3d", "other"}, {"sub/b.txt", "bbbbbb"}};
  ASSERT_TRUE(app.LoadContent());
  EXPECT_THAT(app.Host.Asked, ElementsAre("master.config", "a.txt", "sub/b.txt"));
  EXPECT_THAT(app.Progress,
              ElementsAre(LoadProgress{0, 10, 1, 2}, LoadProgress{2, 10, 1, 2}, LoadProgress{0, 10, 1, 2},
                          LoadProgress{4, 10, 2, 2}, LoadProgress{7, 10, 2, 2}, LoadProgress{4, 10, 2, 2}));

  const auto cache = GetContentCacheFolder();
  const std::pair<std::function<void()>, std::vector<std::string>> rows[] = {
      {[] {}, {"master.config"}},
      {[&] { app.Host.Files["a.txt"] = "AAAA"; }, {"master.config", "a.txt"}},
      {[&] { WriteFile(cache / "sub/b.txt", "b"); }, {"master.config", "sub/b.txt"}},
      {[&] { WriteFile(cache / "sub/b.txt", "bbbxbb"); }, {"master.config", "sub/b.txt"}},
      {[&] { WriteFile(cache / "master.config", "\xFF"); }, {"master.config", "a.txt", "sub/b.txt"}},
      {[&] { app.Host.Files.erase("sub/b.txt"); }, {"master.config"}},
  };
  for (const auto& [change, asked] : rows) {
    change();
    ASSERT_TRUE(LoadAfterRestart(app));
    EXPECT_EQ(app.Host.Asked, asked);
    EXPECT_EQ(ReadContent("a"), app.Host.Files["a.txt"]);
  }
  EXPECT_THAT(ListFiles(cache), ElementsAre(cache / "a.txt", cache / "master.config"));
}

TEST(ContentLoader, TriesAgainOnceASecondAndKeepsOnlyWholeFiles) {
  ContentApp app;
  app.Host.Files = {{"a.txt", "aaaa"}, {"b.txt", "bbbb"}};
  app.Host.Status = 503;
  EXPECT_FALSE(app.LoadContent());
  EXPECT_EQ(app.Host.Asked.size(), 10);

  app.Host.Status = 200;
  app.Host.Broken = "b.txt";
  EXPECT_FALSE(app.LoadContent());
  EXPECT_THAT(app.Progress, Contains(LoadProgress{4, 8, 2, 2, true}));
  EXPECT_FALSE(std::filesystem::exists(GetContentCacheFolder() / "b.txt"));

  app.Host.Broken = "";
  ASSERT_TRUE(LoadAfterRestart(app));
  EXPECT_THAT(app.Host.Asked, ElementsAre("master.config", "b.txt"));
  EXPECT_EQ(ReadContent("b"), "bbbb");

  app.Host.Files.clear();
  EXPECT_FALSE(LoadAfterRestart(app)) << "an empty answer is no manifest";
  EXPECT_TRUE(std::filesystem::exists(GetContentCacheFolder() / "a.txt"));
}

TEST(ContentLoader, NeedsNoDiskWhileItHasAllFilesAndOtherwiseWaitsForSpace) {
  const SmallDisk disk(256);
  if (!disk.IsMounted()) GTEST_SKIP() << "This machine allows no mounts.";
  ContentApp app({}, [&](AppOptions& options) { options.Device.Folders.Cache = disk.Path(); });
  app.Host.Files = {{"a.txt", "aaaa"}, {"b.txt", "bbbb"}};
  ASSERT_TRUE(app.LoadContent());
  disk.SetReadOnly(true);
  EXPECT_TRUE(LoadAfterRestart(app));
  app.Host.Files.erase("b.txt");
  EXPECT_TRUE(LoadAfterRestart(app));
  disk.SetReadOnly(false);
  disk.Fill();
  EXPECT_TRUE(LoadAfterRestart(app));

  app.Host.Files["a.txt"] = std::string(100'000, 'A');
  EXPECT_FALSE(LoadAfterRestart(app));
  EXPECT_TRUE(app.Progress.back().IsStorageFailing);
  disk.MakeSpace();
  app.Progress.clear();
  EXPECT_TRUE(app.LoadContent());
  EXPECT_THAT(app.Progress, Contains(LoadProgress{50'000, 100'000, 1, 1})) << "it still tells of a full disk";
  EXPECT_EQ(ReadContent("a"), app.Host.Files["a.txt"]);
}

TEST(ContentLoader, TouchesNothingOutsideTheCache) {
  ContentApp app;
  const auto precious = GetContentCacheFolder() / "../precious";
  ReplaceFile(precious, "mine");
  std::filesystem::create_directories(GetContentCacheFolder());
  for (const std::string& url : {std::string("../precious"), precious.string(), std::string("a/../../precious"),
                                 std::string("master.config"), std::string("")}) {
    app.Host.Files = {{url, "theirs"}};
    EXPECT_TRUE(LoadAfterRestart(app));
    EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("no path inside the cache"))) << url;
    EXPECT_EQ(ReadFile(precious), "mine");
  }
}

TEST(ContentLoader, UsesWhatWasShippedWithTheApplication) {
  for (const Platform platform : {Platform::Desktop, Platform::Android}) {
    const TemporaryFolder expansion;
    ContentApp app({}, [&](AppOptions& options) {
      options.Device.Facts.Platform = platform;
      options.Device.Folders.MainExpansion = expansion.Path() / "main";
      options.Device.Folders.PatchExpansion = expansion.Path() / "patch";
    });
    app.Host.Files = {{"packaged.txt", "one"}, {"expansion.txt", "two"}};
    const std::string manifest = app.Host.Manifest();
    app.Folder().Write("packaged/master.config", manifest);
    app.Folder().Write("packaged/packaged.txt", "one");
    client::ObbDirectory index;
    google::protobuf::TextFormat::ParseFromString(
        fmt::format(
            R"(files {{fileName: "expansion.txt" size: 3}} files {{fileName: "master.config" offset: 3 size: {}}}
                       files {{fileName: "beyond" offset: 3 size: 999}})",
            manifest.size()),
        &index);
    expansion.Write("main", "two" + manifest);
    expansion.Write("patch", index.SerializeAsString());

    ASSERT_TRUE(app.LoadContent());
    EXPECT_EQ(app.Host.Asked.size(), platform == Platform::Android ? 1 : 2);
    EXPECT_EQ(ReadContent("packaged") + ReadContent("expansion"), "onetwo");
    if (platform == Platform::Android) {
      EXPECT_THROW(Services::Get<ObbService>().GetFileBytes("beyond"), std::runtime_error);
      std::filesystem::remove(GetContentCacheFolder() / "packaged.txt");
      std::filesystem::create_directory(GetContentCacheFolder() / "packaged.txt.tmp");  // so the copy fails
      ASSERT_TRUE(LoadAfterRestart(app));
      EXPECT_THAT(app.TakeErrors(), ElementsAre("[ConfigItem] Failed: packaged.txt"));
      EXPECT_EQ(ReadContent("packaged"), "one");
    } else {
      app.Folder().Write("packaged/packaged.txt", "onE");
      ASSERT_TRUE(LoadAfterRestart(app));
      EXPECT_THAT(app.Host.Asked, ElementsAre("master.config", "packaged.txt"));
      EXPECT_EQ(ReadContent("packaged"), "one");
      app.Folder().Write("packaged/packaged.txt", "one");

      // Only a new build empties the cache.
      ASSERT_TRUE(LoadAfterRestart(app));
      EXPECT_EQ(app.Host.Asked.size(), 1);
      app->GetDevice().Settings().SetString("PrevAppBuildNumber", "older");
      ASSERT_TRUE(LoadAfterRestart(app));
      EXPECT_EQ(app.Host.Asked.size(), 2);
    }
  }
}

TEST(ResourceManager, HoldsRequestsUntilTheContentIsThereAndOutlivesOneThatFails) {
  ContentApp app({}, [](AppOptions& options) { options.Screen = {{1600, 800}, 400}; });
  core::GameConfig config;
  config.set_mindpilimit(200);
  app.Host.Files["game.config"] = config.SerializeAsString();
  const auto missing = app.Resources().LoadConfiguration<std::string>("absent", "txt");
  ScreenUtils::SetOptimizedResolution();
  EXPECT_EQ(CurrentScreen().Size().x, 1600);
  EXPECT_THROW(GetDocument<core::GameConfig>(), std::logic_error);

  ASSERT_TRUE(app.LoadContent());
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("Master item 'absent.txt' not found.")));
  EXPECT_FALSE(missing->IsFinished());
  EXPECT_EQ(CurrentScreen().Size().x, 800);
  EXPECT_EQ(app.Resources().LoadConfiguration<core::GameConfig>(),
            app.Resources().LoadConfiguration<core::GameConfig>());
  EXPECT_EQ(GetDocument<core::GameConfig>()->mindpilimit(), 200);
  EXPECT_THROW(app.Resources().LoadConfiguration<std::string>("game", "config"), std::logic_error);
  EXPECT_THAT([&] { app.Resources().LoadConfiguration<ResourceAsset>(); },
              ThrowsMessage<std::invalid_argument>(HasSubstr("Cannot find configuration of type: ResourceAsset")));
}

TEST(ResourceManager, FindsAssetsByTagsAndQualityInBundlesAndAmongThePackagedOnes) {
  ContentApp app({{"ui/plain.txt", "plain"}, {"ui/fine.txt", "fine"}});
  const auto pack = [&](const char* name, const char* text) {
    const auto file = app.Folder().Write(name, text);
    return PackBundle({{name, {file, 0, std::filesystem::file_size(file)}}});
  };
  ResourceManager catalogue;
  ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(R"(
      items { UID: "crown"
        variations { LODs {url: "Assets/Resources/ui/plain.png"} LODs {url: "Assets/Resources/ui/fine.txt" qualityLevel: 1} }
        variations { ID: "debug,beta" LODs {url: "Assets/Bundles/x/beta.txt" bundleID: "beta" qualityLevel: 7} } }
      items { UID: "lost" variations { LODs {url: "Assets/Resources/lost.txt"} } }
      bundles { ID: "beta" url: "beta.engine3d" dependencies: "base" }
      bundles { ID: "base" url: "base.engine3d" })",
                                                            &catalogue));
  app.Host.Files = {{"resources.config", catalogue.SerializeAsString()},
                    {"Desktop/beta.engine3d", pack("beta.txt", "beta")},
                    {"Desktop/base.engine3d", pack("base.txt", "base")}};
  Ref<TextAsset> result;
  // Nobody keeps the request.
  const auto ask = [&](bool isAsync) {
    app.Resources().LoadAsset<TextAsset>("crown", isAsync)->Finished(&app, [&](const Ref<TextAsset>& asset) {
      result = asset;
    });
  };
  ask(false);
  ASSERT_TRUE(app.LoadContent());
  app.Frames(2);
  EXPECT_EQ(result->Text, "fine");

  const std::pair<AssetPreferences, std::string> rows[] = {
      {{{"debug"}, 0}, "plain"}, {{{}, 2}, "fine"}, {{{"beta", "debug"}, 1}, "beta"}};
  for (const auto& [preferences, text] : rows) {
    app->Global<AssetPreferences>() = preferences;
    ask(true);
    app.Frames(2);
    EXPECT_EQ(result->Text, text);
  }

  EXPECT_THAT([&] { app.Resources().LoadAsset<TextAsset>("nothing"); },
              ThrowsMessage<std::runtime_error>(HasSubstr("Asset 'nothing' not found in resource manager.")));
  app.Resources().LoadAsset<TextAsset>("lost");
  app.Frames(2);
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("Asset 'lost' is null.")));

  ask(true);
  Services::ResetAll();
  app.Frames(2);
  EXPECT_FALSE(result);
}

}  // namespace
}  // namespace game
