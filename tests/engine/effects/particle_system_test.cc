/*
 * Plays particle effects written as YAML, each in a small client of its own, and compares the
 * particles with values worked out by hand. A ParticleScene starts the client, spawns the effect
 * and finds the system on its root. A test then moves time on with Frame() or Frames() and reads
 * the particles, the built mesh or the number of draw calls. Several tests begin with a frame of
 * zero seconds, which starts the effect and releases bursts due at once without ageing them.
 */
#include "engine/effects/particle_system.h"

#include <cmath>
#include <functional>
#include <string>
#include <vector>

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/camera.h"
#include "engine/unused/particle_player.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

/// One effect in a client of its own.
struct ParticleScene {
  explicit ParticleScene(const std::string& yaml) : Client({{"effect.yaml", yaml}}, {40, 40}) {}

  Ref<ParticleSystem> Find(const char* name) const { return Root->FindChild(name)->GetComponent<ParticleSystem>(); }
  /// It sees from -1 to 1 on x and y.
  void AddCamera() const {
    const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->SetOrthographicSize(1);
    camera->GetTransform().SetPosition({0, 0, -5});
  }

  // The order of the members matters: Client spawns Root, and Root is searched for System. System
  // is empty if the effect has no ParticleSystem on its root.
  ScreenApp Client;
  Ref<SceneObject> Root = Client.Spawn("effect");
  Ref<ParticleSystem> System = Root->GetComponent<ParticleSystem>();
};

TEST(ParticleSystemTest, AMovingEmitterLeavesTheSameParticlesAtEveryFrameRate) {
  for (const int frames : {1, 7, 60, 240}) {
    ParticleScene scene(R"(ParticleSystem: {rate: 10, bursts: [{time: 0.25}], lifetime: 5, speed: 4, gravity: 10,
                                            drag: 2, shape: {form: Box, size: 0}})");
    scene.Client->Frame(0);
    for (int frame = 1; frame <= frames; ++frame) {
      scene.Root->GetTransform().SetPosition({20.0f * static_cast<float>(frame) / static_cast<float>(frames), 0, 0});
      scene.Client->Frame(1.0 / frames);
    }
    const float births[] = {0.1f, 0.2f, 0.25f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f, 0.9f, 1};
    ASSERT_THAT(scene.System->Particles(), SizeIs(std::size(births))) << frames;
    for (size_t i = 0; i < std::size(births); ++i) {
      // The speed goes from 4 upwards towards 5 downwards.
      const float age = 1 - births[i];
      // Gravity 10 against drag 2 gives a final speed of 10 / 2 = 5 downwards. The speed at an age
      // is therefore 9 * exp(-2 * age) - 5, and this is its integral. The burst, aged 0.75, is at
      // about -0.25.
      const float height = 9 * (1 - std::exp(-2 * age)) / 2 - 5 * age;
      // A particle starts where the emitter was at its birth, even within a frame: the burst at
      // 0.25 seconds starts at x = 5, though with one frame the emitter jumps from 0 to 20.
      EXPECT_THAT(scene.System->Particles()[i].Position, IsNear(Vector3(20 * births[i], height, 0))) << frames;
    }
  }
}

