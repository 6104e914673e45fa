#include "client/platform/settings/audio_setting.h"

#include <gmock/gmock.h>

#include "engine/audio/audio_manager.h"
#include "tests/engine/test_app.h"
#include "tests/project_folders.h"

namespace game {
namespace {

TEST(GameSettings, FollowTheDefaultUntilAnotherStepIsChosen) {
  TestApp app;
  SettingsStore& stored = app->GetDevice().Settings();
  AudioSetting setting;
  EXPECT_EQ(setting.CurrentStep(), 2);
  setting.SetDefaultSetting(1);
  EXPECT_EQ(stored.GetInt("AudioSetting_default"), 1);
  EXPECT_EQ(setting.CurrentStep(), 1);

  setting.SetCurrentStep(2);
  setting.SetUseDefaultSetting(false);
  EXPECT_EQ(stored.GetInt("AudioSetting"), 2);
  EXPECT_FALSE(setting.UseDefaultSetting());
  setting.SetCurrentStep(1);
  EXPECT_TRUE(setting.UseDefaultSetting());

  stored.SetInt("AudioSetting", 99);
  EXPECT_EQ(setting.CurrentStep(), 2);
  setting.SetUseDefaultSetting(true);
  EXPECT_EQ(setting.CurrentStep(), 1);
}

TEST(AudioSetting, SwitchesTheGamesMixerWithoutTouchingThePlayersVolumes) {
  TestApp app({{"main.yaml", "AudioManager: {mixer: sounds/mixer.yaml}"}},
              [](AppOptions& options) { options.MoreAssets = {BuildFolder() / "content/assets"}; });
  app.Spawn("main.yaml");
  AudioManager::SetMusicVolume(0.75f);  // -20 dB
  const Ref<MasterMixerProvider> provider = app->GetAssets().Load<MasterMixerProvider>("sounds/mixer_provider.yaml");
  const auto expect = [&](const AudioSetting& setting, const char* value, float effects, float music) {
    const AudioMixer& mixer = *provider->MasterMixer;
    EXPECT_EQ(setting.AnalyticsValue(), value);
    EXPECT_FLOAT_EQ(mixer.GetGain(mixer.FindGroup("Interface").value()), effects) << value;
    EXPECT_FLOAT_EQ(mixer.GetGain(mixer.FindGroup("Background").value()), music) << value;
  };

  AudioSetting setting;
  setting.SetCurrentStep(0);
  setting.Apply();  // there is no provider yet
  setting.SetProvider(provider);
  expect(setting, "off", 0, 0);
  setting.SetCurrentStep(1);
  setting.Apply();
  expect(setting, "sfx", 1, 0);
  setting.SetCurrentStep(2);
  setting.Apply();
  expect(setting, "on", 1, 0.1f);
}

}  // namespace
}  // namespace game
