
#include "client/content/resource_catalogue.h"

#include "base/files.h"
#include "client/content/json_document.h"
#include "tests/client/content/content_host.h"

namespace game {
namespace {

struct Greeting {
  std::string Text;
};
void from_json(const nlohmann::json& json, Greeting& greeting) { json.at("text").get_to(greeting.Text); }

ResourceManagerItem MakeItemAt(const std::string& url) {
  ResourceAsset variation;
  variation.add_lods()->set_url(url);
  return MakeResourceManagerItem(variation);
}

TEST(ResourceCatalogue, FindsTheLaterOfTwoItemsWithOneUid) {
  const auto document = std::make_shared<ResourceManager>();
  for (const char* url : {"Assets/Bundles/units/knight.yaml", "Assets/Resources/crown.svg"})
    *document->add_items() = MakeItemAt(url);
  EXPECT_EQ(document->items(0).id(), "units/knight.yaml");
  EXPECT_NE(document->items(0).uid(), document->items(1).uid());
  document->mutable_items(1)->set_uid(document->items(0).uid());
  EXPECT_EQ(ResourceCatalogue(document).GetResource(document->items(0).uid())->id(), "crown.svg");
}

TEST(ResourceManagerService, ReadsDocumentsInJson) {
  ContentApp app;
  app.Host.Files = {{"good.json", R"({"text": "hello"})"}, {"bad.json", R"({"text": 1})"}};
  ASSERT_TRUE(app.LoadContent());
  EXPECT_EQ(app.Resources().LoadConfiguration<Greeting>("good", "json")->GetAsset()->Text, "hello");
  EXPECT_THROW(app.Resources().LoadConfiguration<Greeting>("bad", "json"), std::runtime_error);
}

TEST(ResourceManagerService, ServesEveryRequestForOneAsset) {
  ContentApp app({{"graphic.yaml", "tag: Graphic"}, {"test.yaml", "ResourceManagerLoadTest: {}"}});
  ResourceManager catalogue;
  *catalogue.add_items() = MakeItemAt("Assets/Resources/graphic.yaml");
  catalogue.mutable_items(0)->set_uid("DebugGraphic");
  app.Host.Files = {{"resources.config", catalogue.SerializeAsString()}};
  app.Spawn("test.yaml");
  ASSERT_TRUE(app.LoadContent());
  app.Frames(30, 0.1);
  EXPECT_EQ(std::ranges::count(CurrentScene().Roots(), "Graphic", &SceneObject::Tag), 4);
}

TEST(ContentLoader, ClearsItsWayAndOtherwiseSaysThatItCantStoreFiles) {
  ContentApp app;
  app.Host.Files = {{"a.txt", "aaaa"}};
  const auto cache = GetContentCacheFolder();
  const auto obstruct = [](const std::filesystem::path& place) {
    std::filesystem::remove_all(place);
    std::filesystem::create_directories(place / "folder");
  };
  const std::function<void()> obstacles[] = {
      [&] { ReplaceFile(cache, "a file in place of the folder"); },
      [&] { obstruct(cache / "master.config"); },
      [&] { obstruct(cache / "a.txt"); },
      [&] {
        std::filesystem::remove(cache / "a.txt");
        obstruct(cache / "a.txt.part");
      },
  };
  for (const auto& obstacle : obstacles) {
    obstacle();
    Services::ResetAll();
    EXPECT_TRUE(app.LoadContent());
  }

  std::filesystem::remove_all(cache.parent_path());
  ReplaceFile(cache.parent_path(), "a file in place of the folder above");
  Services::ResetAll();
  EXPECT_FALSE(app.LoadContent());
  EXPECT_THAT(app.Progress, testing::Contains(LoadProgress{.IsStorageFailing = true}));
  std::filesystem::remove(cache.parent_path());
  EXPECT_TRUE(app.LoadContent());
}

}  // namespace
}  // namespace game
