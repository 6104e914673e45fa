#include "client/battle/unused/animation_event_effect.h"
#include "client/battle/unused/fade_line_renderer.h"
#include "client/battle/unused/progress_visualizers.h"
#include "engine/animation/animator.h"
#include "engine/models/model_renderer.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

const ClientAppOptions WITHOUT_CONTENT = {.Drawing = Draws::Never, .LoadsContent = false};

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

TEST(FadeLineRendererTest, ALineFadesEdgeOnFromOneSideOnly) {
  EXPECT_EQ(FadeLineRenderer::GetOpacity(WORLD_FORWARD, -WORLD_RIGHT), 0);
  EXPECT_EQ(FadeLineRenderer::GetOpacity(WORLD_FORWARD, WORLD_RIGHT), 1);
  EXPECT_NEAR(FadeLineRenderer::GetOpacity(WORLD_FORWARD, {-0.9165f, 0, 0.4f}), 0.5, 1e-4);
}

}  // namespace
}  // namespace game
