#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/key_reveal_effects.h"
#include "schemas/reward_keys.pb.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* LOOPING_EFFECT = R"(
FXController: {endEffect: End, properties: {destroyOnEnd: true, destroyDelay: 0.5}}
ParticleSystem: {looping: true, rate: 50, lifetime: 0.1, shape: {form: Mesh}}
ColorizableFX: {}
/End: {ParticleSystem: {looping: true, startDelay: 0.2, duration: 0.6, bursts: [{count: 3}], color: "#00FF00"}}
)";

TEST(FXControllerTest, PlaysItsEndEffectOnlyWhenStoppedAndOutlivesIt) {
  EffectApp app({{"scene.yaml", LOOPING_EFFECT}});
  FXController& effect = app.Get<FXController>();
  effect.SetCurrentColor({1, 0, 0, 1});
  effect.Play();
  app.Pass(0.4);
  EXPECT_EQ(app.Get<ParticleSystem>().Particles().front().StartColor, (Color{1, 0, 0, 1}));
  EXPECT_TRUE(app.Get<ParticleSystem>("End").Particles().empty());

  effect.Stop();
  app.Pass(0.74);
  EXPECT_TRUE(app.Get<ParticleSystem>().Particles().empty());
  ASSERT_EQ(app.Get<ParticleSystem>("End").Particles().size(), 3u);
  EXPECT_EQ(app.Get<ParticleSystem>("End").Particles().front().StartColor, (Color{0, 1, 0, 1}));
  EXPECT_TRUE(effect.IsPlaying());
  app.Pass(0.1);
  EXPECT_FALSE(app.Root);
}

