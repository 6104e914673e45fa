/*
 * Checks what the battle scene shows around a match: the camera and its effects, the render scale,
 * the shading of the ground, the countdown of a gate and objects that depend on the siege or its
 * ending. Apart from the render scale test, which spawns the real scene, the tests describe small
 * scenes in YAML. Components that need the match find it in a data channel under GAME. Time passes
 * through app.Frames or match.Play, and the test then reads transforms, labels or pixels back.
 */
#include "client/battle/scene/battle_graphics_quality_manager.h"
#include "client/battle/scene/camera_procedural_anim.h"
#include "client/battle/scene/camera_shake.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/scene/gate_spawn_display.h"
#include "client/battle/scene/render_scale.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/math/scalars.h"
#include "engine/text/label.h"
#include "simulation/combat/health_component.h"
#include "simulation/sieges/quantum_gate_component.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"

namespace game {

namespace {

constexpr const char* REAL_SCENE = "battle/scene/battle.yaml";

// The channel gets a pointer to the game, so the match has to outlive whatever reads from the
// channel.
std::shared_ptr<DataChannel> ChannelOf(const TestMatch& match) {
  const auto channel = std::make_shared<DataChannel>();
  channel->Set(GAME, &match.Game());
  return channel;
}

TEST(GameCamera, TurnsWithinTheDeploymentAreaAndObeysLocks) {
  ClientApp app({{"rig.yaml", R"(
GameCamera: {mainCamera: Lens, cameraAnchor: Lens, zoomedOutPosition: Far, zoomedInPosition: Near, zoomedInFov: 20}
/Far: {Transform: {position: [0, 40, -40]}}
/Near: {Transform: {position: [0, 20, -10]}}
/Lens: {Camera: {}}
)"}},
                {.Drawing = Draws::Never});
  ShowNoGraphics();
  const auto channel = std::make_shared<DataChannel>();
  SpawnAsScreen(app, "rig.yaml", channel);
  GameCamera& rig = *channel->Get(GAME_CAMERA);
  // Drags are added to the current angle, and one frame applies them. The result is signed, so a
  // turn to the left reads as -30 and not as 330.
  const auto turned = [&](float drag) {
    rig.SetRotation(drag);
    app.Frames(1, 1.0 / 60);
    return ToSignedAngleDegrees(rig.GetTransform().EulerAngles().y);
  };
  EXPECT_NEAR(turned(100), 100, 0.01f);

  const TestMatch match(app);  // its area is 60 degrees wide
  channel->Set(GAME, &match.Game());
  // Without a game the rig turned freely to 100. Once the game is set it faces the middle of the
  // area, and half of the 60 degrees is left to either side.
  EXPECT_NEAR(turned(0), 0, 0.01f);
  EXPECT_NEAR(turned(100), 30, 0.01f);
  EXPECT_NEAR(turned(-100), -30, 0.01f);

  // The rig stands at -30, which is 5 degrees from the locked angle and within the 6 allowed, so
  // it doesn't move.
  rig.LockRotation(-25, 6);
  EXPECT_NEAR(turned(0), -30, 0.01f);
  // Now it is 20 degrees away, so it turns towards the lock, but gradually: one frame of 1/60
  // second covers 2 degrees, from -30 to -28.
  rig.LockRotation(-10, 6);
  EXPECT_NEAR(turned(0), -28, 0.01f);
  rig.ReleaseLock();

  rig.SetZoom(5);
  // The zoom is relative too and is held between 0 and 1: 5 ends at 1, and -0.5 then leads to 0.5.
  // The camera is halfway between Far and Near, with a field of view halfway between 60 and 20.
  rig.SetZoom(-0.5f);
  EXPECT_NEAR(turned(0), -28, 0.01f);
  EXPECT_EQ(rig.Camera()->GetTransform().LocalPosition(), Vector3(0, 30, -25));
  EXPECT_EQ(rig.Camera()->FieldOfView(), 40);
}

TEST(RenderScale, FollowsTheFrameRateAndIsRemembered) {
  ClientApp app({}, {.Size = {64, 40}, .LoadsContent = false});
  GameSettings::Get<PostEffectsSetting>().SetCurrentStep(0);
  CurrentScreen().SetTargetFrameRate(30);
  Ref<SceneObject> scene = app.Spawn(REAL_SCENE);
  // Looks the main camera up on each call, because the scene is destroyed and spawned again
  // several times below.
  const auto widthAfter = [&](int frames, double framesPerSecond) {
    app.Frames(frames, 1 / framesPerSecond);
    return Camera::Main()->GetPixelSize().x;
  };
  EXPECT_EQ(widthAfter(100, 10), 64) << "frames that aren't drawn don't count";

  Rendering::Current().SetSkipsFrames(false);
  EXPECT_EQ(widthAfter(50, 30), 64);
  EXPECT_EQ(Camera::Main()->GetTarget()->GetTargetSpec().Samples, 4);
  // Slow frames first cost the antialiasing: the target with 4 samples is gone while the width is
  // still 64. Only the next slow stretch shrinks the picture, to 0.8 of 64, which is 51.
  EXPECT_EQ(widthAfter(90, 20), 64);
  EXPECT_FALSE(Camera::Main()->GetTarget());
  EXPECT_EQ(widthAfter(90, 20), 51);
  EXPECT_EQ(widthAfter(140, 30), 51) << "a level that was too slow isn't tried again";
  EXPECT_EQ(widthAfter(140, 5), 32);
  EXPECT_THAT(app.TakePicture().At(32, 20), IsColor(0x2488CC, 8)) << "the small picture is stretched over the screen";

  scene->DestroyImmediate();
  // The level comes from the stored settings: after only two frames at full speed the new scene is
  // already at 32.
  scene = app.Spawn(REAL_SCENE);
  EXPECT_EQ(widthAfter(2, 30), 32);

  scene->DestroyImmediate();
  GameSettings::Get<DpiSetting>().SetCurrentStep(4);
  scene = app.Spawn(REAL_SCENE);
  EXPECT_EQ(widthAfter(2, 30), 64) << "the player asked for a sharper picture";

  scene->DestroyImmediate();
  // A stored index beyond the known levels must not break the start. The scene falls back to the
  // full width.
  app->GetDevice().Settings().SetInt(RENDER_SCALING_INDEX_PREFS_KEY, 99);
  app.Spawn(REAL_SCENE);
  EXPECT_EQ(widthAfter(2, 30), 64);
}

TEST(SceneDescription, ShadesAndTintsTheGroundUntilItIsGone) {
  ClientApp app({{"field.yaml", R"(
Ground: {size: 16, resolution: 64}
/Lens: {Transform: {position: [0, 5, 0], rotation: [90, 0, 0]}, Camera: {}}
)"},
                 {"overcast.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4" data-repeats="true">
<rect width="4" height="4"/></svg>)"},
                 {"cloudy.yaml", "SceneDescription: {cloudShadow: overcast.svg}"},
                 {"tinted.yaml", R"(SceneDescription: {up: "#FFFF00"})"}},
                {.Size = {32, 32}, .LoadsContent = false});
  app.Spawn("field.yaml");
  const auto ground = [&] { return app.TakePicture().At(16, 16); };
  const Color32 plain = ground();

  const Ref<SceneObject> cloudy = app.Spawn("cloudy.yaml");
  const Color32 shaded = ground();
  EXPECT_LT(shaded.g, plain.g - 30);
  const Ref<SceneObject> tinted = app.Spawn("tinted.yaml");
  // The newest description replaces the older one as a whole: the cloud shadow is gone, so green
  // is back to its plain value, while the yellow light from above takes away blue.
  EXPECT_EQ(ground().g, plain.g);
  EXPECT_LT(ground().b, plain.b - 10);
  // Removing the newest description brings the one before it back, down to the exact colour.
  tinted->DestroyImmediate();
  EXPECT_EQ(ground(), shaded);

  Graphics::Current().Globals().SetKeyword("LOW_QUALITY", true);
  EXPECT_EQ(ground(), plain);
  // Low quality leaves out the cloud shadow. The keyword has to be off again before the last
  // check, which would otherwise pass even if the cloudy description stayed in force.
  Graphics::Current().Globals().SetKeyword("LOW_QUALITY", false);
  cloudy->DestroyImmediate();
  EXPECT_EQ(ground(), plain);
}

TEST(CameraEffects, AShakeEndsAtRestAndAMatcherMirrors) {
  ClientApp app({{"cameras.yaml", R"(
/Rig:
  /Lens: {tag: MainCamera, Transform: {position: [1, 5, 0], rotation: [30, 10, 0]}, Camera: {depth: 2}, CameraShake: {}}
/Blast: {CameraShakeFX: {shapeProperties: {magnitude: 2}}}
/Mirror: {Camera: {}, CameraMatcher: {cameraReference: Lens, mirror: true, depthOffset: -1}}
)"}},
                {.Drawing = Draws::Never, .LoadsContent = false});
  const Ref<SceneObject> root = app.Spawn("cameras.yaml");
  const Transform& lens = Camera::Main()->GetTransform();
  CameraShakeFX& blast = *root->GetComponentInChildren<CameraShakeFX>();

  blast.Play();
  app.Frames(5);
  const Vector3 shaken = lens.LocalPosition();
  EXPECT_GT(glm::distance(shaken, Vector3(1, 5, 0)), 0.5f);
  // Frames without any time must not move the camera, or it would go on shaking in a stopped game.
  app.Frames(5, 0);
  EXPECT_EQ(lens.LocalPosition(), shaken);
  // The rig moves during the shake. The lens still ends at its own rest position plus the rig's
  // movement, (1, 5, 0) + (0, 0, 7), so the shake leaves no offset behind.
  root->FindChild("Rig")->GetTransform().SetPosition({0, 0, 7});
  app.Frames(13);
  EXPECT_FALSE(blast.IsPlaying());
  EXPECT_EQ(lens.Position(), Vector3(1, 5, 7));

  blast.Play();
  app.Frames(2);
  // Stopping halfway also puts the lens back at rest, as the mirror shows: height 5 becomes -5,
  // the pitch of 30 becomes -30, read as 330, and depth 2 with an offset of -1 gives 1.
  blast.Stop();
  app.Frames(1);
  const Camera& mirror = *root->FindChild("Mirror")->GetComponent<Camera>();
  EXPECT_EQ(mirror.GetTransform().Position(), Vector3(1, -5, 7));
  EXPECT_NEAR(mirror.GetTransform().EulerAngles().x, 330, 0.01f);
  EXPECT_EQ(mirror.Depth(), 1);
}

TEST(CameraEffects, TheCameraFliesToTheGateThatFellLast) {
  ClientApp app({{"flight.yaml", R"(
CameraProceduralAnim: {cameraAnchor: Lens, fov: [1, 0.5]}
/Lens: {tag: MainCamera, Transform: {position: [0, 10, 30], rotation: [45, 180, 0]}, Camera: {}}
)"}},
                {.Drawing = Draws::Never});
  ShowNoGraphics();
  const TestMatch match(app);
  auto& flight = *SpawnAsScreen(app, "flight.yaml", ChannelOf(match))->GetComponent<CameraProceduralAnim>();
  const std::string gates[] = {match.Spawn("gate", 1, {9, 0, 0}), match.Spawn("gate", 1, {-9, 0, 0})};
  match.Play(0.25);
  EXPECT_EQ(CameraProceduralAnim::FindLastDestroyedGate(match.Game()), nullptr);

  // The gates fall a quarter of a second apart and in reverse order, so the last to fall is the
  // one at x = 9 and not the one spawned last.
  for (const std::string& gate : {gates[1], gates[0]}) {
    match.Change([&](GameModel& model) { model.Scene()->Unregister(model.Scene()->Get(gate)); });
    match.Play(0.25);
  }
  flight.Play();
  match.Play(1.5);
  const Camera& camera = *Camera::Main();
  EXPECT_LT(glm::distance(camera.GetTransform().Position(), Vector3(0, 25, 25)), 0.01f);
  EXPECT_LT(glm::distance(CameraProceduralAnim::GetLookAtPosition(camera.GetTransform()), Vector3(9, 0, 0)), 0.01f);
  // The second value of the fov setting is a factor: half of the lens's 60 degrees.
  EXPECT_EQ(camera.FieldOfView(), 30);

  // Seen from the other side, it stays there.
  camera.GetTransform().SetPosition({0, 10, -30});
  // The place beside the gate depends on the side the camera starts from. Relative to the gate at
  // (9, 0, 0) it was (-9, 25, 25) and is now (9, 25, -25), which is half a turn around the gate.
  flight.Play();
  match.Play(0.25);
  EXPECT_LT(glm::distance(camera.GetTransform().Position(), Vector3(18, 25, -25)), 0.01f);
}

TEST(GateSpawnDisplay, CountsDownTheLastSecondsOfTheOwnGate) {
  ClientApp app({{"hud.yaml", R"(
GateSpawnController: {}
GateSpawnDisplay: {unitIcon: Icon, timer: Time}
Animator: {controller: states.yaml}
/Icon: {RectTransform: {}, Image: {enabled: false}}
/Time: {RectTransform: {}, Label: {}}
)"},
                 {"states.yaml", "AnimatorController: {states: {Counting: {length: 100}}}"}},
                {.Drawing = Draws::Never});
  const TestMatch match(app);
  const Ref<SceneObject> hud = SpawnAsScreen(app, "hud.yaml", ChannelOf(match));
  GateSpawnDisplay& display = *hud->GetComponent<GateSpawnDisplay>();
  const Animator& animator = *hud->GetComponent<Animator>();
  std::vector<std::string> gates;
  display.BlockUnitSwap();
  match.Play(0.1);
  match.Change([&](GameModel& model) {
    // The gate of faction 1 gets the shorter time, 5 against 13, so a display that didn't filter
    // by faction would count down to the wrong wave.
    for (const int32_t faction : {1, 0, 0}) {
      model.Scene()->Spawn("gate", [&](Entity* gate) {
        if (faction == 0) gates.push_back(gate->UID());
        SetFaction(gate, model.GetPlayerFaction(faction));
        AddSpawn(gate, faction == 0 ? 13 : 5, "doom", 1, 1);
      });
    }
  });

  match.Play(1);
  EXPECT_EQ(hud->GetComponentInChildren<Label>()->Text(), "00:00");
  EXPECT_FALSE(animator.GetBool("IsSpawning"));
  EXPECT_FALSE(hud->GetComponentInChildren<Image>()->IsEnabled());

  display.AllowUnitSwap();
  // Stops with 7.4 seconds left. The label rounds up to 8, and the animation stands at 1 - 7.4 /
  // 10 = 0.26, so it follows the last ten seconds and not the state's own length of 100.
  match.Play(display.TimeRemaining() - 7.4);
  EXPECT_EQ(hud->GetComponentInChildren<Label>()->Text(), "00:08");
  EXPECT_TRUE(animator.GetBool("IsSpawning"));
  EXPECT_NEAR(animator.CurrentNormalizedTime(), 0.26f, 0.01f);
  EXPECT_TRUE(hud->GetComponentInChildren<Image>()->GetSprite());

  // The other gate's wave still comes when the first has fallen.
  for (const std::string& gate : gates) {
    // Holds in both rounds: before any gate has fallen, and after the first has, because the
    // second still has a wave to come. Only when both are gone does the countdown end.
    EXPECT_TRUE(animator.GetBool("IsSpawning"));
    match.Change([&](GameModel& model) { model.Scene()->Unregister(model.Scene()->Get(gate)); });
    match.Play(0.5);
    EXPECT_LT(display.TimeRemaining(), 7);
  }
  EXPECT_FALSE(animator.GetBool("IsSpawning"));
}

TEST(MatchHelpers, ShowThingsInSomeSiegesOnly) {
  ClientApp app({{"hints.yaml", R"(
ActiveInZoziz: {activeInZoziz: true, sieges: [other], onInactive: [{Wired.SetActive: false}]}
/Wired: {}
/Listed: {SceneObjectActiveInZoziz: {activeInZoziz: false, sieges: [test_field]}}
/Unlisted: {SceneObjectActiveInZoziz: {activeInZoziz: false, sieges: [other]}}
)"}},
                {.Drawing = Draws::Never});
  ShowNoGraphics();
  const auto channel = std::make_shared<DataChannel>();
  const Ref<SceneObject> hints = SpawnAsScreen(app, "hints.yaml", channel);
  // Joins the names of the active children in their order, after two frames in which the
  // components can react.
  const auto shown = [&] {
    app.Frames(2);
    std::string names;
    for (const SceneObject* child : hints->Children()) names += child->IsActive() ? child->Name() : "";
    return names;
  };
  EXPECT_EQ(shown(), "WiredListedUnlisted");
  const TestMatch match(app);
  channel->Set(GAME, &match.Game());
  // The match is played on test_field. The root's list lacks it, so onInactive switches Wired off.
  // The two children use the opposite setting, which hides Listed, whose list names the siege, and
  // leaves Unlisted visible.
  EXPECT_EQ(shown(), "Unlisted");
  // The event fires when the state is decided and not in every frame, so an object switched on
  // again afterwards stays on.
  hints->FindChild("Wired")->SetActive(true);
  EXPECT_EQ(shown(), "WiredUnlisted");
}

TEST(MatchHelpers, OnlyAMatchThatEndsWithAGateHasALastFall) {
  ClientApp app({{"ending.yaml", "{LastGateFall: {onFall: [{Wired.SetActive: false}]}, /Wired: {}}"}},
                {.Drawing = Draws::Never});
  ShowNoGraphics();
  // Both rounds end the match, once by forfeit and once by killing the gates. Only the second may
  // raise onFall, which switches Wired off.
  for (const bool isForfeited : {true, false}) {
    const TestMatch match(app, {.Battle = "start_1"});
    const Ref<SceneObject> ending = SpawnAsScreen(app, "ending.yaml", ChannelOf(match));
    match.Play(1);
    EXPECT_TRUE(ending->FindChild("Wired")->IsActive());
    if (isForfeited) {
      match.Give(core::ForfeitCommand());
    } else {
      match.Change([](GameModel& model) {
        for (const Entity* entity : model.Scene()->Members()) {
          // Kills through the health component instead of unregistering the entity, so that the
          // match itself notices the loss and ends.
          if (entity->HasComponent<QuantumGateComponent>()) entity->TryGetComponent<HealthComponent>()->Kill();
        }
      });
    }
    match.Play(1);
    EXPECT_TRUE(match.Game().Controller().GameFinished());
    EXPECT_EQ(ending->FindChild("Wired")->IsActive(), isForfeited);
  }
}

}  // namespace

}  // namespace game
