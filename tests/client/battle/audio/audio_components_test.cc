#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "client/battle/audio/turret_audio.h"
#include "client/battle/audio/unit_audio.h"
#include "client/battle/audio/zoziz_engine_audio.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/effects/particle_system.h"
#include "simulation/abilities/replacing_components.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "tests/client/battle/audio/playing_sounds.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"

namespace game {

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

class AudioComponents : public testing::Test {
 protected:
  /// The template is "heard.yaml". Its sounds last half a second, and the line two seconds.
  void Begin(const std::string& heard, bool hasMatch = false) {
    const auto sound = [](const std::string& name) {
      return std::pair(name + ".yaml", std::string("AudioAsset: {clips: [beep.sound]}"));
    };
    app.emplace(
        AssetFiles{
            {"heard.yaml", heard},
            {"manager.yaml", "AudioManager: {mixer: sounds/mixer.yaml}\nVoiceManager: {}"},
            {"beep.sound", "{wave: sine, length: 0.45}"},
            {"line.sound", "{wave: sine, length: 1.95}"},
            {"line.yaml", "AudioAsset: {clips: [line.sound]}"},
            {"node_clip.yaml",
             "AnimationClip: {length: 2, events: [[0.5, PlaySoundUnlockEffect], [1.5, PlaySoundCompleteEffect]]}"},
            sound("start"),
            sound("loop"),
            sound("end"),
            sound("shot"),
            sound("high"),
            sound("hit")},
        ClientAppOptions{.Drawing = Draws::Never, .LoadsContent = hasMatch});
    manager = app->Spawn("manager.yaml");
    if (hasMatch) {
      match.emplace(*app);
    } else {
      object = app->Spawn("heard.yaml");
    }
  }

  /// An entity of the match with that template as its graphic.
  Entity* Place(const std::string& blueprint, const std::function<void(Entity*, GameModel&)>& prepare = {}) {
    Entity* placed = nullptr;
    match->Change([&](GameModel& model) {
      placed = model.Scene()->Spawn(blueprint, [&](Entity* entity) {
        SetPosition(entity, {0, 0, -30});
        SetRuntimeLevel(entity, 1);
        SetFaction(entity, model.GetPlayerFaction(0));
        SetGraphic(entity, "heard.yaml");
        if (prepare) prepare(entity, model);
      });
    });
    return placed;
  }

  void Kill(Entity* entity) {
    match->Change([&](GameModel&) { entity->TryGetComponent<HealthComponent>()->Kill(); });
  }

  /// Without the game's own sounds, which real shots bring with them.
  std::vector<std::string> PlayingAfter(double seconds) {
    app->Frames(static_cast<int>(seconds * 32), 1.0 / 32);
    return ListPlayingSounds(*manager, "sounds/");
  }