TEST(ParticleSystemTest, TheScheduleDecidesHowManyAreAlive) {
  struct Case {
    std::string Fields;
    double Seconds;
    size_t Alive;
    bool IsPlaying;
  };
  // Unless told otherwise a system emits for 1 second and its particles live for 1. Loops of 0.3
  // seconds release bursts at 0, 0.3, 0.6 and 0.9; at 1.1 the first is dead and 15 particles
  // remain. After eight hours 20 particles by rate, aged 0 to 1.9, and two bursts, aged 0 and 1,
  // make 22. The last case ends at the default cap of 200.
  const Case cases[] = {
      {"bursts: [{count: 5}]", 0, 5, true},
      {"bursts: [{count: 5}], startDelay: 1", 0.9, 0, true},
      {"bursts: [{count: 5}], startDelay: 1", 1, 5, true},
      {"bursts: [{count: 5}], lifetime: 3", 2, 5, true},
      {"bursts: [{count: 5}]", 2, 0, false},
      {"bursts: [{count: 5}], duration: 0", 0.5, 5, true},
      {"bursts: [{count: 5}], looping: true, duration: 0.3", 1.1, 15, true},
      {"bursts: [{count: 5}], maxParticles: 3", 0.5, 3, true},
      {"rate: 10, lifetime: 9", 3, 10, true},
      {"rate: 10, looping: true, prewarm: true, lifetime: 1.95", 0, 20, true},
      {"rate: 10, looping: true, emits: false", 3, 0, true},
      {"rate: 10, playOnEnable: false", 0.5, 0, false},
      {"rate: 10, bursts: [{count: 1}], looping: true, lifetime: 1.95", 8 * 3600, 22, true},
      {"rate: 1e9, bursts: [{count: 1}], duration: 0, looping: true, lifetime: 1e9", 8 * 3600, 200, true},
  };
  for (const Case& wanted : cases) {
    // One long frame must give the same result as ten short ones, even if it lasts eight hours.
    for (const int frames : {1, 10}) {
      ParticleScene scene("ParticleSystem: {" + wanted.Fields + "}");
      scene.Client.Frames(frames, wanted.Seconds / frames);
      EXPECT_THAT(scene.System->Particles(), SizeIs(wanted.Alive)) << wanted.Fields << " in " << frames;
      EXPECT_EQ(scene.System->IsPlaying(), wanted.IsPlaying) << wanted.Fields;
    }
  }
}

TEST(ParticleSystemTest, ShapesPlaceAndAimTheirParticles) {
  using Check = std::function<bool(Vector3 position, Vector3 velocity)>;
  const auto isAbout = [](float a, float b) { return std::abs(a - b) < 1e-3f; };
  // The speed is 1, so dot(p, v) equals the length of p only if the particle flies straight away
  // from the centre. A cone of 60 degrees allows v.y down to cos(60°) = 0.5. A Mesh shape that
  // names no renderer emits from the origin.
  const std::pair<std::string, Check> cases[] = {
      {"form: Point", [&](Vector3 p, Vector3) { return p == Vector3(0); }},
      {"form: Sphere, radius: 2",
       [&](Vector3 p, Vector3 v) { return length(p) <= 2 && isAbout(dot(p, v), length(p)); }},
      {"form: Hemisphere, hollow: true", [&](Vector3 p, Vector3) { return isAbout(length(p), 1) && p.y >= 0; }},
      {"form: Circle, hollow: true", [&](Vector3 p, Vector3 v) { return p.y == 0 && isAbout(dot(p, v), 1); }},
      {"form: Cone, angle: 60", [&](Vector3 p, Vector3 v) { return p.y == 0 && v.y >= 0.499f && dot(p, v) >= 0; }},
      {"form: Box, size: [4, 0, 2]", [&](Vector3 p, Vector3) { return std::abs(p.x) <= 2 && std::abs(p.z) <= 1; }},
      {"form: Mesh", [&](Vector3 p, Vector3) { return p == Vector3(0); }},
  };
  for (const auto& [shape, fits] : cases) {
    ParticleScene scene("ParticleSystem: {speed: 1, lifetime: [1, 3], shape: {" + shape + "}}");
    scene.System->Emit(200);
    Vector3 mean(0);
    float meanLifetime = 0;
    for (const Particle& particle : scene.System->Particles()) {
      ASSERT_TRUE(fits(particle.Position, particle.Velocity)) << shape;
      ASSERT_NEAR(glm::length(particle.Velocity), 1, 1e-4) << shape;
      mean += (particle.Position + particle.Velocity) / 200.0f;
      meanLifetime += particle.StartLifetime / 200;
    }
    // Lopsided directions would pull the mean away from the axis. The height is left out because
    // some shapes aim upwards.
    EXPECT_LT(std::hypot(mean.x, mean.z), 0.35f) << shape;
    EXPECT_NEAR(meanLifetime, 2, 0.15);
  }
}

