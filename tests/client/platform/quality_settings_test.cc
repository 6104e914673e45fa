#include "client/platform/settings/quality_settings.h"

#include <google/protobuf/text_format.h>

#include "client/platform/settings/battery_saving_setting.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/game_settings_initializer.h"
#include "client/platform/settings/settings_slider.h"
#include "engine/graphics/graphics.h"
#include "engine/models/live_shadows.h"
#include "engine/widgets/slider.h"
#include "tests/client/platform/platform_app.h"

namespace game {
namespace {

using testing::ElementsAre;

/// Resolution, frame rate, models, post effects, shaders, shadows.
std::vector<int> QualitySteps() {
  std::vector<int> steps;
  for (const IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>())
    steps.push_back(setting->CurrentStep());
  return steps;
}

template <class Setting>
void Choose(int step) {
  GameSettings::Get<Setting>().SetCurrentStep(step);
  GameSettings::Get<Setting>().Apply();
}

void InitializeSettings() { SceneObject::Create("Boot")->AddComponent<GameSettingsInitializer>()->Initialize(); }

TEST(QualitySettings, TakeEffectInTheEngine) {
  PlatformApp app;
  int postEffectChanges = 0;
  GameSettings::Get<PostEffectsSetting>().QualityChanged.Subscribe(&app, [&] { ++postEffectChanges; });
  InitializeSettings();
  const Properties& globals = Graphics::Current().Globals();
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 60);
  EXPECT_TRUE(globals.HasKeyword("MAXIMUM_QUALITY"));

  GameSettings::Get<QualitySetting>().ApplyQuality(0);
  EXPECT_EQ(CurrentScreen().Size(), PixelSize(790, 445));
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 30);
  EXPECT_EQ(app->Global<AssetPreferences>().ModelQuality, 0);
  EXPECT_FALSE(GameSettings::Get<PostEffectsSetting>().PostEffectsEnabled());
  EXPECT_EQ(postEffectChanges, 2);
  EXPECT_TRUE(globals.HasKeyword("LOW_QUALITY"));
  EXPECT_FALSE(globals.HasKeyword("MAXIMUM_QUALITY"));
  EXPECT_FALSE(ShadowQuality::Current().IsOn);

  GameSettings::Get<QualitySetting>().ApplyQuality(2);
  EXPECT_EQ(CurrentScreen().Size(), PixelSize(1280, 720));
  EXPECT_TRUE(ShadowQuality::Current().IsOn);
}

TEST(QualitySettings, LowModelQualityDrawsTheCoarseMesh) {
  PlatformApp app({{"ball.model", "parts:\n  - {ball: [1, 1, 1], color: '#FFFFFF'}"},
                   {"scene.yaml",
                    "/Eye:\n  Transform: {position: [0, 0, -5]}\n  Camera: {}\n/Ball:\n  ModelRenderer: {model: "
                    "ball.model, detail: Fine}"}},
                  {}, Draws::ForPictures);
  app.Spawn("scene.yaml");
  const auto countTriangles = [&] {
    const int64_t before = Graphics::Current().Counted().Triangles;
    app.TakePicture();
    return Graphics::Current().Counted().Triangles - before;
  };
  const int64_t fine = countTriangles();
  Choose<ModelQualitySetting>(0);
  EXPECT_LT(countTriangles(), fine);
}

TEST(QualitySettings, LargeScreensGetFewerPixelsForEachInch) {
  const std::pair<int, std::vector<int>> rows[] = {{3, {220, 247, 273, 300, 500}}, {8, {120, 153, 187, 220, 500}}};
  for (const auto& row : rows) {
    const int inches = row.first;
    PlatformApp app({}, [&](AppOptions& options) {
      options.Device.Facts.Platform = Platform::Ios;
      options.Screen = {{500 * inches, 1000}, 500};
    });
    for (int step = 0; step <= 4; ++step) {
      Choose<DpiSetting>(step);
      EXPECT_EQ(CurrentScreen().Size().x, row.second[static_cast<size_t>(step)] * inches) << step;
    }
  }
}

