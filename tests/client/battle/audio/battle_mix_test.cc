// Real battles with the game's own sounds, mixed into a buffer and measured.
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <numeric>
#include <string>
#include <vector>

#include "base/files.h"
#include "client/app/watched_battle.h"
#include "client/platform/audio/music_manager.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/audio_system.h"
#include "engine/audio/decibels.h"
#include "engine/audio/stored_sound.h"
#include "engine/audio/synthesis/loudness.h"
#include "engine/audio/synthesis/synthesizer.h"
#include "master_data/battle.h"
#include "master_data/game_data.h"
#include "tests/client/battle/audio/playing_sounds.h"
#include "tests/client/client_app.h"

namespace game {

namespace {

/// Above this the output's limiter would begin to squeeze the sound.
constexpr float HIGHEST_MIX_PEAK = -1;

class HeardBattle {
 public:
  explicit HeardBattle(const WatchedBattleOptions& options)
      : app_({{"manager.yaml", "AudioManager: {mixer: sounds/mixer.yaml}\nManagedAudioListener: {}\nVoiceManager: {}"}},
             {.Drawing = Draws::Never, .Setup = [](AppOptions& all) { all.Audio = AudioTarget::Buffer; }}) {
    app_->Global<GameControllerOptions>().HasThread = false;
    Manager = app_.Spawn("manager.yaml");
    Battle = MakeOwned<WatchedBattle>(std::make_shared<BattleData>(ReadGameData(BuildFolder() / "content")), options);
  }

  Waveform Listen(int seconds) {
    Waveform mix;
    mix.MakeStereo();
    for (int frame = 0; frame < seconds * 32; ++frame) {
      app_.Frames(1, 1.0 / 32);
      const std::vector<std::string> playing = ListPlayingSounds(*Manager);
      MostAtOnce = std::max(MostAtOnce, playing.size());
      for (const std::string& name : playing) SecondsHeard[name] += 1.0 / 32;
      const std::vector<float> values = app_->GetAudio().TakeMixedSound();
      for (size_t i = 0; i < values.size(); ++i) mix.Channels[i % 2].push_back(values[i]);
    }
    return mix;
  }

  /// Two armies of 52 that stand close to each other.
  void SpawnCrowd() const {
    const std::vector<std::string> kinds = {"shieldmen", "raiders", "wolves",      "ghouls",   "leapers",
                                            "shieldmen", "raiders", "crossbowmen", "cultists", "wisp"};
    for (const int side : {-1, 1}) {
      for (int i = 0; i < 50; ++i) {
        Battle->Spawn(kinds[static_cast<size_t>(i / 5)], side < 0, {i % 10 * 2 - 9, 0, side * (2 + i / 10 * 2) - 22});
      }
      for (const char* hero : {"warden", "pyromancer"}) Battle->Spawn(hero, side < 0, {11, 0, side * 3 - 22});
    }
  }

 private:
  ClientApp app_;