TEST(FXControllerTest, WaitsForPlayAndItsDelayAndRunsTheEffectsBelowIt) {
  EffectApp app({{"scene.yaml", R"(
FXController: {properties: {playOnAwake: false, playDelay: 0.3}}
/Sparks: {ParticleSystem: {bursts: [{count: 1}]}}
/Shaken: {CameraShake: {shakeProperties: {duration: 9}}}
)"}});
  FXController& effect = app.Get<FXController>();
  app.Pass(0.5);
  EXPECT_FALSE(effect.IsPlaying());

  effect.Play();
  app.Pass(0.2);
  EXPECT_TRUE(app.Get<ParticleSystem>().Particles().empty());
  app.Pass(0.2);
  EXPECT_EQ(app.Get<ParticleSystem>().Particles().size(), 1u);
  app.Pass(2);
  EXPECT_TRUE(effect.IsPlaying()) << "the shake goes on";
  effect.Stop();
  EXPECT_FALSE(effect.IsPlaying());
}

TEST(FXAnimEventsManagerTest, MakesEachEffectOnceForEachSocketAndKeepsTheGraphicWhileOnePlays) {
  EffectApp app({{"effect.yaml", LOOPING_EFFECT},
                 {"group.yaml", R"(
FXControllerGroup:
  effects:
  - &glow {fxController: effect.yaml, socketName: HAND, useUnitColor: true, color: "#FFFFFF00"}
  - *glow
  - {fxController: effect.yaml, socketName: Tail}
  - {socketName: Hand}
)"},
                 {"scene.yaml", R"(
/Model:
  ModelRenderer: {model: models/units/raider.model}
  UnitColor: {type: Enemy}
  FXAnimEventsManager: {sockets: [Hand, Other/hand], skinnedMeshRenderer: .}
  /Hand: {BoneSocket: {bone1: Model, bone2: Other, blendFactor: 0.25}}
  /Other: {Transform: {position: [8, 0, 0]}, /hand: {BoneSocket: {}}}
)"}});
  FXAnimEventsManager& manager = app.Get<FXAnimEventsManager>();
  const Ref<FXControllerGroup> group = app.Load<FXControllerGroup>("group.yaml");
  const auto effects = [&] { return app.Root->GetComponentsInChildren<FXController>(); };
  manager.StopFX(group);
  manager.PlayFX(group);
  manager.PlayFX(group);
  app.Frames(1);
  ASSERT_EQ(effects().size(), 2u);
  EXPECT_EQ(effects()[0]->CurrentColor(), (Color{1, 0.1f, 0, 0}));
  EXPECT_THAT(effects()[0]->GetTransform().Position(), IsAt({2, 0, 0}));
  EXPECT_TRUE(effects()[0]->Emitters()[0]->Settings().Shape.Surface);

  manager.StopFX(group);
  manager.PlayFX(group);
  EXPECT_EQ(effects().size(), 4u) << "those that destroy themselves aren't used again";
  manager.PlayFX(nullptr);
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("effectsGroup is null")));

  manager.DestroyGraphic();
  app.Pass(0.4);
  EXPECT_TRUE(app.Root);
  app.Pass(0.2);
  EXPECT_FALSE(app.Root);
}

TEST(FXControllerSpawnerTest, ReportsTemplatesThatItCantUse) {
  EffectApp app({{"plain.yaml", "/Child: {}"},
                 {"scene.yaml", "/A: {FXControllerSpawner: {}}\n/B: {FXControllerSpawner: {template: plain.yaml}}"}});
  EXPECT_THAT(app.TakeErrors(), ElementsAre(HasSubstr("m_Template is null"), HasSubstr("has no FXController")));
}

constexpr const char* KEY_REVEAL_SCENE = R"(
Lighting: {}
GachaStartController: {gachaKeyRevealEffect: Key, doorDissolveEffect: Door, cameraShake: Eye, intensity: ImpactHeavy}
SpawnEffectController: {spawnEffect: Key, gateCameraShake: Eye, gateCameraShake_prop: {duration: 2}}
/Eye: {Transform: {position: [0, 1, -3]}, Camera: {background: "#000000"}, CameraShake: {}}
/Key: {layer: 3, FXControllerSpawner: {template: key.yaml}}
/Door:
  ModelRenderer: {model: models/units/raider.model, material: door.yaml, castsShadow: false}
  DissolveController: {gateDoorMaterial: door.yaml, startDelay: 0.5, dissolveSpeed: 2}
)";

class KeyRevealTest : public testing::Test {
 protected:
  int CountDoorPixels() {
    return static_cast<int>(
        std::ranges::count_if(app.TakePicture().Pixels, [](Color32 pixel) { return pixel.r + pixel.b > 0; }));
  }

  EffectApp app{{{"key.yaml", "FXController: {properties: {playOnAwake: false}}\n/Sparks: {ParticleSystem: {}}"},
                 {"door.yaml", "Material: {shader: shaders/dissolve.shader}"},
                 {"scene.yaml", KEY_REVEAL_SCENE}},
                Draws::ForPictures};
};

TEST_F(KeyRevealTest, ATrainingKeyOnlyDissolvesTheDoorAndShakes) {
  core::GachaKey key;
  key.set_type(core::Training);
  GachaStartController& start = app.Get<GachaStartController>();
  start.InitializeGachaEffect(key);
  start.Play();
  const int whole = CountDoorPixels();
  app.Pass(0.48);
  EXPECT_FALSE(start.IsPlaying());

  app.Pass(0.3);
  EXPECT_TRUE(app.Get<CameraShake>().IsPlaying());
  EXPECT_EQ(dynamic_cast<HapticsStandIn&>(app->GetDevice().Haptics()).Calls().size(), 1u);
  EXPECT_THAT(CountDoorPixels(), testing::AllOf(testing::Gt(whole / 5), testing::Lt(whole * 9 / 10)));
  app.Pass(0.3);
  EXPECT_FALSE(app.Root->FindChild("Door")->IsActive());
  EXPECT_EQ(app.Load<Material>("door.yaml")->GetFloat("_TransitionFactor"), 0);

  key.set_forgetime(5);
  start.InitializeGachaEffect(key);
  start.Play();
  EXPECT_TRUE(app.Get<FXController>().IsPlaying());
  app.Get<DissolveController>().Stop();
  app.Pass(1.5);
  EXPECT_TRUE(app.Root->FindChild("Door")->IsActive()) << "it was stopped during its delay";
}

TEST_F(KeyRevealTest, ARewardPlaysItsEffectOnTheSpawnersLayerAndShakes) {
  SpawnEffectController& spawn = app.Get<SpawnEffectController>();
  spawn.Play();
  EXPECT_TRUE(app.Get<ParticleSystem>().IsPlaying());
  EXPECT_EQ(app.Get<ParticleSystem>().Owner().Layer(), 3);
  app.Pass(1.5);
  EXPECT_TRUE(spawn.IsPlaying());
  app.Pass(0.6);
  EXPECT_FALSE(spawn.IsPlaying());
}

}  // namespace

}  // namespace game