TEST(DeviceProfile, IsTheFirstOverrideThatContainsTheModel) {
  const TestApp app;
  core::DeviceQualityProfiles profiles;
  ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(
      R"(androidDefault {dpi: DpiHigh} overrides {dpi: DpiLow devices: ["A", "Pad 2 of 2015"]}
         overrides {dpi: DpiPoor devices: ["Pad 2", "Pad 3"]})",
      &profiles));
  const std::pair<const char*, core::DpiQualityType> rows[] = {{"Pad 2", core::DpiLow},
                                                               {"Pad 3", core::DpiPoor},
                                                               {"Pad 3 Pro", core::DpiHigh},
                                                               {"pad", core::DpiHigh},
                                                               {"", core::DpiHigh}};
  for (const auto& [model, dpi] : rows)
    EXPECT_EQ(GameSettingsInitializer::GetProfile(profiles, model).dpi(), dpi) << model;
}

TEST(DeviceProfile, SetsDefaultsAndKeepsThePlayersChoices) {
  PlatformApp app({}, OnPlatform(Platform::Android));
  Choose<ShadowSetting>(0);
  InitializeSettings();
  EXPECT_THAT(QualitySteps(), ElementsAre(2, 1, 1, 0, 2, 0));
  EXPECT_TRUE(GameSettings::Get<DpiSetting>().UseDefaultSetting());
}

TEST(DeviceProfile, IsBetterOnIosUnlessTheModelHasItsOwn) {
  PlatformApp app({}, OnPlatform(Platform::Ios));
  InitializeSettings();
  EXPECT_THAT(QualitySteps(), ElementsAre(3, 2, 1, 1, 3, 2));
}

TEST(DeviceProfile, IsOneOfTheOverallQualities) {
  PlatformApp app({}, OnPlatform(Platform::Android));
  InitializeSettings();
  const std::vector<int> defaults = QualitySteps();
  QualitySetting& overall = GameSettings::Get<QualitySetting>();
  EXPECT_EQ(overall.CurrentStep(), 1);
  overall.ApplyQuality(2);
  EXPECT_NE(QualitySteps(), defaults);
  overall.ApplyQuality(1);
  EXPECT_EQ(QualitySteps(), defaults);
}

TEST(DeviceProfile, IsCheapForASoftwareRenderer) {
  PlatformApp app({}, {}, Draws::ForPictures);
  if (GameSettingsInitializer::GetModelName() == "Desktop") GTEST_SKIP() << "This machine has a graphics processor.";
  InitializeSettings();
  EXPECT_THAT(QualitySteps(), ElementsAre(4, 1, 1, 0, 3, 0));
}

TEST(BatterySaving, GivesThePlayersStepsBack) {
  PlatformApp app;
  InitializeSettings();
  Choose<ShadowSetting>(1);
  const std::vector<int> own = QualitySteps();
  const std::vector<int> frugal = {1, 0, 0, 0, 1, 0};
  bool& isSystemSaving = app.StandIns().System.PowerSaving;

  Choose<BatterySavingSetting>(0);
  EXPECT_EQ(QualitySteps(), frugal);
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 20);
  isSystemSaving = true;
  app.PauseAndResume();
  Choose<BatterySavingSetting>(1);
  EXPECT_EQ(QualitySteps(), frugal);
  isSystemSaving = false;
  app.PauseAndResume();
  EXPECT_EQ(QualitySteps(), own);
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 60);

  // The system stops saving while the game isn't running.
  isSystemSaving = true;
  app.PauseAndResume();
  app.Restart();
  InitializeSettings();
  EXPECT_EQ(QualitySteps(), frugal);
  app.Restart();
  isSystemSaving = false;
  InitializeSettings();
  EXPECT_EQ(QualitySteps(), own);

  // They are given back only once.
  Choose<ShadowSetting>(0);
  app.Restart();
  InitializeSettings();
  EXPECT_EQ(GameSettings::Get<ShadowSetting>().CurrentStep(), 0);

  // A device that was saving before the game started keeps them, until the player wants to save too.
  isSystemSaving = true;
  app.Restart();
  InitializeSettings();
  EXPECT_NE(QualitySteps(), frugal);
  Choose<BatterySavingSetting>(0);
  EXPECT_EQ(QualitySteps(), frugal);
}

