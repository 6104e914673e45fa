// The game's own maps and graphics, in matches between bots. With the environment variable WHOLE_BATTLES, every map of
// every difficulty is played to its end.
#include "client/app/watched_battle.h"

#include <GLES3/gl3.h>
#include <malloc.h>

#include <cstdlib>
#include <set>

#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/view/game_view.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/animation/clip_player.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "master_data/campaigns.h"
#include "schemas/quality_profiles.pb.h"
#include "simulation/combat/animation_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"
#include "tests/engine/animation/missing_targets.h"

namespace game {

namespace {

bool PlaysWholeBattles() { return std::getenv("WHOLE_BATTLES") != nullptr; }

// The set sorts the map names and drops duplicates, since several difficulties may use the same
// map. Without WHOLE_BATTLES the maps whose names end in _hard or _insane are left out to keep the
// run short.
std::vector<std::string> GetMapsToWatch() {
  const GameData data = ReadGameData(BuildFolder() / "content");
  std::set<std::string> maps;
  for (const core::ZozizData* battle : GetSieges(data.campaigns)) {
    const std::string& map = battle->szozizid();
    if (PlaysWholeBattles() || !(map.ends_with("_hard") || map.ends_with("_insane"))) maps.insert(map);
  }
  return {maps.begin(), maps.end()};
}

/// A client with sound, for which a graphic that is left out is an error.
class Audience : public ClientApp {
 public:
  // The options get HasThread = false before a battle exists, so the simulation runs on the test's
  // own thread. The log subscription turns a line that begins with [GameView] into a test failure
  // with that line as its message.
  explicit Audience(PixelSize size, Draws draws = Draws::ForPictures)
      : ClientApp({{"sound.yaml", "{AudioManager: {mixer: sounds/mixer.yaml}, ManagedAudioListener: {}}"}},
                  {.Size = size, .Drawing = draws}) {
    (*this)->Global<GameControllerOptions>().HasThread = false;
    (*this)->LogReceived.Subscribe(
        this, [](LogType, const std::string& text) { EXPECT_FALSE(text.starts_with("[GameView]")) << text; });
    Spawn("sound.yaml");
  }

  // Runs 16 frames for each second of game time, each 1/16 s long. Watch(0.25) is 4 frames and
  // Watch(20) is 320.
  void Watch(double seconds) { Frames(static_cast<int>(seconds * 16), 1.0 / 16); }

  const std::shared_ptr<const BattleData> Data = std::make_shared<BattleData>(ReadGameData(BuildFolder() / "content"));
};

/// Gives the same input to a match that nobody watches, and compares the two after every frame.
class UnwatchedTwin {
 public:
  // The record repeats the match ID, the siege and the players in their order, so that both
  // matches begin alike. The game keeps pointers to this object in its two events, so the twin
  // must outlive the game's controller.
  UnwatchedTwin(const BattleData& data, GameFacade& game) {
    dtos::validation::MatchRecord record;
    record.set_matchid(game.MatchID());
    record.set_zozizdataid(game.ZozizData().uid());
    for (const auto& player : game.PlayerControllers()) *record.add_players() = player->PlayerData();
    twin_.emplace(data.Build(record), GameControllerOptions{.HasThread = false, .TakesSnapshots = false});
    game.Controller().FrameSimulationStarted.Add<&UnwatchedTwin::OnStarted>(this);
    game.Controller().FrameSimulationFinished.Add<&UnwatchedTwin::OnFinished>(this);
  }

  int EqualFrames = 0;
  int DifferentFrames = 0;

 private:
  // Simulates the whole frame at once from the same input, so the twin has reached the same frame
  // when OnFinished compares the two.
  void OnStarted(int32_t, const core::GameInputFrame* input) {
    twin_->StartSimulateFrame(input);
    twin_->FinishFrame();
  }
  void OnFinished(GameModel& watched, const ObjectStateBuffer&) {
    // The conditional picks one of the two counters and the increment goes to that one, so a frame
    // counts as either equal or different.
    twin_->ExecuteOnModel(
        [&](GameModel& model) { ++(model.StateHash() == watched.StateHash() ? EqualFrames : DifferentFrames); });
  }

