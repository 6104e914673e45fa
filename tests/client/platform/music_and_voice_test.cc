
#include "client/platform/audio/mixer_provider_initializer.h"
#include "client/platform/audio/music_interruptor_service.h"
#include "client/platform/audio/music_manager.h"
#include "client/platform/audio/story_audio.h"
#include "client/platform/settings/audio_setting.h"
#include "client/platform/settings/game_settings.h"
#include "engine/audio/audio_mixer.h"
#include "tests/client/platform/platform_app.h"

namespace game {
namespace {

using State = AudioPlayer::Session::State;

class MusicAndVoice : public testing::Test {
 protected:
  MusicAndVoice() { main_ = app_.Spawn("main.yaml"); }

  Ref<AudioAsset> LoadSound(const char* name) { return app_->GetAssets().Load<AudioAsset>(name); }

  bool isOtherAudioPlaying_ = false;
  PlatformApp app_{{{"main.yaml", R"(
AudioManager: {mixer: sounds/mixer.yaml}
VoiceManager: {}
MixerProviderInitializer: {channelProvider: sounds/mixer_provider.yaml})"},
                    {"menu.yaml", "MusicPlayer: {music: sounds/music/menu.yaml}"},
                    {"story.yaml", R"(
StoryMusicPlayer: {ambientTracks: [sounds/ui/reward.yaml]}
StoryNarrativeVoicePlayer: {narrativeVoices: [sounds/ui/reward.yaml, sounds/ui/error.yaml]})"}},
                   [this](AppOptions& options) {
                     options.Factories.Add<MusicInterruptorService>([this] {
                       return MakeOwned<MusicInterruptorService>([this] { return isOtherAudioPlaying_; });
                     });
                   }};
  Ref<SceneObject> main_;
};

TEST_F(MusicAndVoice, AStoryInterruptsTheMusicAndBringsItBack) {
  const Ref<AudioAsset> menu = LoadSound("sounds/music/menu.yaml");
  const AudioSession first = MusicManager::PlayMusic(menu);
  app_.Spawn("menu.yaml");
  app_.Frames(50, 0.1);
  EXPECT_EQ(MusicManager::PlayMusic(menu), first);

  const Ref<SceneObject> story = app_.Spawn("story.yaml");
  app_.Frames(3, 0.1);
  EXPECT_FALSE(MusicManager::CurrentMusicAsset());
  EXPECT_EQ(first->GetState(), State::PLAYING);
  for (const int index : {0, 1, -1}) story->GetComponent<StoryMusicPlayer>()->PlayStoryMusic(index);
  app_.Frames(12, 0.1);
  EXPECT_EQ(first->GetState(), State::FINISHED);
  EXPECT_EQ(MusicManager::CurrentMusicAsset(), LoadSound("sounds/ui/reward.yaml"));

  story->DestroyImmediate();
  EXPECT_EQ(MusicManager::CurrentMusicAsset(), menu);
  const AudioSession again = MusicManager::PlayMusic(menu);
  MusicManager::StopMusic();
  app_.Frames(1);
  EXPECT_EQ(again->GetState(), State::FINISHED);
}

TEST_F(MusicAndVoice, LinesTakeTurns) {
  using enum VoiceManager::Status;
  const auto narrator = app_.Spawn("story.yaml")->GetComponent<StoryNarrativeVoicePlayer>();
  narrator->PlayNarrativeVoiceOver(0);
  const auto withdrawn = VoiceManager::PlayVoice(LoadSound("sounds/ui/reward.yaml"));
  const auto other = VoiceManager::PlayVoice(LoadSound("sounds/ui/reward.yaml"));
  VoiceManager::RemoveVoice(withdrawn);
  app_.Frames(3);
  EXPECT_TRUE(narrator->IsPlaying());
  EXPECT_EQ(other->Status, QUEUE);

  narrator->PlayNarrativeVoiceOver(1);
  app_.Frames(1);
  EXPECT_EQ(other->Status, PLAYING);
  for (int i = 0; i < 500 && !narrator->IsPlaying(); ++i) app_.Frames(1);
  EXPECT_TRUE(narrator->IsPlaying());
  EXPECT_EQ(other->Status, FINISHED);
  EXPECT_EQ(withdrawn->Status, QUEUE);
}

TEST_F(MusicAndVoice, OtherAudioSilencesTheMusicUnlessThePlayerHasChosen) {
  const Ref<AudioMixer> mixer = app_->GetAssets().Load<AudioMixer>("sounds/mixer.yaml");
  const auto isHeard = [&](bool isOtherAudioPlaying) {
    isOtherAudioPlaying_ = isOtherAudioPlaying;
    app_.Frames(3, 1);
    return mixer->GetGain(mixer->FindGroup("Background").value()) > 0;
  };
  main_->GetComponent<MixerProviderInitializer>()->Initialize();
  EXPECT_FALSE(isHeard(true));
  EXPECT_TRUE(isHeard(false));

  GameSettings::Get<AudioSetting>().SetCurrentStep(1);
  GameSettings::Apply();
  EXPECT_FALSE(isHeard(true));
  EXPECT_FALSE(isHeard(false));
}

TEST_F(MusicAndVoice, AMissingMixerProviderIsLogged) {
  SceneObject::Create("Boot")->AddComponent<MixerProviderInitializer>()->Initialize();
  EXPECT_THAT(app_.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Cannot load SoundChannelProvider")));
}

}  // namespace
}  // namespace game