TEST(ParticleSystemTest, AMeshEmitsByTheAreaOfItsTriangles) {
  ParticleScene scene(R"(
ParticleSystem: {speed: 1, maxParticles: 1000, shape: {form: Mesh, renderer: Body}}
/Body: {Transform: {position: [0, 5, 0]}, MeshRenderer: {}})");
  const Owned<Mesh> mesh = CreateAsset<Mesh>();
  // The first triangle has an area of 3 * 1 / 2 = 1.5 and the second one of 0.5, so about 750 of
  // 1000 particles belong on the first, where x is positive.
  mesh->Edit().Positions = {{0, 0, 0}, {0, 0, 1}, {3, 0, 0}, {-1, 0, 0}};
  mesh->Edit().Indices = {0, 1, 2, 0, 3, 1};
  scene.Root->GetComponentInChildren<MeshRenderer>()->SetMesh(mesh.get());
  scene.System->Emit(1000);
  int onLarge = 0;
  for (const Particle& particle : scene.System->Particles()) {
    const Vector3 position = particle.Position;
    ASSERT_EQ(position.y, 5);
    // The sloping edges are x / 3 + z = 1 on the large triangle and -x + z = 1 on the small one;
    // the maximum picks the edge for the side the particle is on.
    ASSERT_LE(std::max(position.x / 3, -position.x) + position.z, 1.001f);
    ASSERT_THAT(particle.Velocity, IsNear(WORLD_UP));
    onLarge += position.x > 0;
  }
  EXPECT_NEAR(onLarge, 750, 50);
}

TEST(ParticleSystemTest, ParticlesFollowTheirSpaceAndFallInTheWorld) {
  const std::pair<std::string, float> cases[] = {{"World", 0}, {"Local", 3}, {"Custom", 7}};
  for (const auto& [space, x] : cases) {
    ParticleScene scene(R"(
/Raft: {Transform: {rotation: [90, 0, 0], scale: 4}}
/Emitter:
  Transform: {rotation: [0, 0, 90], scale: 2}
  ParticleSystem: {bursts: [{}], lifetime: 9, gravity: 2, customSpace: Raft, space: )" +
                        space + "}");
    const Ref<ParticleSystem> system = scene.Find("Emitter");
    scene.Client->Frame(0);
    system->GetTransform().SetPosition({3, 0, 0});
    scene.Root->FindChild("Raft")->GetTransform().SetPosition({7, 0, 0});
    scene.Client->Frame(1);
    scene.Root->FindChild("Raft")->DestroyImmediate();
    // The raft is already gone here, so the particles must keep the world positions they had with
    // it.
    system->SetSpace(ParticleSystem::Space::World);
    // Gravity pulls down in the world whatever the rotations are, but grows with the emitter's
    // scale: 2 * 1 * 1 / 2 = 1, times 2. The raft's scale of 4 has no part in it.
    EXPECT_THAT(system->Particles()[0].Position, IsNear(Vector3(x, -2, 0))) << space;
    EXPECT_NEAR(system->Particles()[0].StartSize, 2, 1e-4) << space;
  }
}

TEST(ParticleSystemTest, CodeEmitsAndChangesParticles) {
  ParticleScene scene(R"(
ParticleSystem: {playOnEnable: false, sources: [Left, Gone, Right], size: 2, sizeOverLife: {linear: [[0, 1], [1, 0]]},
                 colorOverLife: ["#FFFFFF", "#FFFFFF00"], spin: 100, spinOverLife: {linear: [[0, 0], [1, 2]]}}
/Left: {Transform: {position: [-1, 0, 0]}}
/Gone: {}
/Right: {Transform: {position: [1, 0, 0]}})");
  ParticleSystem& system = *scene.System;
  scene.Root->FindChild("Gone")->DestroyImmediate();
  system.SetStartColor({1, 0, 0, 1});
  // The sources take turns and the destroyed one is passed over: Left, Right, Left.
  system.Emit(3);
  system.EmitWith(1, {.Position = Vector3(0, 9, 0), .AxisOfRotation = Vector3(2, 0, 0)});
  system.Particles()[0].RemainingLifetime = 0;
  system.Particles()[1].Velocity = {0, 0, 2};
  scene.Client->Frame(0.5);

  // Read again after the frame, which removed the particle without lifetime. The first is now the
  // one from Right, moved by 2 * 0.5 = 1 along z.
  const std::span<const Particle> particles = system.Particles();
  ASSERT_THAT(particles, SizeIs(3));
  EXPECT_THAT(particles[0].Position, IsNear(Vector3(1, 0, 1)));
  EXPECT_THAT(particles[1].Position, IsNear(Vector3(-1, 0, 0)));
  EXPECT_THAT(particles[2].Position, IsNear(Vector3(0, 9, 0)));
  EXPECT_THAT(particles[2].Axis, IsNear(WORLD_RIGHT));
  // The spin grows from 0 to 200 degrees a second over a life of 1 second, so the angle at t is
  // 100 * t * t, which is 25 at 0.5.
  EXPECT_FLOAT_EQ(particles[0].Angle, 25);
  EXPECT_FLOAT_EQ(system.Settings().CurrentSize(particles[0]), 1);
  EXPECT_EQ(system.Settings().CurrentColor(particles[0]), (Color{1, 0, 0, 0.5f}));
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_TRUE(system.IsAnyAlive());
}

