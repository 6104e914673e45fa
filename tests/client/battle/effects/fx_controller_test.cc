#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/fx_anim_events_manager.h"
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

}  // namespace

}  // namespace game
