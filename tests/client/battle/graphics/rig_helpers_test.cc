/*
 * Checks three helpers for graphics without a battle: animation settings that are completed and
 * applied to durations, a follower that smooths the movement of its parent, and an emitter that
 * spawns by distance or by time. Each test describes its objects in inline YAML, spawns them into
 * an app of its own and inspects the result. The two tests about movement advance the app with
 * Frames, so their expectations depend on the number of frames and on moving an object before the
 * next frame runs.
 */
#include "client/battle/graphics/animation_initializer.h"
#include "engine/effects/particle_system.h"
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
  // The settings come out sorted by identifier. Clip "w" gets a default entry, "b" gets none as
  // the alternative of "a", and "z" stays although it has no clip.
  EXPECT_EQ(names, "awz");

  const auto durationOf = [&](const char* name) {
    core::AnimationData data;
    data.set_identifier(name);
    *data.mutable_sduration() = ToStored(3);
    return GetDuration(initializer.Modify(data));
  };
  EXPECT_EQ(durationOf("a"), Fixed(1.5));
  // Durations are divided by the speed, so 3 at speed 2 becomes 1.5. A speed of 0 must give the
  // longest duration instead of a division by zero.
  EXPECT_EQ(durationOf("z"), Fixed::MaxValue);
  EXPECT_EQ(durationOf("unknown"), 3);
}

TEST(SoftFollow, DoesNotShiverWithItsEntityButKeepsUpWithIt) {
  ClientApp app({{"entity.yaml", "{/Graphic: {SoftFollow: {}}}"}}, WITHOUT_CONTENT);
  const Ref<SceneObject> entity = app.Spawn("entity.yaml");
  const Transform& graphic = entity->FindChild("Graphic")->GetTransform();
  app.Frames(2);
  float left = 0, right = 0;
  for (int i = 0; i < 60; ++i) {
    // The entity changes sides every four frames and spans 0.2; the graphic may cover less than
    // half of that.
    entity->GetTransform().SetPosition({i / 4 % 2 == 0 ? 0.1f : -0.1f, 0, 0});  // at 60 frames a second
    app.Frames(1);
    left = std::min(left, graphic.Position().x);
    right = std::max(right, graphic.Position().x);
  }
  EXPECT_LT(right - left, 0.1f);

  entity->GetTransform().SetPosition({0, 0, 9});
  entity->GetTransform().SetEulerAngles({0, 90, 0});
  app.Frames(1);
  // A jump of 9 leaves the graphic at most 0.5 behind, while the rotation is still catching up
  // gradually.
  EXPECT_NEAR(graphic.Position().z, 8.5f, 0.01f);
  EXPECT_THAT(graphic.EulerAngles().y, testing::AllOf(testing::Gt(5), testing::Lt(45)));
  app.Frames(60);
  EXPECT_EQ(graphic.LocalPosition(), Vector3(0));
  EXPECT_EQ(graphic.LocalEulerAngles(), Vector3(0));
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
  // Spawn points lie one unit apart, so a move to 2.5 yields 1 and 2. The remaining 0.5 is carried
  // over, and the move to 3 completes it.
  EXPECT_THAT(places("Way"), testing::ElementsAre(1, 2));
  root->GetTransform().SetPosition({3, 0, 0});
  app.Frames(50);
  // The timer fires once in these frames, at 0.5 seconds, and emits two particles at each of the
  // three in "Way".
  EXPECT_THAT(places("Timed"), testing::ElementsAre(1, 1, 2, 2, 3, 3));
  // A distance of 0 per spawn must emit nothing rather than loop forever.
  EXPECT_THAT(places("Stuck"), testing::IsEmpty());
}

}  // namespace

}  // namespace game