  std::optional<ClientApp> app;
  std::optional<TestMatch> match;
  Ref<SceneObject> manager;
  Ref<SceneObject> object;
};

TEST_F(AudioComponents, AUnitIsHeardToComeAndDieButNotWhenTheViewCloses) {
  Begin(
      "BaseUnitAudio: {deploySound: start.yaml, deathSound: end.yaml}\nDestructionAudio: {destructionSound: hit.yaml}",
      true);
  Entity* first = Place("raiders");
  Place("raiders");
  EXPECT_THAT(PlayingAfter(0.3), ElementsAre("start", "start"));
  PlayingAfter(0.5);
  Kill(first);
  EXPECT_THAT(PlayingAfter(0.3), UnorderedElementsAre("end", "hit"));
  PlayingAfter(0.5);
  match.reset();
  EXPECT_THAT(PlayingAfter(0.1), IsEmpty());
}

TEST_F(AudioComponents, OnlyANewLowOfHealthIsAHit) {
  Begin("OnHitAudio: {OnHitSound: hit.yaml}");
  for (const auto& [health, isHit] :
       {std::pair(1.0, false), {0.8, true}, {0.8, false}, {0.9, false}, {0.85, false}, {0.7, true}}) {
    object->GetComponent<OnHitAudio>()->SetHealth(Fixed(health), false);
    EXPECT_EQ(PlayingAfter(0).size(), isHit ? 1u : 0u) << health;
    PlayingAfter(1);
  }
}

TEST_F(AudioComponents, AMapNodeIsHeardWhenItsClipSaysSo) {
  Begin(R"(
MapNodeSounds: {unlockEffect: start.yaml, completeEffect: end.yaml}
ClipPlayer: {clip: node_clip.yaml})");
  EXPECT_THAT(PlayingAfter(0.2), IsEmpty());
  EXPECT_THAT(PlayingAfter(0.5), ElementsAre("start"));
  EXPECT_THAT(PlayingAfter(1), ElementsAre("end"));
}

TEST_F(AudioComponents, AStatusEffectIsHeardWhileItShows) {
  Begin("StatusEffectAudio: {start: start.yaml, loop: loop.yaml, end: end.yaml}");
  object->SetActive(false);
  EXPECT_THAT(PlayingAfter(0.1), IsEmpty()) << "it was hidden before its first frame";
  for (int i = 0; i < 2; ++i) {
    object->SetActive(true);
    EXPECT_THAT(PlayingAfter(0.1), UnorderedElementsAre("start", "loop"));
    EXPECT_THAT(PlayingAfter(1), ElementsAre("loop"));
    i == 0 ? object->SetActive(false) : object->Destroy();
    EXPECT_THAT(PlayingAfter(0.2), UnorderedElementsAre("loop", "end")) << "the loop fades";
    EXPECT_THAT(PlayingAfter(0.5), IsEmpty());
  }
}

TEST_F(AudioComponents, ALoopFollowsItsParticlesUntilTheEntityIsGone) {
  Begin(R"(
ParticleSystem: {material: effects/materials/spark.yaml, looping: true, rate: 20, lifetime: 0.25}
LoopingParticleAudio: {start: start.yaml, sound: loop.yaml, end: end.yaml}
)");
  EXPECT_THAT(PlayingAfter(0.1), UnorderedElementsAre("start", "loop"));
  EXPECT_THAT(PlayingAfter(1), ElementsAre("loop"));
  object->GetComponent<ParticleSystem>()->Stop();
  EXPECT_THAT(PlayingAfter(0.5), UnorderedElementsAre("loop", "end"));
  EXPECT_THAT(PlayingAfter(0.5), IsEmpty());

  object->GetComponent<ParticleSystem>()->Play();
  EXPECT_THAT(PlayingAfter(1), ElementsAre("loop"));
  object->GetComponent<IGraphicsDestructionObserver>()->BeforeDestroy();
  EXPECT_THAT(PlayingAfter(1), IsEmpty());
}

TEST_F(AudioComponents, ATurretHumsOnlyWhileItTurns) {
  Begin("TurretAudio: {attackSound: shot.yaml, rotationSound: loop.yaml, destructionSound: end.yaml}");
  TurretAudio& turret = *object->GetComponent<TurretAudio>();
  const auto after = [&](float yaw, float pitch, bool fired, double seconds) {
    turret.UpdateVisuals(yaw, pitch, fired);
    return PlayingAfter(seconds);
  };
  EXPECT_THAT(after(0, 0, true, 0.1), ElementsAre("shot"));
  EXPECT_THAT(after(5, 0, false, 1), ElementsAre("loop"));
  EXPECT_THAT(after(9, 0, false, 1), ElementsAre("loop"));
  EXPECT_THAT(after(9, 0, false, 1), IsEmpty());
  EXPECT_THAT(after(9, 3, false, 1), ElementsAre("loop"));
  turret.BeforeDestroy();
  EXPECT_THAT(after(12, 3, false, 0.2), UnorderedElementsAre("loop", "end"));
  EXPECT_THAT(PlayingAfter(0.5), IsEmpty());
}

TEST_F(AudioComponents, AnEngineClicksAsItTurnsAndIsHeardToFire) {
  Begin("ZozizEngineAudio: {turnSound: hit.yaml, attackSound: shot.yaml}");
  ZozizEngineAudio& engine = *object->GetComponent<ZozizEngineAudio>();
  for (const float angle : {179.f, -179.f, 178.f}) engine.UpdateVisuals({.Angle = angle});
  EXPECT_THAT(PlayingAfter(0), IsEmpty());
  for (const float angle : {177.f, 175.f, 174.f}) engine.UpdateVisuals({.Angle = angle, .Fired = angle == 174});
  EXPECT_THAT(PlayingAfter(0), UnorderedElementsAre("hit", "shot"));
}

TEST_F(AudioComponents, ABeamStartsLateGrowsAndEndsWithItsAim) {
  Begin(R"(
FusionBeamAudio:
  time: 10
  sounds: {start: start.yaml, normalBeam: loop.yaml, normalBeamHit: hit.yaml, highBeam: high.yaml, highBeamHit: end.yaml}
)",
        true);
  const Entity* engine = Place("sling");
  Place("small_gate", [](Entity* gate, GameModel& model) {
    SetPosition(gate, {0, 0, -16});
    SetFaction(gate, model.GetPlayerFaction(1));
  });
  EXPECT_THAT(PlayingAfter(2), IsEmpty());
  const std::string group = match->Item(engine->UID()).GetComponent<ZozizEngineComponent>()->AimGroupID();
  match->Give(CommandAt<core::StartAimCommand>(group, {}));
  match->Give(CommandAt<core::AimCommand>(group, {0, 0, -16}));
  match->Give(CommandAt<core::StopAimCommand>(group, {}));
  EXPECT_THAT(PlayingAfter(1.1), IsEmpty());
  EXPECT_THAT(PlayingAfter(0.3), testing::IsSupersetOf({"start", "loop"}));
  EXPECT_THAT(PlayingAfter(4.5), UnorderedElementsAre("loop", "hit"));
  EXPECT_THAT(PlayingAfter(0.5), UnorderedElementsAre("high", "end"));
  match->Give(CommandAt<core::StartAimCommand>(group, {}));
  EXPECT_THAT(PlayingAfter(0.7), IsEmpty());
}