TEST(ParticleSystemTest, AStoppedEffectFinishesAndThenDestroysItself) {
  ParticleScene scene(R"(
ParticleSystem: {playOnEnable: false, destroyWhenDone: true, bursts: [{}], lifetime: 0.1}
/Smoke: {ParticleSystem: {playOnEnable: false, rate: 10, looping: true, lifetime: 2}}
/Unused: {active: false, ParticleSystem: {looping: true}})");
  scene.Client.Frames(2, 1);
  ASSERT_TRUE(scene.Root) << "it hasn't played yet";
  scene.System->Play();
  scene.Client->Frame(1);
  scene.System->Stop();
  EXPECT_FALSE(scene.Find("Smoke")->IsPlaying());
  scene.Client->Frame(0.95);
  // The root's own particle is long dead, but the oldest smoke is only 1.85 seconds old of 2, and
  // the root has to wait for it. The inactive looping child must not hold it up.
  EXPECT_THAT(scene.Find("Smoke")->Particles(), SizeIs(10));
  scene.Client.Frames(2, 1.1);
  EXPECT_FALSE(scene.Root);
}

TEST(ParticleSystemTest, PlayingAgainRepeatsAShotButNotALoop) {
  ParticleScene scene("ParticleSystem: {bursts: [{}]}\n/Loop: {ParticleSystem: {bursts: [{}], looping: true}}");
  scene.Client.Frames(1);
  scene.System->Play();
  scene.System->Play();
  scene.Client.Frames(1);
  // Two calls of Play() before the next frame make one repeat, whose particle joins that of the
  // first shot. The loop is still running and ignores both.
  EXPECT_THAT(scene.System->Particles(), SizeIs(2));
  EXPECT_THAT(scene.Find("Loop")->Particles(), SizeIs(1));
}

class EffectHolder final : public SceneBehaviourCached {
  void OnEnabled() override {
    // When the holder is added its object has no particle system yet, so there is nothing to stop
    // the first time.
    if (GetParticleSystem()) GetParticleSystem()->Stop();
  }
};

TEST(ParticleSystemTest, AParentCanStopItWhileBothAreBeingActivated) {
  ParticleScene scene("/Child: {ParticleSystem: {bursts: [{}]}}");
  const Ref<EffectHolder> holder = scene.Root->AddComponent<EffectHolder>();
  EXPECT_EQ(holder->LogFlag(), "[" + GetClassName(typeid(EffectHolder)) + "]->effect  ");
  scene.Root->AddComponent<ParticleSystem>();
  scene.Client.Frames(1);
  scene.Root->SetActive(false);
  // Stop() runs while the root and its child are being switched on together, and must still keep
  // the child from releasing its burst.
  scene.Root->SetActive(true);
  scene.Client.Frames(1);
  EXPECT_THAT(scene.Find("Child")->Particles(), IsEmpty());
}

TEST(ParticleSystemTest, HandlersMayEmitAndDestroy) {
  ParticleScene scene(R"(
ParticleSystem: {bursts: [{count: 3}], lifetime: 0.1, onBirth: [{Echo.Emit: 2}]}
/Echo: {ParticleSystem: {lifetime: 9, onBirth: [{Emit: 1}]}})");
  scene.Client->Frame(0);
  // Three births ask for 2 echoes each, which makes 6, and each of these emits 1 more. Those 6
  // don't run the handler again, or it would go on without end, so the total is 12.
  EXPECT_THAT(scene.Find("Echo")->Particles(), SizeIs(12));
  int deaths = 0;
  scene.System->Died.Subscribe(&scene.Client, [&] {
    // All three particles die in the same frame, but the third death must not be reported once the
    // root is gone.
    if (++deaths == 2) scene.Root->DestroyImmediate();
  });
  scene.Client->Frame(1);
  EXPECT_EQ(deaths, 2);
}

