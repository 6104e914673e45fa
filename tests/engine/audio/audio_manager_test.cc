/*
 * Checks the audio manager and the components that play through it, mostly by the sessions it
 * hands out and partly by the sound that is mixed. A fixture opens an app, then spawns the one
 * manager that the static calls reach. Calls such as Play and Loop return a session, whose player
 * comes from a pool and goes back when the sound ends. Time moves only with frames, and fifty of
 * them make a second.
 */
#include "engine/audio/audio_manager.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/audio/managed_audio_listener.h"
#include "engine/audio/sound_effect.h"
#include "engine/audio/ui_audio.h"
#include "tests/engine/audio/audio_app.h"

namespace game {
namespace {

using SessionState = AudioPlayer::Session::State;

// The order of the members matters: main_ is spawned from app_, so app_ must be declared first.
// The manager is thus there before a test begins, and goes before the app does.
class AudioManagerTest : public testing::Test {
 protected:
  Ref<AudioAsset> Sound(const std::string& name) { return app_.Load<AudioAsset>(name + ".yaml"); }
  // The session must still have its player. A finished one has none, and this would follow a null
  // reference.
  static AudioSource& SourceOf(const AudioSession& session) { return *session->Player()->GetComponent<AudioSource>(); }
  size_t CountPlayers(Inactive inactive) const { return main_->GetComponentsInChildren<AudioPlayer>(inactive).size(); }