TEST_F(AudioComponents, UnitsSpeakInTurnAndADyingOneFinishesItsLine) {
  Begin(R"(
VoicePlayer: {deployVoice: start.yaml, deathVoice: line.yaml}
AnimatedDeathDestructor: {}
/Model: {use: models/units/wolf.yaml, AnimationInitializer: {}}
)",
        true);
  Entity* wolf = Place("wolves");
  Entity* returned = Place("shieldmen", [](Entity* unit, GameModel&) { unit->AddComponent<ResurrectedComponent>(); });
  Place("shieldmen");
  EXPECT_THAT(PlayingAfter(0.4), ElementsAre("start"));
  EXPECT_THAT(PlayingAfter(0.5), ElementsAre("start"));
  EXPECT_THAT(PlayingAfter(0.5), IsEmpty()) << "one who has returned from the dead says nothing";

  Kill(wolf);
  EXPECT_THAT(PlayingAfter(0.4), Not(Contains("line"))) << "nor does one who leaves something behind";
  const Ref<SceneObject> graphic = GetEntitySceneObject(match->Item(returned->UID()));
  Kill(returned);
  EXPECT_THAT(PlayingAfter(1.9), Contains("line"));
  EXPECT_TRUE(graphic);
  PlayingAfter(1.2);
  EXPECT_FALSE(graphic);

  Place("shieldmen");
  Entity* late = Place("shieldmen");
  EXPECT_THAT(PlayingAfter(0.2), ElementsAre("start"));
  Kill(late);
  EXPECT_THAT(PlayingAfter(0.5), ElementsAre("line")) << "it fell before the turn of its cry came";
}

TEST_F(AudioComponents, ACryCanWaitForTheFirstTarget) {
  Begin("VoicePlayer: {deployVoice: start.yaml, playDeployOnStart: false, playDeployOnAggro: true}", true);
  Place("raiders");
  EXPECT_THAT(PlayingAfter(0.5), IsEmpty());
  match->Spawn("command_post", 1, {0, 0, -10});
  int frames = 0;
  for (int i = 0; i < 96; ++i) frames += static_cast<int>(std::ranges::count(PlayingAfter(1.0 / 32), "start"));
  EXPECT_NEAR(frames, 16, 2) << "it is heard once";
}

TEST_F(AudioComponents, AGhostTakesItsLineAndItsLoopWithIt) {
  Begin("ResurrectionAudio: {deathVoice: line.yaml, resurrectionLoop: loop.yaml}");
  const Ref<SceneObject> second = app->Spawn("heard.yaml");
  EXPECT_THAT(PlayingAfter(1), UnorderedElementsAre("line", "loop", "loop"));
  second->Destroy();
  EXPECT_THAT(PlayingAfter(1.5), ElementsAre("loop"));
}

}  // namespace

}  // namespace game
