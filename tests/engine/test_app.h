#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/app/app.h"
#include "engine/assets/asset_build.h"
#include "engine/scene/instantiate.h"
#include "tests/temporary_folder.h"

namespace game {

/// Assets by name, with their text.
using AssetFiles = std::initializer_list<std::pair<std::string, std::string>>;

/// A client in a temporary folder. It is the current one from its construction on, unless a later one is. An error in
/// its log fails the test, unless the test takes it.
class TestApp : public Object {
 public:
  using Setup = std::function<void(AppOptions& options)>;

  explicit TestApp(AssetFiles assets = {}, const Setup& setup = {})
      : app_(MakeOptions(assets, setup)), scope_(std::in_place, app_) {
    app_.SetPrintsLog(false);
    app_.LogReceived.Subscribe(this, [this](LogType type, const std::string& text) {
      if (type != LogType::Log && type != LogType::Warning) errors_.push_back(text);
    });
  }
  ~TestApp() override {
    app_.Quit();
    app_.Frame(0);
    EXPECT_THAT(errors_, testing::IsEmpty());
  }

  App* operator->() { return &app_; }
  App& operator*() { return app_; }
  const TemporaryFolder& Folder() const { return folder_; }

  /// For clients that don't end in the reverse order of their start. Call it before another client is made.
  void StopBeingCurrent() { scope_.reset(); }

  void Frames(int count, double secondsEach = Clock::FIXED_STEP) {
    for (int i = 0; i < count; ++i) app_.Frame(secondsEach);
  }
  Ref<SceneObject> Spawn(const std::string& asset, SceneObject* parent = nullptr) {
    return Instantiate(*app_.GetAssets().Load<SceneObject>(asset), parent);
  }
  std::vector<std::string> TakeErrors() { return std::exchange(errors_, {}); }

 private:
  AppOptions MakeOptions(AssetFiles assets, const Setup& setup) const {
    for (const auto& [name, text] : assets) folder_.Write("sources/" + name, text);
    AppOptions options;
    options.Device = DeviceOptions::InFolder(folder_.Path(), folder_.Path() / "packaged");
    if (setup) setup(options);
    EXPECT_THAT(BuildAssets(folder_.Path() / "sources", folder_.Path() / "packaged/assets", options.Classes),
                testing::IsEmpty());
    return options;
  }

  TemporaryFolder folder_;
  std::vector<std::string> errors_;
  App app_;
  std::optional<App::Scope> scope_;
};

}  // namespace game
