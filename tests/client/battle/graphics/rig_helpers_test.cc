#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/unused/animation_event_effect.h"
#include "client/battle/unused/progress_visualizers.h"
#include "engine/animation/animator.h"
#include "engine/effects/particle_system.h"
#include "engine/models/model_renderer.h"
#include "simulation/combat/animation_component.h"
#include "simulation/math/stored_fixed.h"
#include "tests/client/client_app.h"

namespace game {

namespace {

const ClientAppOptions WITHOUT_CONTENT = {.Drawing = Draws::Never, .LoadsContent = false};

TEST(AnimationInitializer, FillsInDefaultsAndScalesDurations) {
  ClientApp app({{"c.yaml", "AnimationClip: {length: 1}"}, {"unit.yaml", R"(
ClipPlayer: {clips: {w: c.yaml, a: c.yaml, b: c.yaml}}
AnimationInitializer: {settings: [{identifier: z, speed: 0}, {identifier: a, alternativeAnimation: b, speed: 2}]}
)"}},
                WITHOUT_CONTENT);
  const AnimationInitializer& initializer = *app.Spawn("unit.yaml")->GetComponent<AnimationInitializer>();
  std::string names;
  for (const auto& settings : initializer.Settings()) names += settings.Identifier;
  EXPECT_EQ(names, "awz");

  const auto durationOf = [&](const char* name) {
    core::AnimationData data;
    data.set_identifier(name);
    *data.mutable_sduration() = ToStored(3);
    return GetDuration(initializer.Modify(data));
  };
  EXPECT_EQ(durationOf("a"), Fixed(1.5));
  EXPECT_EQ(durationOf("z"), Fixed::MaxValue);
  EXPECT_EQ(durationOf("unknown"), 3);
}

TEST(ProgressVisualizers, FadeAModelAndComplainOfAMissingClip) {
  ClientApp app({{"fade.yaml", R"(
FadeProgressVisualizer: {renderer: Keg}
/Keg: {ModelRenderer: {model: models/scenery/keg.model}, AnimationProgressSync: {}}
)"}},
                WITHOUT_CONTENT);
  const Ref<SceneObject> object = app.Spawn("fade.yaml");
  object->GetComponent<FadeProgressVisualizer>()->SetProgress(0.75f);
  app.Frames(1);
  EXPECT_EQ(object->GetComponentInChildren<ModelRenderer>()->Tint().a, 0.25f);
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre("Missing Animation Clip"));
}

TEST(SoftFollow, DoesNotShiverWithItsEntityButKeepsUpWithIt) {
  ClientApp app({{"entity.yaml", "{/Graphic: {SoftFollow: {}}}"}}, WITHOUT_CONTENT);
  const Ref<SceneObject> entity = app.Spawn("entity.yaml");
  const Transform& graphic = entity->FindChild("Graphic")->GetTransform();
  app.Frames(2);
  float left = 0, right = 0;
  for (int i = 0; i < 60; ++i) {
    entity->GetTransform().SetPosition({i / 4 % 2 == 0 ? 0.1f : -0.1f, 0, 0});  // at 60 frames a second
    app.Frames(1);
    left = std::min(left, graphic.Position().x);
    right = std::max(right, graphic.Position().x);
  }
  EXPECT_LT(right - left, 0.1f);

  entity->GetTransform().SetPosition({0, 0, 9});
  entity->GetTransform().SetEulerAngles({0, 90, 0});
  app.Frames(1);
  EXPECT_NEAR(graphic.Position().z, 8.5f, 0.01f);
  EXPECT_THAT(graphic.EulerAngles().y, testing::AllOf(testing::Gt(5), testing::Lt(45)));
  app.Frames(60);
  EXPECT_EQ(graphic.LocalPosition(), Vector3(0));
  EXPECT_EQ(graphic.LocalEulerAngles(), Vector3(0));
}

TEST(SyncedAnimationState, KeepsALateAnimatorInStep) {
  ClientApp app(
      {{"flag.yaml", "Animator: {controller: states.yaml}"},
       {"states.yaml",
        "AnimatorController: {states: {Waving: {length: 2, loop: true, behaviours: [SyncedAnimationState]}}}"}},
      WITHOUT_CONTENT);
  const Ref<Animator> first = app.Spawn("flag.yaml")->GetComponent<Animator>();
  app.Frames(135);
  const Ref<Animator> second = app.Spawn("flag.yaml")->GetComponent<Animator>();
  app.Frames(10);
  EXPECT_NEAR(first->CurrentNormalizedTime() - second->CurrentNormalizedTime(), 1, 0.011f);
}

TEST(AnimationEventEffect, MovesItsOneEffectAndPlaysItAgain) {
  ClientApp app({{"flash.yaml", R"(
SpecialEffectsTimeline: {timeline: [{time: 0, invoke: [{Light.SetActive: true}]}]}
/Light: {active: false}
)"},
                 {"unit.yaml", R"(
AnimationEventEffect: {effectTemplate: flash.yaml, targetParents: [Left, Right]}
/Left: {}
/Right: {Transform: {position: [3, 0, 0]}}
)"}},
                WITHOUT_CONTENT);
  const Ref<SceneObject> unit = app.Spawn("unit.yaml");
  AnimationEventEffect& player = *unit->GetComponent<AnimationEventEffect>();
  player.PlayEffect();
  const Ref<SceneObject> light = unit->FindChild("Left/flash/Light");
  EXPECT_TRUE(light->IsActive());

  light->SetActive(false);
  player.PlayEffectCustomTarget(-1);
  EXPECT_FALSE(light->IsActive());
  player.PlayEffectCustomTarget(1);
  EXPECT_TRUE(light->IsActive());
  EXPECT_EQ(light->GetTransform().Position().x, 3);
}

TEST(FlyerRig, FollowsBonesAndSpeed) {
  ClientApp app({{"flyer.yaml", R"(
FlyerWingExtender: {target: Wing, targetPosition: [2, 0, 0], maxSpeed: 10}
/Wing: {Transform: {position: [1, 0, 0]}}
/A: {Transform: {position: [0, 4, 0]}}
/B: {Transform: {position: [0, 8, 0], rotation: [0, 90, 0]}}
/Between: {FlyerThruster: {targetBones: [{transform: A}, {transform: B, weight: 0.5}], positionOffset: [1, 0, 0]}}
/Half: {FlyerThruster: {targetBones: [{transform: B, weight: 0.5}]}}
)"}},
                WITHOUT_CONTENT);
  const Ref<SceneObject> flyer = app.Spawn("flyer.yaml");
  const auto place = [&](const char* name) -> Transform& { return flyer->FindChild(name)->GetTransform(); };
  app.Frames(1);
  EXPECT_EQ(place("Between").Position(), Vector3(1, 6, 0));
  EXPECT_NEAR(place("Between").EulerAngles().y, 45, 0.01f);
  EXPECT_EQ(place("Half").Position(), Vector3(0, 4, 0));

  for (int frame = 1; frame <= 100; ++frame) {
    flyer->GetTransform().SetPosition({0, 0, 0.1f * static_cast<float>(frame)});  // half its greatest speed
    app.Frames(1);
  }
  app.Frames(1, 0);
  EXPECT_NEAR(place("Wing").LocalPosition().x, 2, 0.01f);
}

TEST(ParticleSystemEmitter, EmitsEvenlyAlongItsWayOrOnTime) {
  ClientApp app({{"emitters.yaml", R"(
/Way: {ParticleSystem: &system {lifetime: 100}, ParticleSystemEmitter: {type: DISTANCE}}
/Stuck: {ParticleSystem: *system, ParticleSystemEmitter: {type: DISTANCE, distancePerSpawn: 0}}
/Timed: {ParticleSystem: *system, ParticleSystemEmitter: {target: Way, count: 2, nextSpawnTime: 0.5}}
)"}},
                WITHOUT_CONTENT);
  const Ref<SceneObject> root = app.Spawn("emitters.yaml");
  const auto places = [&](const char* name) {
    std::vector<float> xs;
    for (const Particle& particle : root->FindChild(name)->GetComponent<ParticleSystem>()->Particles()) {
      xs.push_back(particle.Position.x);
    }
    return xs;
  };
  app.Frames(1);
  root->GetTransform().SetPosition({2.5f, 0, 0});
  app.Frames(1);
  EXPECT_THAT(places("Way"), testing::ElementsAre(1, 2));
  root->GetTransform().SetPosition({3, 0, 0});
  app.Frames(50);
  EXPECT_THAT(places("Timed"), testing::ElementsAre(1, 1, 2, 2, 3, 3));
  EXPECT_THAT(places("Stuck"), testing::IsEmpty());
}

}  // namespace

}  // namespace game
