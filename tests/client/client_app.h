#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/files.h"
#include "client/app/client_content.h"
#include "client/app/client_setup.h"
#include "client/flow/flow_source.h"
#include "client/flow/flow_starter.h"
#include "client/flow/registries.h"
#include "tests/client/content/content_host.h"
#include "tests/client/text_check.h"
#include "tests/engine/screen_app.h"

namespace game {

struct ClientAppOptions {
  PixelSize Size = {1280, 720};
  Draws Drawing = Draws::ForPictures;
  /// For the test's own classes, services and flow behaviours.
  std::function<void(const Registries&)> Register = {};
  /// Comes last, so it can replace anything.
  TestApp::Setup Setup = {};
  /// For an `OnlineClient`: whether the server takes its player for a tester.
  bool IsTester = false;
  /// Whether the built content is loaded at once, without a server.
  bool LoadsContent = true;
};

/// A `ScreenApp` with all classes and services of the client, the game's and the gallery's assets, and their texts.
class ClientApp : public ScreenApp {
 public:
  explicit ClientApp(AssetFiles assets = {}, const ClientAppOptions& client = {})
      : ScreenApp(assets, client.Size, client.Drawing, [&](AppOptions& options) {
          SetUpClient(options, client.Register);
          options.MoreAssets.push_back(BuildFolder() / "tests/client/assets");
          options.Device.Replacements.Http = std::make_shared<MemoryContentHost>();
          if (client.Setup) client.Setup(options);
        }) {
    ImportTranslations(BuildFolder() / "content/localization.csv");
    for (const auto& file : ListFiles(SourceFolder() / "tests/client/translations")) ImportTranslations(file);
    if (client.LoadsContent) LoadContent();
  }

  /// Runs the layer "test" of this source, whose input is "Main-Start". It can push the game's own layers.
  FlowLayer& StartFlow(const std::string& yaml) {
    std::vector<YamlNode> sources = LoadFlowSources(SourceFolder() / "content/flow");
    sources.push_back(ParseYaml(yaml, "test flow"));
    BuiltFlow flow = BuildFlow(sources, Services::Get<FlowBehaviourFactory>(), nullptr);
    starter_ = SceneObject::Create("Flow")->AddComponent<FlowStarter>();
    starter_->StartingLayerID = "test";
    starter_->Run(std::make_shared<::FlowDefinition>(std::move(flow.Definition)));
    return *Flow().Layers().back();
  }

  /// A picture with a name shows a screen as players see it, so its texts are checked too.
  Picture TakePicture(const std::string& name = "") {
    const Picture picture = ScreenApp::TakePicture(name);
    if (!name.empty()) {
      EXPECT_THAT(FindTextProblems(**this), testing::IsEmpty()) << "in the picture " << name;
    }
    return picture;
  }

  /// The one that `StartFlow` started.
  FlowRuntime& Flow() const { return *starter_->Runtime(); }

  /// For a client that was started without it.
  void LoadContent() {
    auto& host = dynamic_cast<MemoryContentHost&>((*this)->GetDevice().Http());
    for (const auto& file : std::filesystem::directory_iterator(BuildFolder() / "content")) {
      const std::filesystem::path name = file.path().filename();
      const bool isContent = name.extension() == ".config" || name.extension() == ".csv";
      if (isContent && name != MANIFEST_FILE) host.Files[name] = ReadFile(file);
    }
    host.Files["resources.config"] = MakeCatalogue((*this)->GetAssets());

    // The same content comes with the application, so that only the manifest is fetched.
    const std::filesystem::path packaged = (*this)->GetDevice().Folders().Packaged;
    std::filesystem::create_directories(packaged);
    for (const auto& [name, bytes] : host.Files) WriteFile(packaged / name, bytes);
    WriteFile(packaged / MANIFEST_FILE, host.Manifest());

    ResourceManagerService& resources = Services::Get<ResourceManagerService>();
    resources.Load(std::string(MemoryContentHost::ROOT).append(MANIFEST_FILE), this, [] {});
    for (int i = 0; i < 100 && !resources.MasterLoaded(); ++i) Frames(1);
    EXPECT_TRUE(resources.MasterLoaded());
  }

 private:
  void ImportTranslations(const std::filesystem::path& file) {
    (*this)->GetTranslations().ImportCsv(ReadFile(file), file.string());
  }

  Ref<FlowStarter> starter_;
};

}  // namespace game
