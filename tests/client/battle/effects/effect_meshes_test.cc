#include "client/battle/effects/meshes/mesh_generator.h"
#include "client/battle/effects/particle_helpers.h"
#include "client/battle/unused/ribbon.h"
#include "engine/effects/trail_renderer.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {

namespace {

/// Emits one particle at each point, a frame apart, and returns the mesh that follows.
const MeshData& MeshThrough(EffectApp& app, std::initializer_list<Vector3> points) {
  for (const Vector3 point : points) {
    app.Get<ParticleSystem>().EmitAt(1, point);
    app.Frames(1);
  }
  return app.Get<MeshRenderer>().GetMesh()->Data();
}

TEST(ParticleMesherThreads, ARibbonRunsFromYoungToOldWithoutTwistingAndEndsWithItsParticles) {
  EffectApp app({{"scene.yaml", R"(
Transform: {position: [0, 0, 5]}
ParticleSystem: {size: 2, maxParticles: 900}
MeshRenderer: {}
Ribbon: {spawnRate: 0, distanceThreshold: 0, synchronizeThreads: true, tiling: [1, 6]}
)"}});
  EXPECT_EQ(app.Get<ParticleSystem>().Settings().MaxParticles, 150);
  // The path doubles back, which turns the sides of the segments over.
  const MeshData& mesh = MeshThrough(app, {{0, 0, 0}, {1, 0, 0}, {4, 0, 0}, {2, 0, 0}});
  ASSERT_EQ(mesh.Indices.size(), 18u);
  const float side = mesh.Positions[0].y;
  EXPECT_FLOAT_EQ(std::abs(side), 1);
  for (size_t i = 0; const float x : {2.0f, 4.0f, 1.0f, 0.0f})
    EXPECT_THAT(mesh.Positions[2 * i++], IsAt({x, side, -5}));
  EXPECT_FLOAT_EQ(mesh.Uv0[2].y, 2);

  app.Pass(1.1);
  EXPECT_TRUE(mesh.Indices.empty());
}

TEST(ParticleMesherThreads, APlexusConnectsTheFirstNearPairs) {
  EffectApp app({{"scene.yaml", R"(
ParticleSystem: {color: "#FF000080"}
MeshRenderer: {}
PlexusParticles: {spawnRate: 0, distanceThreshold: 0, synchronizeThreads: true, maxDistance: 2, maxTotalConnections: 2,
                  connectionSpeed: 1, tintColor: "#0000FF80", tintColorInfluence: 1}
)"}});
  const MeshData& mesh = MeshThrough(app, {{0, 0, 0}, {-2, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}});
  ASSERT_EQ(mesh.Positions.size(), 8u);
  EXPECT_THAT(mesh.Positions[2], IsAt({0.75f, -0.75f, 0}));
  EXPECT_THAT(mesh.Positions[6], IsAt({0.75f, 0.75f, 0}));
  EXPECT_EQ(mesh.Colors[0], (Color32{0, 0, 255, 64}));
}

TEST(ParticleMesherThreads, EmitsByDistanceAndBuildsAgainAfterBeingDisabledInMidBuild) {
  EffectApp app({{"scene.yaml",
                  "ParticleSystem: {looping: true, lifetime: 99}\nMeshRenderer: {}\nRibbon: {spawnRate: 0, "
                  "distanceThreshold: 4}"}});
  Ribbon& ribbon = app.Get<Ribbon>();
  for (int step = 1; step <= 200; ++step) {
    app.Get<Transform>().SetPosition({step, 0, 0});
    app.Frames(1);
    if (step % 7 == 0) ribbon.SetEnabled(false);
    ribbon.SetEnabled(true);
  }
  ASSERT_EQ(app.Get<ParticleSystem>().Particles().size(), 100u);
  const MeshData& mesh = app.Get<MeshRenderer>().GetMesh()->Data();
  while (mesh.Positions.size() != 200) app.Frames(1, 0);
}

TEST(ParticleHelpersTest, TrailsFollowTheOldestParticlesOnceTheyHaveAged) {
  EffectApp app(
      {{"scene.yaml", "ParticleSystem: {size: 3}\nTrailRenderer: {startWidth: 0.5}\nParticleLineTrails: {}"}});
  const auto trails = [&] {
    std::vector<Ref<TrailRenderer>> shown = app.Root->GetComponentsInChildren<TrailRenderer>();
    std::erase_if(shown, [](const Ref<TrailRenderer>& trail) { return !trail->IsEnabled(); });
    return shown;
  };
  app.Get<ParticleSystem>().EmitAt(1, {1, 0, 0});
  app.Pass(0.5);
  app.Get<ParticleSystem>().EmitAt(20, {2, 0, 0});
  app.Frames(1);
  ASSERT_EQ(trails().size(), 1u);
  EXPECT_THAT(trails()[0]->GetTransform().Position(), IsAt({1, 0, 0}));
  EXPECT_FLOAT_EQ(trails()[0]->StartWidth(), 1.5f);
  app.Pass(0.6);
  ASSERT_EQ(trails().size(), 10u);
  EXPECT_THAT(trails()[0]->GetTransform().Position(), IsAt({2, 0, 0}));
  app.Pass(0.6);
  EXPECT_TRUE(trails().empty());
}

TEST(ParticleHelpersTest, ASwirlIsEquallyFastAtAnyFrameRate) {
  EffectApp app({{"scene.yaml", R"(
Transform: {position: [0, 1, 0], rotation: [0, 30, 0]}
ParticleSystem: {}
SwirlForce: {forceIntensity: 12, angle: 45}
ParticlesRotator: {roationOffset: [0, 60, 0]}
)"}});
  app.Get<ParticlesRotator>().UpdateRotation();
  for (const double seconds : {0.01, 0.1}) {
    app.Get<ParticleSystem>().EmitAt(1, {-3, 1, 0});
    app.Frames(1, seconds);
    const Particle& particle = app.Get<ParticleSystem>().Particles().back();
    EXPECT_THAT(particle.Velocity, IsAt({2.5f, 2.5f, 0}));
    EXPECT_THAT(particle.Orientation * WORLD_FORWARD, IsAt(WORLD_RIGHT));
  }
}

TEST(MeshGeneratorTest, ADipyramidFacesOutwards) {
  const MeshData mesh = MeshGenerator::GenerateDipyramid({0, 0, -1}, {0, 0, 2}, 3);
  ASSERT_EQ(mesh.Positions.size(), 18u);
  EXPECT_THAT(mesh.Positions[2], IsAt({-0.866f, -0.5f, 0}));
  for (size_t i = 0; i < 18; ++i) EXPECT_GT(glm::dot(mesh.Normals[i], mesh.Positions[i]), 0);
}

}  // namespace

}  // namespace game