TEST(ParticleSystemTest, APlayerSwitchesEveryEntryWithTheId) {
  ParticleScene scene(R"(
ParticlePlayer:
  particles: [{id: run, particleSystem: Dust}, {id: run, engineParticleSystem: Puff}, {id: jump, particleSystem: Puff}]
/Dust: {ParticleSystem: {}}
/Puff: {ParticleSystem: {}})");
  const Ref<ParticlePlayer> player = scene.Root->GetComponent<ParticlePlayer>();
  for (const bool isOn : {false, true}) {
    isOn ? player->EnableParticle("run") : player->DisableParticle("run");
    // An entry under particleSystem has only its emission switched while it plays on. One under
    // engineParticleSystem is stopped and played, and its emission flag stays set.
    EXPECT_EQ(scene.Find("Dust")->IsEmitting(), isOn);
    EXPECT_EQ(scene.Find("Puff")->IsPlaying(), isOn);
    EXPECT_TRUE(scene.Find("Dust")->IsPlaying() && scene.Find("Puff")->IsEmitting());
  }
}

TEST(ParticleSystemTest, EachFigureHasItsOutlineAndIsOneDrawCall) {
  // The nine particles share one place, so the bounds are those of a single figure. A square
  // turned by 45 degrees is as wide as its diagonal, and stretching adds the speed times the
  // factor: 1 + 4 * 0.5 = 3.
  const std::pair<std::string, Vector3> cases[] = {
      {"drawnAs: Billboard", {1, 1, 0}},
      {"angle: 45", {std::sqrt(2.0f), std::sqrt(2.0f), 0}},
      {"drawnAs: Flat", {1, 0, 1}},
      {"drawnAs: Flat, orientation: [0, 0, 90]", {0, 1, 1}},
      {"drawnAs: Stretched, speed: 4, stretch: 0.5, shape: {form: Box, size: 0}", {1, 3, 0}},
      {"drawnAs: Stretched", {1, 1, 0}},
      {"drawnAs: Ball", {1, 1, 1}},
  };
  for (const auto& [fields, size] : cases) {
    ParticleScene scene("ParticleSystem: {material: effects/materials/ribbon.yaml, bursts: [{count: 9}], " + fields +
                        "}");
    scene.AddCamera();
    scene.Client->Frame(0);
    EXPECT_THAT(scene.System->BuiltMesh()->GetBounds().Size(), IsNear(size)) << fields;
    EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 1);
    // The view ends at x = 1, so figures of size 1 around x = 3 are wholly outside and must not be
    // drawn.
    for (Particle& particle : scene.System->Particles()) particle.Position.x = 3;
    scene.Client->Frame(0);
    EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 0) << "out of sight";
  }
}

TEST(ParticleSystemTest, SolidsFaceOutwards) {
  for (const std::string figure : {"Ball", "Debris"}) {
    // The scale of -1 mirrors the figure, which turns its triangles inside out unless their order
    // is reversed as well.
    ParticleScene scene(
        "Transform: {scale: [-1, 1, 1]}\nParticleSystem: {material: effects/materials/ribbon.yaml, "
        "space: Local, bursts: [{}], angle: 70, drawnAs: " +
        figure + "}");
    scene.AddCamera();
    scene.Client->Frame(0);
    MeshData mesh = scene.System->BuiltMesh()->Data();
    const std::vector<Vector3> normals = mesh.Normals;
    mesh.RecalculateNormals();
    for (size_t i = 0; i < normals.size(); ++i) {
      // The recalculated normals come from the order of the triangles' corners, so this compares
      // it with the stored normals. The next check uses the particle's place at the origin:
      // outwards is the way from there to the vertex.
      ASSERT_GT(glm::dot(normals[i], mesh.Normals[i]), 0.99f) << figure;
      ASSERT_GT(glm::dot(normals[i], mesh.Positions[i]), 0) << figure;
    }
  }
}

}  // namespace
}  // namespace game