TEST(SettingsSliders, ChooseShowAndResetSteps) {
  PlatformApp app({{"screen.yaml", R"(
SendSettingsAnalytics: {}
/Dpi: {RectTransform: {}, Slider: {}, SettingsSlider: {setting: DpiSetting, inverse: true}}
/Rate: {RectTransform: {}, Slider: {}, SettingsSlider: {setting: FrameRateSetting, applyOnChange: false}, ApplySettingsOnDestroy: {}}
/Overall: {RectTransform: {}, Slider: {}, QualitySettingsSlider: {setting: QualitySetting}}
/Reset: {ResetToDefaultQuality: {}})"}},
                  OnPlatform(Platform::Android));
  InitializeSettings();
  const std::vector<int> defaults = QualitySteps();
  const Ref<SceneObject> screen = app.Spawn("screen.yaml");
  app.Frames(1);
  const auto slider = [&](const char* name) { return screen->FindChild(name)->GetComponent<Slider>(); };

  slider("Dpi")->SetValue(3);
  EXPECT_EQ(GameSettings::Get<DpiSetting>().CurrentStep(), 1);
  slider("Overall")->SetValue(2);
  EXPECT_EQ(slider("Dpi")->Value(), 0);
  screen->GetComponentInChildren<ResetToDefaultQuality>()->Reset();
  EXPECT_EQ(QualitySteps(), defaults);
  EXPECT_EQ(slider("Dpi")->Value(), 2);

  slider("Rate")->SetValue(0);
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 30);
  screen->DestroyImmediate();
  EXPECT_EQ(CurrentScreen().TargetFrameRate(), 20);
  ASSERT_EQ(app.Sent.size(), 1);
  EXPECT_EQ(app.Sent[0].Name, "settings_changed");
  EXPECT_THAT(app.Sent[0].Properties,
              testing::IsSupersetOf(
                  ReportProperties{{"device_model", "Test model"}, {"framerate_quality", "medium"}, {"audio", "on"}}));
}

TEST(SettingsSliders, ResetToTheDeviceAlsoWhileSavingTheBattery) {
  PlatformApp app({{"screen.yaml", R"(
/Rate: {RectTransform: {}, Slider: {}, SettingsSlider: {setting: FrameRateSetting}}
/Battery: {RectTransform: {}, Slider: {}, SettingsSlider: {setting: BatterySavingSetting}}
/Reset: {ResetToDefaultQuality: {}})"}},
                  OnPlatform(Platform::Android));
  InitializeSettings();
  const std::vector<int> defaults = QualitySteps();
  Choose<FrameRateSetting>(0);
  Choose<BatterySavingSetting>(0);
  const Ref<SceneObject> screen = app.Spawn("screen.yaml");
  app.Frames(1);
  screen->GetComponentInChildren<ResetToDefaultQuality>()->Reset();
  EXPECT_EQ(QualitySteps(), defaults);
}

TEST(SettingsSliders, RefuseAnUnknownSetting) {
  PlatformApp app({{"screen.yaml", "SettingsSlider: {setting: Gamma}"}});
  EXPECT_THAT([&] { app.Spawn("screen.yaml"); }, testing::ThrowsMessage<std::exception>(testing::HasSubstr("Gamma")));
}

TEST(ShadowDistance, LastsWhileItIsEnabled) {
  PlatformApp app({{"far.yaml", "ShadowDistance: {shadowDistance: 35}"}});
  const Ref<SceneObject> far = app.Spawn("far.yaml");
  EXPECT_EQ(ShadowQuality::Current().Distance, 35);
  far->SetActive(false);
  EXPECT_EQ(ShadowQuality::Current().Distance, 20);
}

}  // namespace
}  // namespace game