  std::optional<GameController> twin_;
};

class WatchedMap : public testing::TestWithParam<std::string> {};

TEST_P(WatchedMap, IsShownWithoutErrorsAndGoesAsItWouldUnwatched) {
  Audience app(PlaysWholeBattles() ? PixelSize(1280, 720) : PixelSize(640, 360));
  // Declared before the battle and filled after it: the battle is then destroyed first, while the
  // object that its events call still exists.
  std::optional<UnwatchedTwin> twin;
  const WatchedBattle battle(app.Data, {.Battle = GetParam(), .Level = 3});
  twin.emplace(*app.Data, battle.Game());

  app.Watch(0.25);
  EXPECT_TRUE(battle.Game().View().Initialized());
  app.Watch(16);
  app.TakePicture("battle_" + GetParam());
  // Plays on in rounds of 20 seconds with a picture after each. The assertion ends a match that
  // never finishes: after 99 rounds, or 1980 seconds, the test fails instead of running on.
  for (int part = 1; PlaysWholeBattles() && !battle.Game().Controller().GameFinished(); ++part) {
    ASSERT_LT(part, 100);
    app.Watch(20);
    app.TakePicture(fmt::format("whole_battles/{}_{:02}", GetParam(), part));
  }
  // Guards the next check, which would also hold if no frame had been compared. The short run
  // already shows 4 + 256 = 260 frames, so 200 leaves some room.
  EXPECT_GT(twin->EqualFrames, 200);
  EXPECT_EQ(twin->DifferentFrames, 0);
}

INSTANTIATE_TEST_SUITE_P(All, WatchedMap, testing::ValuesIn(GetMapsToWatch()),
                         [](const auto& map) { return map.param; });

TEST(BattleGraphics, ExistForAllBlueprintsAndTheirBlowsLandInTime) {
  Audience app({64, 64}, Draws::Never);
  // Makes an instance of the named graphic. No name or an empty one is allowed and gives null, but
  // a name that cannot be loaded fails the test.
  const auto place = [&](const std::optional<std::string>& name) -> Ref<SceneObject> {
    if (name.value_or("").empty()) return nullptr;
    const Ref<SceneObject> original = app->GetAssets().Load<SceneObject>(*name);
    EXPECT_TRUE(original) << *name;
    return original ? Instantiate(*original) : nullptr;
  };

  for (const Entity* blueprint : app.Data->Blueprints()) {
    SCOPED_TRACE(blueprint->UID());
    // The instance is not used further; placing it checks that the preview graphic loads.
    place(GetPreviewGraphic(blueprint));
    const Ref<SceneObject> graphic = place(GetGraphic(blueprint));
    if (!graphic) continue;
    EXPECT_THAT(FindMissingAnimationTargets(*graphic), testing::IsEmpty());

    const auto* animations = blueprint->TryGetComponent<AnimationComponent>();
    const Ref<AnimationInitializer> initializer = graphic->GetComponentInChildren<AnimationInitializer>();
    if (!animations || !initializer) continue;
    for (const core::AnimationData& animation : animations->Stored().animations()) {
      const ClipState* clip = initializer->GetComponent<ClipPlayer>()->FindState(animation.identifier());
      // Clips that the graphic lacks and animations without triggers are skipped, since there is
      // no moment of a blow to compare.
      if (!clip || animation.triggers().empty()) continue;
      // A clip of 1.2 s at speed 1.5 is over after 0.8 s. That must match the duration in the
      // simulation's data to within 0.03 s, or the picture and the effect of a blow drift apart.
      const float seconds = clip->Length() / initializer->GetAnimationSettings(animation.identifier())->Speed;
      EXPECT_NEAR(seconds, static_cast<float>(GetDuration(animation)), 0.03f) << animation.identifier();
    }
  }
}

TEST(BattleGraphics, AllUnitsFightAndDieWithoutErrors) {
  Audience app({1280, 720});
  const WatchedBattle battle(app.Data, {.Battle = "two_bridges", .HasBots = false});
  int count = 0;
  for (const Entity* blueprint : app.Data->Blueprints()) {
    if (!GetPreviewGraphic(blueprint) || IsPower(blueprint)) continue;
    // Lines the units up in rows of 11, 3 apart in x and 2 apart in z. For count 13 this gives x =
    // 2 * 3 - 15 = -9 and z = 7 + 1 * 2 = 9; the player's own unit stands mirrored at (9, 0, -9).
    const Fixed3 place(count % 11 * 3 - 15, 0, 7 + count / 11 * 2);
    for (const bool isOwn : {true, false}) battle.Spawn(blueprint->UID(), isOwn, place * (isOwn ? -1 : 1));
    ++count;
  }
  // Makes sure that the loop did not skip nearly everything, which would leave the rest of the
  // test with little to show.
  EXPECT_GE(count, 32);
  app.Watch(5);
  app.TakePicture("battle_of_all_units");
  app.Watch(25);
}

TEST(WatchedBattles, CostMoreAtEachStepOfTheQuality) {
  Audience app({640, 360}, Draws::Never);
  const auto profiles = Services::Get<ResourceManagerService>().LoadConfiguration<core::DeviceQualityProfiles>();
  std::vector<int> pixels;
  std::vector<int64_t> drawCalls;
  for (const core::QualityProfile& profile : profiles->GetAsset()->qualitysettings()) {
    // The profile is applied before the battle is made, so that the battle starts with it. The
    // battle ends with each turn of the loop, so no two profiles are measured together.
    for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) setting->ApplyProfile(profile, false);
    const WatchedBattle battle(app.Data, {.Battle = "outpost", .HasBots = false});
    app.Watch(0.5);
    pixels.push_back(Camera::Main()->GetPixelSize().x * Camera::Main()->GetPixelSize().y);
    drawCalls.push_back(Graphics::Current().Counted().DrawCalls);
  }
  // Stops here unless there are three profiles, because the lines below index all three.
  ASSERT_EQ(pixels.size(), 3);
  // The lowest quality must draw less than four fifths of the pixels of the middle one: 100
  // against 130 passes (500 < 520), 100 against 120 does not (500 < 480).
  EXPECT_LT(pixels[0] * 5, pixels[1] * 4);
  EXPECT_LT(pixels[1], pixels[2]);
  EXPECT_LT(drawCalls[1], drawCalls[2]) << "post effects";
}

/// What a client holds on to.
struct Holdings {
  // Counts inactive objects too, since something switched off but not destroyed is still held.
  // Transforms stand for the objects.
  static Holdings Count() {
    Holdings held;
    for (const SceneObject* root : CurrentScene().Roots()) {
      const size_t sources = root->GetComponentsInChildren<AudioSource>(Inactive::Include).size();
      held.Objects += root->GetComponentsInChildren<Transform>(Inactive::Include).size();
      held.SoundSources += sources;
    }
    // OpenGL has no call that lists its names, so this asks for each from 1 to 19999. Names above
    // that are not counted.
    for (GLuint name = 1; name < 20000; ++name) {
      held.Textures += glIsTexture(name);
      held.Buffers += glIsBuffer(name);
    }
    // The bytes that malloc has handed out and not yet got back.
    held.Bytes = static_cast<double>(mallinfo2().uordblks);
    return held;
  }