 public:
  Ref<SceneObject> Manager;
  Owned<WatchedBattle> Battle;
  std::map<std::string, double> SecondsHeard;
  size_t MostAtOnce = 0;
};

TEST(BattleMix, ACrowdIsHeardWithoutClippingAndGivesItsPlayersBack) {
  HeardBattle heard({.Battle = "outpost", .HasBots = false});
  const float musicAlone = MeasureLoudness(heard.Listen(5)).value();
  heard.SpawnCrowd();
  const Waveform fight = heard.Listen(8);

  EXPECT_LT(GainToDecibels(fight.Peak()), HIGHEST_MIX_PEAK);
  EXPECT_GT(MeasureLoudness(fight), musicAlone + 3);
  EXPECT_LT(MeasureLoudness(fight), -16);
  EXPECT_LE(heard.MostAtOnce, 24u) << "more would blur into noise";
  for (const char* name : {"battle", "deploy_squad", "soldiers", "axe", "crossbow", "body", "soldier"}) {
    EXPECT_TRUE(heard.SecondsHeard.contains(name)) << name;
  }

  heard.Battle.reset();
  MusicManager::StopMusic();
  heard.Listen(3);
  EXPECT_EQ(heard.Listen(1).Peak(), 0);
  EXPECT_THAT(heard.Manager->GetComponentsInChildren<AudioPlayer>(), testing::IsEmpty());
  EXPECT_EQ(std::ssize(heard.Manager->GetComponentsInChildren<AudioPlayer>(Inactive::Include)),
            AudioManager::INITIAL_AUDIO_PLAYERS);
}

// The sound of an attack comes from an event of its clip, which is easily lost when the clip is made anew.
TEST(BattleMix, EveryWeaponIsHeard) {
  const std::map<std::string, std::string> weapons = {
      {"shieldmen", "spear"},       {"raiders", "axe"},           {"leapers", "sword"},      {"ghouls", "claw"},
      {"wolves", "bite"},           {"crossbowmen", "crossbow"},  {"windwalker", "bow"},     {"wisp", "spark"},
      {"cultists", "dark_spell"},   {"pyromancer", "fire_spell"}, {"plague_lord", "plague"}, {"monks", "heal"},
      {"berserker", "great_blade"}, {"warden", "hammer"},         {"battering_ram", "ram"},  {"sentry", "turret"}};
  HeardBattle heard({.Battle = "outpost", .HasBots = false});
  // Each fights its like, so that there are wounded to heal.
  for (int x = -24; const auto& [unit, sound] : weapons) {
    for (const int side : {-1, 1}) heard.Battle->Spawn(unit, side < 0, {x, 0, side * 2 - 16});
    x += 3;
  }
  heard.Battle->Spawn("battering_ram", true, {0, 0, 0});  // it only attacks buildings
  heard.Listen(12);
  for (const auto& [unit, sound] : weapons) EXPECT_TRUE(heard.SecondsHeard.contains(sound)) << unit;
}

double MeasureEnergy(const Sound& sound) {
  return std::transform_reduce(sound.Values.begin(), sound.Values.end(), 0.0, std::plus<>(),
                               [](double value) { return value * value; });
}

TEST(GameSounds, AreAsLongAndLoudAsBeforeTheirCompression) {
  const std::filesystem::path folder = BuildFolder() / "content/assets";
  int checked = 0;
  for (const std::filesystem::path& file : ListFiles(folder / "sounds")) {
    if (file.extension() != ".opus") continue;
    const std::string name = std::filesystem::relative(file, folder).replace_extension();
    SCOPED_TRACE(name);
    const std::vector<Sound> plain = SynthesizeSound({SourceFolder() / "content/assets", name});
    const auto stored = StoredSound::ReadAll(ReadFile(file));
    ASSERT_EQ(stored.size(), plain.size());
    for (size_t i = 0; i < plain.size(); ++i) {
      const Sound decoded = SoundReader(stored[i]).Read(stored[i]->SampleCount());
      EXPECT_EQ(decoded.Values.size(), plain[i].Values.size());
      EXPECT_NEAR(MeasureEnergy(decoded) / MeasureEnergy(plain[i]), 1, 0.1);
    }
    ++checked;
  }
  EXPECT_GT(checked, 100);
}

void ReportMix(const std::string& name, HeardBattle& heard, int seconds) {
  const Waveform mix = heard.Listen(seconds);
  const float peak = GainToDecibels(mix.Peak());
  EXPECT_LT(peak, HIGHEST_MIX_PEAK) << name;
  fmt::print("{}: {:.1f} LUFS, peak {:.1f} dB, at most {} sounds at once; seconds heard:\n ", name,
             MeasureLoudness(mix).value(), peak, heard.MostAtOnce);
  for (const auto& [sound, time] : heard.SecondsHeard) fmt::print(" {} {:.1f},", sound, time);
  fmt::print("\n");

  Sound plain{2, {}};
  for (size_t i = 0; i < 2 * mix.Size(); ++i) {
    plain.Values.push_back(static_cast<int16_t>(std::clamp(mix.Channels[i % 2][i / 2], -1.f, 1.f) * 32767));
  }
  std::filesystem::create_directories(BuildFolder() / "recordings");
  WriteFile(BuildFolder() / "recordings" / (name + ".opus"), StoreSounds({plain}, false));
}

// For those who work on the sounds. With --gtest_also_run_disabled_tests it leaves them in the build's folder
// `recordings`.
TEST(BattleMix, DISABLED_RecordsMatchesOfBots) {
  const std::vector<std::string> fire = {"berserker",     "pyromancer", "leapers",
                                         "battering_ram", "fire_mine",  "scorcher"};
  const std::vector<std::string> rot = {"plague_lord", "time_thief", "ghouls", "cultists", "rift", "void_lance"};
  const std::vector<std::string> spirit = {"oracle", "windwalker", "monks", "wolves", "wisp", "sling", "geyser"};
  for (const WatchedBattleOptions& options : {WatchedBattleOptions{.Battle = "outpost"},
                                              {.Battle = "black_keep", .Army = spirit, .Level = 5},
                                              {.Battle = "twin_gates", .Army = fire, .OpposingArmy = rot}}) {
    HeardBattle heard(options);
    ReportMix(options.Battle, heard, 120);
  }
  HeardBattle heard({.Battle = "outpost", .HasBots = false});
  heard.SpawnCrowd();
  for (const char* power : {"firestorm", "doom", "bastion", "fury"}) heard.Battle->Spawn(power, true, {0, 0, -20});
  ReportMix("crowd", heard, 20);
}

}  // namespace

}  // namespace game
