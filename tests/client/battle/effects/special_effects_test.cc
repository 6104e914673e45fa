#include <cmath>

#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/effects/material_utils.h"
#include "client/battle/effects/special_effect_beam.h"
#include "client/battle/effects/special_effect_emitters.h"
#include "client/battle/effects/special_effect_timelines.h"
#include "client/battle/unused/progress_visualizers.h"
#include "engine/models/lighting.h"
#include "engine/models/model_renderer.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {

namespace {

TEST(SpecialEffectsTimelineTest, FiresInOrderLoopsAndWaitsOutStalls) {
  EffectApp app({{"scene.yaml", R"(
/Notes: {EffectNotes: {}}
SpecialEffectsTimeline:
  playOnAwake: true
  looping: true
  delayOnFrameStall: true
  timeline: [{time: 0, invoke: [{Notes.Note: a}]}, {time: 0.5, invoke: [{Notes.Note: b}]}, {time: 1, invoke: [{Notes.Note: c}]}]
)"}});
  app.Pass(0.9);
  EXPECT_EQ(app.Notes(), "ab");
  app.Frames(1, 0.575);  // half a second too long
  EXPECT_EQ(app.Notes(), "");
  app.Pass(1);
  EXPECT_EQ(app.Notes(), "c");
  app.Pass(0.1);
  EXPECT_EQ(app.Notes(), "a");

  app.Get<SpecialEffectsTimeline>().PlayOnce();
  EXPECT_EQ(app.Notes(), "a");
  app.Pass(5);
  EXPECT_EQ(app.Notes(), "bc");
}

TEST(SpecialEffectsTimelineTest, ProgressFiresOnceUntilItDrops) {
  EffectApp app({{"scene.yaml", R"(
/Notes: {EffectNotes: {}, active: false}
SpecialEffectsProgressTimeline:
  timeline: [{time: 0.25, invoke: [{Notes.Note: a}]}, {time: 0.5, invoke: [{Notes.Note: b}]}]
  onReset: {invoke: [{Notes.Note: "!"}]}
)"}});
  auto& timeline = app.Get<SpecialEffectsProgressTimeline>();
  for (const auto& [progress, notes] : std::initializer_list<std::pair<float, std::string>>{
           {0.0f, ""}, {0.3f, "a"}, {0.25f, ""}, {0.6f, "b"}, {1.0f, ""}, {0.95f, ""}, {0.2f, "!"}, {2.0f, "ab"}}) {
    timeline.SetProgress(progress);
    EXPECT_EQ(app.Notes(), notes) << progress;
  }
  timeline.SetIsAttacking(true);
  EXPECT_TRUE(app.Root->FindChild("Notes")->IsActive());
}

TEST(SpecialEffectEmittersTest, EmitAtTheirRatesAndReportDeaths) {
  EffectApp app({{"left.yaml", "tag: Left"}, {"scene.yaml", R"(
/Notes: {EffectNotes: {}}
/Charge:
  ParticleSystem: {lifetime: 9}
  SpecialEffectProgressSpawner: {emissionRate: {linear: [[0, 0], [4, 60]]}, normalizedTime: false}
/Dense:
  ParticleSystem: {lifetime: 9}
  SpecialEffectDensify: {emissionRate: {linear: [[0, 0], [1, 20]]}, rotationMin: [1, 0, 0], rotationMax: [1, 0, 0]}
/Mine:
  ParticleSystem: {looping: true, lifetime: 9}
  SpecialEffectMine: {blink: .}
  SpecialEffectsEventListeners: {timeline: [{particle: ., invoke: [{Notes.Note: x}]}]}
  TimelineProgressSpawner: {triggerValue: 0.5, engineObject: left.yaml}
)"}});
  app.Get<SpecialEffectProgressSpawner>().SetProgress(0.5f);
  app.Get<SpecialEffectMine>().Triggered();
  app.Pass(2.1);
  EXPECT_EQ(app.Get<ParticleSystem>("Charge").Particles().size(), 63u);
  EXPECT_EQ(app.Get<ParticleSystem>("Dense").Particles().size(), 20u);
  EXPECT_THAT(app.Get<ParticleSystem>("Dense").Particles().front().Axis, IsAt(WORLD_RIGHT));
  EXPECT_EQ(app.Notes(), "xxx");

  const size_t roots = app->GetScene().Roots().size();
  for (const float progress : {0.4f, 0.5f, 0.9f}) app.Get<TimelineProgressSpawner>().SetProgress(progress);
  EXPECT_EQ(app->GetScene().Roots().size(), roots + 1);
}

TEST(SpecialEffectPlacementTest, HoldsTurnsAndScales) {
  EffectApp app({{"scene.yaml", R"(
Transform: {position: [1, 2, 3], rotation: [0, 90, 0]}
/Eye: {tag: MainCamera, Transform: {position: [0, 5, -5]}, Camera: {fieldOfView: 45}}
/Level: {SpecialEffectAlign: {localSpace: true, offset: 0.5}}
/Axis: {SpecialEffectAlign: {axis: [0, 0, 9], offset: 2}}
/Origin: {SpecialEffectWorldPlane: {}}
/Facing: {SpecialEffectRotateTowards: {lockXAxis: true}}
/Growing: {Transform: {scale: 2}, SpecialEffectScale: {timeline: [[0, 0], [0.5, 3]]}}
/Zoomed: {FOV_BasedScaler: {cameraReference: Eye, fovReference: [60, 30], scale: [1, 2]}}
/NoRange: {FOV_BasedScaler: {cameraReference: Eye, scale: [3, 4]}}
/Shot:
  /Shadow:
    SpecialEffectAlign: {localSpace: true, offset: 0.5}
    ParticleSystem: {rate: 10, lifetime: 9, speed: 0}
    SpecialEffectTrailSkipFirstFrame: {}
    SpecialEffectWorldMovementCompensation: {}
)"}});
  EXPECT_FALSE(app.Get<ParticleSystem>().IsEmitting());
  app.Pass(0.5);
  for (const float tilt : {20.f, 50.f, 80.f}) {
    app.Get<Transform>("Shot").SetEulerAngles({tilt, 0, 0});
    app.Get<Transform>("Shot").SetPosition({7, 90 - tilt, tilt});
    app.Frames(1);
  }
  EXPECT_THAT(app.Get<ParticleSystem>().Particles().front().Position, IsAt({7, 0.5f, 80}));
  app.Pass(0.5);
  EXPECT_THAT(app.Get<Transform>("Level").Position(), IsAt({1, 0.5f, 3}));
  EXPECT_THAT(app.Get<Transform>("Axis").Position(), IsAt({0, 0, 2}));
  EXPECT_THAT(app.Get<Transform>("Origin").TransformPoint(WORLD_FORWARD), IsAt(WORLD_FORWARD));
  EXPECT_THAT(app.Get<Transform>("Facing").Forward(), IsAt(-WORLD_RIGHT));
  EXPECT_THAT(app.Get<Transform>("Growing").LocalScale(), IsAt(Vector3(6)));
  EXPECT_THAT(app.Get<Transform>("Zoomed").LocalScale(), IsAt(Vector3(1.5f)));
  EXPECT_THAT(app.Get<Transform>("NoRange").LocalScale(), IsAt(Vector3(3)));
}

TEST(SpecialEffectBeamTest, ReachesWithinItsLimitsAndColoursOnlyItsOwnMaterial) {
  EffectApp app({{"scene.yaml", R"(
SpecialEffectBeam: {enabled: false, beamTransform: Ray, beamSceneObject: Ray, systems: [A, B], startColor: "#000000", time: 2}
/Ray:
  active: false
  /A: {ParticleSystem: {material: effects/materials/glow.yaml}}
  /B: {ParticleSystem: {}}
)"}});
  SpecialEffectBeam& beam = app.Get<SpecialEffectBeam>();
  beam.ReachTo({100, 0, 0});
  EXPECT_THAT(app.Get<Transform>("Ray").LocalScale(), IsAt({1, 76, 1}));
  app.Pass(1);
  beam.ReachTo({1, 0, 0});
  EXPECT_THAT(app.Get<Transform>("Ray").LocalScale(), IsAt({1, 3, 1}));
  EXPECT_NEAR(app.Get<ParticleSystem>("B").SharedMaterial()->GetColor(MAIN_COLOR).r, 0.5, 1e-3);
  EXPECT_EQ(app.Load<Material>("effects/materials/glow.yaml")->GetColor(MAIN_COLOR), WHITE);
  EXPECT_TRUE(app.Root->FindChild("Ray")->IsActive());

  beam.SetEnabled(true);  // it has no engine that fires
  app.Frames(1);
  EXPECT_FALSE(app.Root->FindChild("Ray")->IsActive());
}

TEST(MaterialParamModifierTest, PlaysAHighlightOnceAtATimeAndRestoresTheColour) {
  EffectApp app({{"scene.yaml", R"(
ModelRenderer: {model: models/units/raider.model}
MaterialParamModifier: {curve: {linear: [[0, 1], [0.5, 0]]}}
)"}});
  const auto highlight = [&] { return app.Get<ModelRenderer>().OwnMaterial().GetColor("_UnitHighlight"); };
  MaterialParamModifier& modifier = app.Get<MaterialParamModifier>();
  modifier.Play();
  EXPECT_EQ(highlight(), Highlight::GetHilightColor(Highlight::Type::Positive));
  app.Pass(0.2);
  modifier.Play();
  app.Pass(0.2);
  EXPECT_NEAR(highlight().a, 0.2, 1e-3);
  EXPECT_EQ(app.Get<ModelRenderer>().SharedMaterial()->GetColor("_UnitHighlight"), Color());
  app.Pass(0.12);
  EXPECT_EQ(highlight(), Color());

  modifier.Play();
  app.Root->SetActive(false);
  EXPECT_EQ(highlight(), Color());
}

TEST(MaterialParamModifierTest, ShowsAProgressInAMaterialOrALight) {
  EffectApp app({{"door.yaml", "Material: {shader: shaders/dissolve.shader}"}, {"scene.yaml", R"(
Transform: {position: [1, 2, 3]}
MeshRenderer: {material: door.yaml}
MaterialParamModifier: {progressVisualiser: true, paramName: _TransitionFactor, curve: {linear: [[0, 2], [1, 4]]},
                        overWriteRender: true, cull: FRONT, renderQueue: 3000}
WorldSpacePivotToMaterial: {materials: [door.yaml]}
Lighting: {sun: [2, 2, 2]}
LightModifier: {timeline: {linear: [[0, 0], [1, 1]]}, useProgress: true}
/Bare: {MaterialParamModifier: {}}
)"}});
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre("Missing material"));
  const Material& material = app.Get<MeshRenderer>().OwnMaterial();
  EXPECT_EQ(material.State()->Culls, Cull::Front);
  EXPECT_EQ(material.Queue(), 3000);
  app.Get<MaterialParamModifier>().SetProgress(0.5f);
  EXPECT_FLOAT_EQ(material.GetFloat("_TransitionFactor"), 3);
  app.Get<MaterialParamModifier>().SetProgress(1);
  EXPECT_FLOAT_EQ(material.GetFloat("_TransitionFactor"), 2);

  app.Get<LightModifier>().SetProgress(0.5f);
  app.Pass(1.4);
  EXPECT_THAT(Lighting::Current().Sun, IsAt(Vector3(0.4f)));
  EXPECT_EQ(app.Load<Material>("door.yaml")->GetVector("_PivotLocation"), Vector4(1, 2, 3, 0));

  EXPECT_EQ(MaterialUtils::BlendInfrontMaterial().State()->DepthTest, Comparison::Always);
  EXPECT_THROW(MaterialUtils::CreateMaterial("shaders/none.shader"), std::runtime_error);
}

TEST(BatchedParticles, AreNotTurnedByTheCameraThatPaintsShadows) {
  EffectApp app({{"scene.yaml", R"(
/Camera: {Transform: {position: [0, 2, -20]}, Camera: {background: "#000000"}}
/Batched:
  Transform: {position: [-2, 3, 0]}
  ParticleSystem: &star {bursts: [{count: 1}], lifetime: 100, size: 3}
  BatchedParticles: {material: battle/effects/parts/air.yaml, sprite: ui/shapes/circle.svg}
/Single: {Transform: {position: [2, 3, 0]}, ParticleSystem: {<<: *star, material: effects/materials/glow.yaml}}
/Land: {Lighting: {}, Ground: {size: 64, resolution: 64}}
)"}},
                Draws::ForPictures);
  app.Frames(2);
  // The ground is painted while the first picture is drawn.
  const Picture first = app.TakePicture(), second = app.TakePicture();
  for (int x = 16; x < 112; x += 4) EXPECT_THAT(first.At(x, 76), IsColor(second.At(x, 76).Pack() >> 8)) << x;
}

TEST(BatchedParticles, DrawTheSolidsOfAllSystemsLikeOneAlone) {
  EffectApp app({{"scene.yaml", R"(
/Camera: {Transform: {position: [0, 0, -20]}, Camera: {background: "#000000"}}
/Single: {ParticleSystem: &debris {drawnAs: Debris, bursts: [{count: 60}], lifetime: 9, color: "#F08040", material: effects/materials/solid.yaml}}
/Batched: {active: false, ParticleSystem: {<<: *debris, material: ~}, BatchedParticles: {material: effects/materials/solid.yaml}}
)"}},
                Draws::ForPictures);
  const auto photograph = [&](const char* name) {
    app.Frames(1);
    float i = 0;
    for (Particle& particle : app.Get<ParticleSystem>(name).Particles()) {
      particle.Position = {std::fmod(i, 10) - 4.5f, i / 10 - 3, 0};
      particle.Axis = WORLD_UP;
      particle.Angle = 6 * i++;
    }
    return app.TakePicture();
  };
  const Picture alone = photograph("Single");
  app.Root->FindChild("Single")->SetActive(false);
  app.Root->FindChild("Batched")->SetActive(true);
  const Picture batched = photograph("Batched");
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 2);
  int lit = 0;
  for (int y = 0; y < 128; ++y) {
    for (int x = 0; x < 128; ++x) {
      ASSERT_THAT(batched.At(x, y), IsColor(alone.At(x, y).Pack() >> 8, 4)) << x << ' ' << y;
      lit += batched.At(x, y).r > 60;
    }
  }
  EXPECT_GT(lit, 500);
}

}  // namespace

}  // namespace game
