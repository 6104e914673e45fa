#include "client/menus/reveal/gate_effects.h"

#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/fx_controller.h"
#include "schemas/reward_keys.pb.h"
#include "tests/client/battle/effects/effect_app.h"

namespace game {
namespace {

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
  const auto key = std::make_shared<core::GachaKey>();
  key->set_type(core::Training);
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

  key->set_forgetime(5);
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