  // The level of music.yaml recurs below: the tone peaks at -20 dB, its group takes 10 and the
  // volume of 0.5 takes 6, which makes -36. The tone lasts one second. The tap has two variants,
  // so varied.yaml offers three clips to choose from.
  AudioApp app_{{
      {"tone.sound", "{wave: sine, pitch: 1000, loop: 1, stereo: true, loudness: -20}"},
      {"tap.sound", "{wave: wood, decay: 0.1, variants: 2}"},
      {"mixer.yaml", R"(
AudioMixer:
  groups:
    Master: {parameters: {MasterVolume: 0}}
    Music: {parent: Master, parameters: {MusicVolume: -10}}
    Effects: {parent: Master, parameters: {EffectsVolume: -80}}
)"},
      {"main.yaml", "AudioManager: {mixer: mixer.yaml}"},
      {"music.yaml", "AudioAsset: {clips: [tone.sound], channel: 'mixer.yaml:Music', volume: 0.5}"},
      {"resumed.yaml", "AudioAsset: {clips: [tone.sound], resumePlayingFromLastPosition: true}"},
      {"points.yaml", "{use: resumed.yaml, AudioAsset: {randomStartingPoints: [0.25, 0.5, 7]}}"},
      {"varied.yaml", "AudioAsset: {clips: [tap.sound, tone.sound], minPitch: 0.8, maxPitch: 0.9, priority: 7}"},
      {"empty.yaml", "AudioAsset: {}"},
      {"cooldown.yaml", "CooldownGroup: {TriggerCount: 2}"},
      {"sword.yaml", "AudioAsset: {clips: [tap.sound], cooldown: cooldown.yaml}"},
      {"axe.yaml", "use: sword.yaml"},
      {"effect.yaml",
       "{SoundEffect: {soundEffect: music.yaml, playOnDestroy: true}, UIAudio: {clickAudio: music.yaml}}"},
  }};
  Ref<SceneObject> main_ = app_.Spawn("main.yaml");
};

TEST_F(AudioManagerTest, GrowsItsPoolAndGetsAllPlayersBack) {
  std::vector<AudioSession> sessions;
  for (int i = 0; i < 51; ++i) sessions.push_back(AudioManager::Play(Sound("music")));
  EXPECT_EQ(sessions.back()->Player()->Owner().Path(), main_->Name() + "/AudioPlayers/AudioPlayer-51");
  // The tone lasts 50 frames, so after 49 it still plays and one more ends it.
  app_.Frames(49);
  EXPECT_EQ(sessions[0]->GetState(), SessionState::PLAYING);
  app_.Frames(1);
  EXPECT_EQ(sessions[0]->GetState(), SessionState::FINISHED);
  EXPECT_FALSE(sessions[0]->Player());
  EXPECT_EQ(CountPlayers(Inactive::Skip), 0u);
  for (int i = 0; i < 51; ++i) AudioManager::Play(Sound("music"));
  // The second round finds all its players in the pool. Inactive ones are counted too, so a single
  // new player would show as 52.
  EXPECT_EQ(CountPlayers(Inactive::Include), 51u);
}

TEST_F(AudioManagerTest, PicksAmongAllVariantsButNeverTheSameTwice) {
  const Ref<AudioAsset> asset = Sound("varied");
  std::set<int> played;
  for (int i = 0; i < 30; ++i) {
    const int last = asset->LastPlayedClip;
    const AudioSource& source = SourceOf(AudioManager::Play(asset));
    EXPECT_NE(asset->LastPlayedClip, last);
    // The pitch lies between 0.8 and 0.9. The tolerance is a little over 0.05 to allow for
    // rounding at the ends.
    EXPECT_NEAR(source.Pitch(), 0.85, 0.0501);
    EXPECT_EQ(source.Priority(), 7);
    played.insert(asset->LastPlayedClip);
  }
  EXPECT_THAT(played, testing::ElementsAre(0, 1, 2));
  // The index counts variants across the clips: 0 and 1 are the two taps, 2 is the tone, and 3 is
  // out of range.
  EXPECT_EQ(SourceOf(AudioManager::Play(asset, nullptr, 2)).Clip()->Name(), "tone.sound");
  EXPECT_THROW(AudioManager::Play(asset, nullptr, 3), std::out_of_range);
  // 30 random picks and one by index. The call that threw must not have taken a player from the
  // pool.
  EXPECT_EQ(CountPlayers(Inactive::Skip), 31u);
}

TEST_F(AudioManagerTest, FinishesAtOnceWhatCannotBePlayed) {
  Time().SetTimeScale(0);
  EXPECT_EQ(AudioManager::Play(Sound("sword"))->GetState(), SessionState::PLAYING);
  // axe.yaml takes its cooldown group from sword.yaml, so the two share its count of 2, and this
  // call uses it up.
  EXPECT_EQ(AudioManager::Play(Sound("axe"))->GetState(), SessionState::PLAYING);
  app_.Frames(24);
  // A sound on cooldown, one without clips and no asset at all are treated alike: the caller gets
  // a finished session, not null.
  for (const Ref<AudioAsset>& asset : {Sound("sword"), Sound("empty"), Ref<AudioAsset>()}) {
    const AudioSession session = AudioManager::Loop(asset, nullptr, -1, 1);
    EXPECT_EQ(session->GetState(), SessionState::FINISHED);
    EXPECT_FALSE(session->Player());
  }
  EXPECT_EQ(CountPlayers(Inactive::Skip), 0u);
  // The cooldown runs in real time, as the time scale is 0. It still holds after 24 frames, or
  // 0.48 s, and is over after 25. The refused loop in between didn't start it anew.
  app_.Frames(1);
  EXPECT_FALSE(SourceOf(AudioManager::Play(Sound("axe"))).Loops());
}

TEST_F(AudioManagerTest, CooldownsCanFollowGameTimeAndBeSetByHand) {
  CooldownGroup& group = *app_.Load<CooldownGroup>("cooldown.yaml");
  group.UseRealTime = false;
  group.ActivateCooldown();
  Time().SetTimeScale(0);
  app_.Frames(50);
  EXPECT_FALSE(group.Test());
  group.Reset();
  // A count of 0 still lets one sound through before the cooldown begins.
  group.TriggerCount = 0;
  EXPECT_TRUE(group.Test());
  EXPECT_FALSE(group.Test());
}

TEST_F(AudioManagerTest, FollowsATransformUntilItIsDestroyed) {
  const Ref<SceneObject> unit = SceneObject::Create("Unit");
  const AudioSession following = AudioManager::Play(Sound("music"), &unit->GetTransform());
  const AudioSession fixed = AudioManager::Play(Sound("music"), Vector3(1, 2, 3));
  // Sounds with a place in the world are blended to 0.7, while those without one are heard flat.
  EXPECT_EQ(SourceOf(following).SpatialBlend(), 0.7f);
  EXPECT_EQ(SourceOf(AudioManager::Play(Sound("music"))).SpatialBlend(), 0);
  unit->GetTransform().SetPosition({5, 0, 0});
  unit->Destroy();
  app_.Frames(2);
  // The unit moved after the sound began and is destroyed by now. The player stays at the last
  // position it followed and plays on.
  EXPECT_EQ(following->Player()->GetTransform().Position(), Vector3(5, 0, 0));
  EXPECT_EQ(fixed->Player()->GetTransform().Position(), Vector3(1, 2, 3));
}

TEST_F(AudioManagerTest, FadesAtFullScaleInTheGivenRealTime) {
  Time().SetTimeScale(0);
  // The fade time is meant for the full scale from 0 to 1. Towards a volume of 0.5, a fade of 2
  // takes one second: half of that volume, -42 dB, is reached after 0.5 s and -36 dB after 1 s.
  const AudioSession session = AudioManager::Loop(Sound("music"), nullptr, -1, 2);
  const Recording rise = app_.Listen(1.5).Left;
  EXPECT_NEAR(rise.Part(0.51, 0.52).Peak(), -42, 0.3);
  EXPECT_NEAR(rise.Part(1.01, 1.02).Peak(), -36, 0.3);
  EXPECT_NEAR(rise.Peak(), -36, 0.2);

  session->Player()->StopLoop(2);
  EXPECT_NEAR(app_.Listen(0.96).Left.Part(0.51, 0.52).Peak(), -42, 0.3);
  // Fading out from 0.5 takes one second as well, so the session still plays after 0.96 s and is
  // finished after 1.08 s.
  EXPECT_EQ(session->GetState(), SessionState::PLAYING);
  EXPECT_LT(app_.Listen(0.12).Left.Part(0.08, 0.12).Peak(), INAUDIBLE);
  EXPECT_EQ(session->GetState(), SessionState::FINISHED);
}

TEST_F(AudioManagerTest, LeavesNoFadeForThePlayersNextSound) {
  const Ref<AudioPlayer> player = AudioManager::Loop(Sound("music"))->Player();
  player->StopLoop(1);
  // A second fade begins while the first is running, and Stop cuts both short. One left over would
  // pull down the next sound of this player, which is why it must be the same player again.
  player->StopLoop(1);
  player->Stop();
  app_.Frames(1);
  EXPECT_EQ(AudioManager::Loop(Sound("music"))->Player(), player);
  app_.Listen(1);
  EXPECT_NEAR(app_.SettledPeak(), -36, 0.2);
}

TEST_F(AudioManagerTest, ResumesWhereItStoppedUnlessThereAreStartingPoints) {
  const AudioSession first = AudioManager::Loop(Sound("resumed"));
  app_.Frames(10);
  first->Player()->StopLoop();
  // Ten frames are 0.2 s, and the next session goes on from there.
  EXPECT_NEAR(SourceOf(AudioManager::Play(Sound("resumed"))).SamplePosition(), 0.2 * SAMPLE_RATE, 1);

  const Ref<AudioAsset> points = Sound("points");
  points->ResumeFromSample = 100;
  std::set<int> starts;
  for (int i = 0; i < 30; ++i) starts.insert(SourceOf(AudioManager::Play(points)).SamplePosition());
  // Starting points win over the stored position of 100. The point 7 lies beyond the one-second
  // tone, and a start at 0 takes its place.
  EXPECT_THAT(starts, testing::ElementsAre(0, SAMPLE_RATE / 4, SAMPLE_RATE / 2));
}

TEST_F(AudioManagerTest, KeepsVolumesAcrossManagers) {
  const Ref<AudioMixer> mixer = app_.Load<AudioMixer>("mixer.yaml");
  SettingsStore& settings = app_->GetDevice().Settings();
  EXPECT_EQ(AudioManager::MusicVolume(), 1);
  EXPECT_EQ(AudioManager::EffectsVolume(), 0);
  AudioManager::SetMasterVolume(1.7f);
  EXPECT_EQ(settings.GetFloat("master_volume"), 1);
  AudioManager::SetMusicVolume(0.5f);
  // Volumes run evenly in decibels from -80 up to the value in the mixer's file. For music that is
  // -10, so 0.5 gives -45. For the master it is 0, so 0.25 gives -60 below.
  EXPECT_EQ(mixer->GetParameter("MusicVolume"), -45);

  main_->DestroyImmediate();
  // Without a manager the setter changes nothing and the getter returns 0, but the stored 0.5
  // remains for the next manager.
  AudioManager::SetMusicVolume(0.1f);
  EXPECT_EQ(AudioManager::MusicVolume(), 0);
  EXPECT_EQ(settings.GetFloat("music_volume"), 0.5f);
  settings.SetFloat("master_volume", 0.25f);
  app_.Spawn("main.yaml");
  EXPECT_EQ(mixer->GetParameter("MasterVolume"), -60);
  // The new manager must still count from -10. If it took the current -45 for the top of the
  // range, 0.5 would give -62.5.
  EXPECT_EQ(mixer->GetParameter("MusicVolume"), -45);
  EXPECT_EQ(AudioManager::MusicVolume(), 0.5f);
}

TEST_F(AudioManagerTest, IgnoresASecondManagerAndEndsItsSessionsWithItself) {
  std::vector<std::string> log;
  app_->LogReceived.Subscribe(main_.Get(), [&](LogType, const std::string& line) { log.push_back(line); });
  // A second manager only logs a line. Its end must not take the first one along, as the loop
  // below shows.
  app_.Spawn("main.yaml")->DestroyImmediate();
  const AudioSession beforePause = AudioManager::Loop(Sound("music"));
  main_->SetActive(false);
  EXPECT_EQ(beforePause->GetState(), SessionState::FINISHED);
  // With the manager inactive there is no session at all, unlike for a sound that can't be played.
  EXPECT_EQ(AudioManager::Play(Sound("music")), nullptr);
  main_->SetActive(true);
  EXPECT_EQ(CountPlayers(Inactive::Skip), 0u);

  const AudioSession last = AudioManager::Loop(Sound("music"));
  EXPECT_NEAR(app_.SettledPeak(), -36, 0.2);
  main_->DestroyImmediate();
  EXPECT_EQ(last->GetState(), SessionState::FINISHED);
  EXPECT_LT(app_.SettledPeak(), INAUDIBLE);
  EXPECT_THAT(log, testing::ElementsAre("[AudioManager] instance already exists!"));
}

TEST_F(AudioManagerTest, ComponentsPlayOnStartOnCallAndOnDestruction) {
  const Ref<SceneObject> effect = app_.Spawn("effect.yaml");
  EXPECT_EQ(CountPlayers(Inactive::Skip), 0u);
  app_.Frames(1);
  EXPECT_EQ(CountPlayers(Inactive::Skip), 1u);
  effect->GetComponent<SoundEffect>()->PlaySoundEffectIndex(0);
  effect->GetComponent<UIAudio>()->Play();
  effect->DestroyImmediate();
  app_.Frames(1);
  // One sound from the start, one for each of the two calls, and one from the destruction. All
  // last a second, so none has ended yet.
  EXPECT_EQ(CountPlayers(Inactive::Skip), 4u);
  app_.Spawn("effect.yaml");  // it is destroyed while the client closes
}

TEST(ManagedAudioListeners, KeepExactlyOneListener) {
  AudioApp app({{"four.yaml", "ManagedAudioListener: {priority: 4}"},
                {"five.yaml", "ManagedAudioListener: {priority: 5}"},
                {"scene.yaml", "/Empty: {}"}});
  const auto findHolder = [] {
    const std::vector<Ref<AudioListener>> listeners = CurrentScene().FindComponents<AudioListener>();
    // Null unless there is exactly one listener, so each comparison below also checks the count.
    return listeners.size() == 1 ? &listeners[0]->Owner() : nullptr;
  };
  const Ref<SceneObject> first = app.Spawn("five.yaml");
  app.Spawn("four.yaml");
  EXPECT_EQ(findHolder(), first.Get());
  const Ref<SceneObject> second = app.Spawn("five.yaml");
  // At equal priority the newcomer wins, while a lower one, as above, changes nothing.
  EXPECT_EQ(findHolder(), second.Get());
  EXPECT_FALSE(first->GetComponent<ManagedAudioListener>());

  CurrentScene().LoadScene("scene.yaml");
  app.Frames(1);
  // The new scene has no listener, so a backup is made. It gives way even to priority 4 and takes
  // over again when that listener is destroyed.
  const Ref<SceneObject> backup = findHolder();
  EXPECT_EQ(backup->Name(), "BackupAudioListener");
  const Ref<SceneObject> third = app.Spawn("four.yaml");
  EXPECT_EQ(findHolder(), third.Get());
  third->DestroyImmediate();
  EXPECT_EQ(findHolder(), backup.Get());
}

}  // namespace
}  // namespace game
