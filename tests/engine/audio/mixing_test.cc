/*
 * Checks what is really heard, by measuring the mixed sound in decibels and by frequency. Most
 * tests use a buffer as the target: they spawn sources, run frames through Listen and examine the
 * recording, so nothing depends on a sound card or on real time. Listen hands over all that was
 * mixed since the last call, and some tests call it just to drop the sound before a change has
 * settled. The last tests compare the targets and run a real device in a process of its own.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <thread>

#include "engine/audio/audio_listener.h"
#include "engine/unused/disable_audio.h"
#include "tests/engine/audio/audio_app.h"

namespace game {
namespace {

using testing::HasSubstr;

// A sine of 1 kHz at -20 LUFS on both sides has its peaks at -20 dB.
const AssetFiles MIXING_ASSETS = {
    {"tone.sound", "{wave: sine, pitch: 1000, loop: 0.25, stereo: true, loudness: -20}"},
    {"hum.sound", "{wave: sine, pitch: 100, loop: 0.25, loudness: -12}"},
    {"beep.sound", "{wave: sine, pitch: 440, length: 0.45, release: 0.04}"},
    {"mixer.yaml", R"(
AudioMixer:
  groups:
    Master: {level: -2, parameters: {Master: 0}}
    Music: {parent: Master, parameters: {Music: -4}, snapshots: {Quiet: -20}}
)"},
    {"tone.yaml", "AudioSource: {clip: tone.sound, loop: true}"},
    {"music.yaml", "AudioSource: {clip: tone.sound, loop: true, channel: 'mixer.yaml:Music'}"},
    {"hum.yaml", "AudioSource: {clip: hum.sound, loop: true}"},
    {"beep.yaml", "AudioSource: {clip: beep.sound}"},
};

TEST(Mixing, AddsTheLevelsOfSourceGroupsAndListener) {
  AudioApp app(MIXING_ASSETS);
  const Ref<AudioSource> source = app.SpawnSource("music.yaml");
  const Ref<AudioMixer> mixer = app.Load<AudioMixer>("mixer.yaml");
  // The levels add up: -20 from the tone, -2 and 0 from Master and -4 from Music make -26.
  // Lowering Master to -10 makes -36, and each volume of 0.5 takes another 6.
  EXPECT_NEAR(app.SettledPeak(), -26, 0.2);
  mixer->SetParameter("Master", -10);
  EXPECT_NEAR(app.SettledPeak(), -36, 0.2);
  source->SetVolume(0.5f);
  EXPECT_NEAR(app.SettledPeak(), -42, 0.2);
  app->GetAudio().SetVolume(0.5f);
  EXPECT_NEAR(app.SettledPeak(), -48, 0.2);
  mixer->SetParameter("Music", -80);
  // As a plain level, -80 would leave about -124. The limit is lower because -80 stands for
  // silence.
  EXPECT_LT(app.SettledPeak(), -150);
  EXPECT_THROW(mixer->SetParameter("Musik", 0), std::invalid_argument);
}

TEST(Mixing, BlendsSnapshotsOnTopOfParametersAndIgnoresTheTimeScale) {
  AudioApp app(MIXING_ASSETS);
  app.SpawnSource("music.yaml");
  const Ref<AudioMixer> mixer = app.Load<AudioMixer>("mixer.yaml");
  Time().SetTimeScale(0);
  mixer->SetParameter("Music", 2);
  mixer->TransitionToSnapshot("Quiet", 1);
  // Without a snapshot the level is -20 - 2 + 2 = -20. Halfway to Quiet, half of its -20 is added,
  // which makes -30.
  EXPECT_NEAR(app.Listen(0.52).Left.Part(0.51, 0.52).Peak(), -30, 0.3);
  mixer->TransitionToSnapshot("Default", 1);  // from where it is
  const Recording back = app.Listen(1.2).Left;
  // The way back starts at about -10.4, where the first blend was left after 0.52 s. Half of that
  // remains after another 0.51 s, so the level is -25.2 and not -30.
  EXPECT_NEAR(back.Part(0.51, 0.52).Peak(), -25.2, 0.3);
  EXPECT_NEAR(back.Part(1.1, 1.2).Peak(), -20, 0.2);
  EXPECT_THROW(mixer->TransitionToSnapshot("Loud", 1), std::invalid_argument);
}

TEST(Mixing, NamesMistakesInMixersAndChannels) {
  const std::pair<const char*, const char*> cases[] = {
      {"AudioMixer:\n  groups:\n    A: {parent: B}\n    B: {}", "bad.yaml:3: 'parent' expects a group further up"},
      {"AudioMixer: {groups: {A: {volume: 1}}}", "no field 'volume'"},
      {"AudioMixer: {groups: {A: {parameters: {P: 0}}, B: {parameters: {P: 0}}}}", "parameter 'P' already"},
      {"AudioAsset: {channel: 'mixer.yaml:B'}", "has no group 'B'"},
      {"AudioAsset: {channel: A}", "a mixer and its group"},
  };
  for (const auto& [text, mistake] : cases) {
    // The mixer beside the bad file has only the group A, so asking it for B fails because of the
    // group and not because of the file.
    AudioApp app({{"bad.yaml", text}, {"mixer.yaml", "AudioMixer: {groups: {A: {}}}"}});
    EXPECT_THAT([&] { app.Load<Asset>("bad.yaml"); }, testing::ThrowsMessage<SourceError>(HasSubstr(mistake)));
  }
}

TEST(Mixing, HearsDirectionAndDistanceFromTheListener) {
  AudioApp app(MIXING_ASSETS);
  const Ref<SceneObject> camera = SceneObject::Create("Camera");
  camera->AddComponent<AudioListener>();
  camera->GetTransform().SetPosition({0, 74, 0});
  camera->GetTransform().SetEulerAngles({90, 90, 0});  // it looks down, and its right is -z
  const Ref<AudioSource> source = app.SpawnSource("hum.yaml");
  // Measured before any spatial blend is set, this is the level that all the positions are
  // compared with.
  const float flat = app.SettledPeak();
  const auto hearAt = [&](Vector3 position) {
    source->GetTransform().SetPosition(position);
    // The first tenth of a second is thrown away, as the move takes a moment to be heard in full.
    app.Listen(0.1);
    const StereoRecording heard = app.Listen(0.1);
    return Vector2(heard.Left.Peak(), heard.Right.Peak()) - flat;
  };

  source->SetSpatialBlend(0.7f);
  EXPECT_LT(glm::length(hearAt({0, 0, 0})), 0.1);
  // At a height of 74 and 30 to the side, the source is just under 80 away, still within the
  // distance of full volume. The difference between the ears thus comes from direction alone.
  const Vector2 right = hearAt({0, 0, -30});
  EXPECT_GT(right.y, right.x + 6);
  // The 0.3 that isn't spatial reaches both ears, so even the far one hears about -10.5 dB or
  // more.
  EXPECT_GT(right.x, -15);
  EXPECT_NEAR(hearAt({0, 0, 30}).x, right.y, 0.1);
  // The distance is 74 + 86 = 160, twice 80. The spatial share of 0.7 falls to a quarter there,
  // the rest stays, and the gain of 0.475 is about -6.5 dB.
  EXPECT_NEAR(hearAt({0, -86, 0}).x, GainToDecibels(0.3f + 0.7f / 4), 0.1);  // twice the distance of full volume
  source->SetSpatialBlend(0);
  EXPECT_LT(glm::length(hearAt({0, 0, 500})), 0.1);
}

TEST(Mixing, NeverClicks) {
  AudioApp app(MIXING_ASSETS);
  const Ref<AudioSource> source = app.SpawnSource("hum.yaml");
  app.Listen(0.1);
  const float ownStep = app.Listen(0.1).Left.LargestStep();
  // The loop is a quarter of a second long, so its seam comes by four times here.
  EXPECT_LT(app.Listen(1).Left.LargestStep(), 1.05 * ownStep) << "the seam of the loop";

  // Each change comes at a crest of the wave.
  source->SetSamplePosition(120);
  const std::function<void()> changes[] = {
      [&] { source->SetVolume(0.1f); }, [&] { source->SetVolume(1); }, [&] { source->SetSamplePosition(360); },
      [&] { source->SetVolume(0); },    [&] { source->SetVolume(1); }, [&] { source->Owner().DestroyImmediate(); },
  };
  for (const std::function<void()>& change : changes) {
    // Five frames are 0.1 s, ten whole waves at 100 Hz, so the source is back at the same point of
    // the wave for the next change.
    app.Frames(5);
    change();
  }
  const Recording heard = app.Listen(0.2).Left;
  EXPECT_LT(heard.LargestStep(), 2 * ownStep);
  // The recording also holds the 0.6 s in which the changes were made. The last of them destroys
  // the source, so there must be silence soon after 0.6 s.
  EXPECT_LT(heard.Part(0.65, 0.8).Peak(), INAUDIBLE);
}

TEST(Mixing, FadesInALoopThatBeginsAtACrest) {
  // A wave at 100 Hz takes 0.01 s, and 0.0025 is a quarter of it, the crest. Started at full gain,
  // the sound would jump there from silence.
  AudioApp app({{"crest.sound", "{wave: sine, pitch: 100, at: 0.0025, loop: 0.25}"},
                {"crest.yaml", "AudioSource: {clip: crest.sound, loop: true}"}});
  app.SpawnSource("crest.yaml");
  const Recording heard = app.Listen(0.2).Left;
  EXPECT_LT(heard.LargestStep(), 2 * heard.Part(0.1, 0.2).LargestStep());
}

TEST(Mixing, PlaysAClipToItsEndAtItsPitch) {
  AudioApp app(MIXING_ASSETS);
  app.SpawnSource("beep.yaml")->SetPitch(2);
  const Recording heard = app.Listen(0.5).Left;
  EXPECT_NEAR(heard.Part(0.1, 0.2).LevelAt(880), heard.Peak(), 0.5);
  // At double pitch this is 0.42 to 0.44 s of the clip, before its length of 0.45 is over. The
  // release adds 0.04, so all has been played after 0.245 s.
  EXPECT_NEAR(heard.Part(0.21, 0.22).Peak(), heard.Peak(), 0.5);
  EXPECT_LT(heard.Part(0.27, 0.5).Peak(), INAUDIBLE);
}

// Long sounds are decoded while they play.
TEST(Mixing, PlaysMusicWithoutGaps) {
  AudioApp app({{"music.sound", "{wave: sine, pitch: 100, loop: 7, loudness: -20}"},
                {"music.yaml", "AudioSource: {clip: music.sound, loop: true}"}});
  const Ref<AudioSource> source = app.SpawnSource("music.yaml");
  const float level = app.SettledPeak();
  const float ownStep = app.Listen(0.1).Left.LargestStep();
  const auto expectNoGap = [&](const Recording& heard) {
    EXPECT_LT(heard.LargestStep(), 1.1 * ownStep);
    // Each piece of 0.05 s holds five waves, so its peak must equal the steady level. A gap
    // shorter than that shows in the largest step instead.
    for (double time = 0; time + 0.05 < heard.Seconds(); time += 0.05) {
      ASSERT_NEAR(heard.Part(time, time + 0.05).Peak(), level, 0.2) << time;
    }
  };
  // A single frame of 30 s mixes far more than one round of the seven-second loop, so decoding
  // must keep up within the frame.
  app->Frame(30);
  expectNoGap(app.Listen(0).Left);
  source->SetVolume(0);
  app.Listen(2);
  source->SetVolume(1);
  app.Listen(0.1);
  expectNoGap(app.Listen(2).Left);
  // One second before the seam, so the jump and the seam are both in what follows.
  source->SetSamplePosition(6 * SAMPLE_RATE);
  app.Listen(0.1);
  expectNoGap(app.Listen(2).Left);

  // A device mixes on a thread of its own, also while a frame takes two seconds.
  const std::unique_ptr<AudioOutput> output = AudioOutput::OpenLoopback();
  output->Start(source->Clip()->Variant(0), 6 * SAMPLE_RATE, {.Gain = 1, .Loops = true});
  for (int i = 0; i < 4; ++i) {
    // Two channels of two seconds. DecodeAhead runs only after each Mix, as if a frame had taken
    // that long, so enough must be decoded beforehand. The first 0.1 s is left out, while the
    // sound fades in.
    std::vector<float> values(4 * SAMPLE_RATE);
    output->Mix(values);
    expectNoGap(Recording::Of(values, 0, 2).Part(i == 0 ? 0.1 : 0, 2));
    output->DecodeAhead();
  }
}

TEST(Mixing, LimitsAHundredSoundsAtOnce) {
  AudioApp app(MIXING_ASSETS);
  for (int i = 0; i < 100; ++i) app.SpawnSource("tone.yaml");
  const Recording heard = app.Listen(1).Left;
  // A hundred equal tones in step would be 40 dB louder than one, at +20. The limiter has to hold
  // them at full scale without making them too soft.
  EXPECT_LE(heard.Peak(), 0.01);
  EXPECT_GT(heard.Peak(), -12);
  // Cutting off the crests would add odd harmonics.
  EXPECT_LT(heard.Part(0.2, 1).LevelAt(3000), -50);
}

TEST(Mixing, GivesTheVoicesToWhatMattersMost) {
  AudioApp app(MIXING_ASSETS);
  const Ref<AudioSource> tone = app.SpawnSource("tone.yaml");
  tone->SetVolume(0.01f);
  std::vector<Ref<AudioSource>> hums;
  // As many hums as there are voices, each louder than the tone, which therefore gets none. It
  // counts as playing all the same.
  for (size_t i = 0; i < AudioOutput::VOICE_COUNT; ++i) {
    hums.emplace_back(app.SpawnSource("hum.yaml"))->SetVolume(0.02f);
  }
  const auto hearTone = [&] { return app.Listen(0.3).Left.Part(0.1, 0.3).LevelAt(1000); };
  EXPECT_LT(hearTone(), INAUDIBLE) << "it is the softest";
  EXPECT_TRUE(tone->IsPlaying());
  tone->SetPriority(0);
  // A lower number matters more. The tone now takes a voice from a hum and is heard at its -20 and
  // the -40 of its volume.
  EXPECT_NEAR(hearTone(), -60, 0.5);
  tone->SetPriority(200);
  tone->SetVolume(1);
  EXPECT_LT(hearTone(), INAUDIBLE) << "the priority counts before the volume";
  hums[0]->Stop();
  EXPECT_NEAR(hearTone(), -20, 0.5);
}

TEST(Mixing, KeepsAppsApartAndOpensNothingUntilSomethingPlays) {
  AudioApp first(MIXING_ASSETS);
  first.SpawnSource("tone.yaml");
  AudioApp second(MIXING_ASSETS);
  second.Frames(3);
  EXPECT_FALSE(second->GetAudio().IsOutputOpen());
  second.SpawnSource("hum.yaml");
  for (int i = 0; i < 10; ++i) {
    first.Frames(1);
    second.Frames(1);
  }
  const Recording one = first.Listen(0).Left;
  // The start is left out because the hum was still fading in.
  const Recording other = second.Listen(0).Left.Part(0.06, 1);
  EXPECT_NEAR(one.LevelAt(1000), -20, 0.2);
  EXPECT_LT(one.LevelAt(100), INAUDIBLE);
  EXPECT_GT(other.LevelAt(100), -20);
  EXPECT_LT(other.LevelAt(1000), INAUDIBLE);
}

TEST(Mixing, IsSilentWhileAnyDisableAudioIsEnabled) {
  AudioApp app(MIXING_ASSETS);
  app.SpawnSource("tone.yaml");
  app->GetAudio().SetVolume(0.1f);
  const Ref<DisableAudio> first = SceneObject::Create("First")->AddComponent<DisableAudio>();
  const Ref<DisableAudio> second = SceneObject::Create("Second")->AddComponent<DisableAudio>();
  first->SetEnabled(false);
  EXPECT_LT(app.SettledPeak(), INAUDIBLE);
  second->DestroyImmediate();
  // The volume of 0.1 was set before the sound was disabled and must hold again afterwards: -20 -
  // 20 = -40.
  EXPECT_NEAR(app.SettledPeak(), -40, 0.2);
}

// Shared by all targets, with and without an output, because a source's position has to come from
// the app's clock and not from the device.
void ExpectSourcesToFollowTheClock(AudioApp& app) {
  const Ref<AudioSource> beep = app.SpawnSource("beep.yaml");
  const Ref<AudioSource> loop = app.SpawnSource("tone.yaml");
  app.Frames(20);
  EXPECT_NEAR(beep->SamplePosition(), 0.4 * SAMPLE_RATE, 1);
  app->SetPaused(true);
  // Drops what was mixed before the pause, so that the next second holds only the pause.
  app.Listen(0);
  EXPECT_LT(app.Listen(1).Left.Peak(), INAUDIBLE);
  app->SetPaused(false);
  // The beep lasts 0.49 s with its release. After 24 frames it is at 0.48 s, and after 27 it is
  // over. The paused second doesn't count.
  app.Frames(4);
  EXPECT_TRUE(beep->IsPlaying());
  app.Frames(3);
  EXPECT_FALSE(beep->IsPlaying());
  app->Frame(8 * 3600);
  // The loop played 0.54 s and then eight hours. These are a whole number of quarter seconds, so
  // 0.04 s is left.
  EXPECT_NEAR(loop->SamplePosition(), 0.04 * SAMPLE_RATE, 1);
}

TEST(AudioTargets, MoveSourcesAlike) {
  for (const AudioTarget target : {AudioTarget::None, AudioTarget::Buffer}) {
    AudioApp app(MIXING_ASSETS, target);
    ExpectSourcesToFollowTheClock(app);
    EXPECT_EQ(app->GetAudio().IsOutputOpen(), target == AudioTarget::Buffer);
    // The last frame was eight hours long, but the buffer keeps only one minute of both channels.
    EXPECT_EQ(app->GetAudio().TakeMixedSound().size(), target == AudioTarget::Buffer ? 2u * 60 * SAMPLE_RATE : 0);
  }
}

/// Runs the test on OpenAL's driver that plays into a file in real time. An empty name gives no device. OpenAL reads
/// its configuration only once, so this needs a process of its own.
[[noreturn]] void RunWithDevice(const std::string& fileName, void (*test)(AudioApp& app, const std::string& file),
                                const std::string& warning) {
  {
    AudioApp app(MIXING_ASSETS, AudioTarget::Device);
    const std::string file = fileName.empty() ? "" : (app.Folder().Path() / fileName).string();
    // Must be set before the first sound opens the output, since the configuration is read then.
    setenv("ALSOFT_CONF", app.Folder().Write("openal.conf", "[wave]\nfile=" + file + "\n").c_str(), 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    std::vector<std::string> log;
    app->LogReceived.Subscribe(&app, [&](LogType, const std::string& line) { log.push_back(line); });
    test(app, file);
    EXPECT_THAT(log, testing::AllOf(testing::Not(testing::IsEmpty()), testing::Each(HasSubstr(warning))));
    // The log goes out of scope before the app does, so a line written while the app closes would
    // reach a destroyed vector.
    app->LogReceived.UnsubscribeAll(&app);
  }
  const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
  // Failed checks in this process aren't seen by the parent, so they are printed, and the exit
  // code tells whether there were any. The app has been closed by now, so failures while closing
  // count too.
  for (int i = 0; i < result.total_part_count(); ++i) std::cerr << result.GetTestPartResult(i);
  std::_Exit(result.Failed());
}

void PlayWithoutDevice(AudioApp& app, const std::string&) {
  ExpectSourcesToFollowTheClock(app);
  EXPECT_FALSE(app->GetAudio().IsOutputOpen());
}

void PlayAndLoseDevice(AudioApp& app, const std::string& file) {
  const auto runUntil = [&](const std::function<bool()>& isDone) {
    // The device works in real time, so this waits between frames, for at least a minute before it
    // gives up.
    for (int i = 0; i < 6000 && !isDone(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      app.Frames(1);
    }
    EXPECT_TRUE(isDone());
  };
  ExpectSourcesToFollowTheClock(app);
  ASSERT_TRUE(app->GetAudio().IsOutputOpen());
  // Waits for a byte other than zero beyond the first 20000, which means that sound and not just
  // silence has reached the file.
  runUntil([&] { return ReadFile(file).find_first_not_of('\0', 20000) != std::string::npos; });

  // The device fails when its file can't grow any more.
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit limit = {20000, 20000};
  // The file is already longer than this, so the next write fails. The signal is ignored above
  // because it would otherwise end the process.
  setrlimit(RLIMIT_FSIZE, &limit);
  runUntil([&] { return !app->GetAudio().IsOutputOpen(); });
  ExpectSourcesToFollowTheClock(app);
}

TEST(AudioTargets, GoOnInSilenceWithoutADeviceAndAfterLosingIt) {
  // In this style the child starts the test program anew instead of going on from a fork, so no
  // thread or state of an earlier OpenAL is carried over.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(RunWithDevice("", PlayWithoutDevice, "no sound device"), testing::ExitedWithCode(0), "");
  EXPECT_EXIT(RunWithDevice("played.wav", PlayAndLoseDevice, "device was lost"), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace game