  size_t Objects = 0;
  size_t SoundSources = 0;
  int Textures = 0;
  int Buffers = 0;
  double Bytes = 0;
};

TEST(WatchedBattles, LeaveNothingBehind) {
  Audience app({160, 90});
  // The inner block destroys the battle before anything is counted. Then 10 seconds pass for what
  // ends with a delay, unused assets are unloaded, and three more frames let that take effect.
  const auto fight = [&](bool isDrawn) {
    {
      const WatchedBattle battle(app.Data, {.Battle = "twin_gates"});
      app.Watch(12);
      if (isDrawn) app.TakePicture();
    }
    app.Watch(10);
    app->GetAssets().UnloadUnused();
    app.Frames(3);
    return Holdings::Count();
  };
  // The first battle also loads what stays for good, so memory is measured against the second.
  // Objects and graphics are compared between the first and the last, which both take a picture.
  const Holdings first = fight(true);
  const Holdings second = fight(false);
  // Each battle adds its sprites to the atlas, which is emptied when it is full. So only the least of some battles
  // tells.
  double least = fight(false).Bytes;
  for (int battle = 4; battle < 10; ++battle) least = std::min(least, fight(false).Bytes);
  // A battle that left 300,000 bytes behind each time would fail, as even the third would already
  // be above the limit.
  EXPECT_LT(least, second.Bytes + 200e3);

  const Holdings last = fight(true);
  EXPECT_EQ(last.Objects, first.Objects);
  EXPECT_EQ(last.SoundSources, first.SoundSources);
  EXPECT_EQ(last.Textures, first.Textures);
  EXPECT_EQ(last.Buffers, first.Buffers);
}

}  // namespace

}  // namespace game
