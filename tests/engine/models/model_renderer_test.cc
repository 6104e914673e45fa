/*
 * Spawns small models in front of a flat, orthographic camera and checks where their bones, bounds
 * and pixels end up. The fixture's app holds all templates and models, and the camera and the
 * robot that each test starts with come from it. Tests change joints through scene objects or
 * clips, then read the result from the renderer's bounds or from a fresh picture. Since the light
 * keeps colours nearly as the model states them, a pixel tells which part is seen there.
 */
#include "engine/models/model_renderer.h"

#include <functional>
#include <utility>

#include "engine/animation/clip_player.h"
#include "engine/graphics/camera.h"
#include "engine/models/lighting.h"
#include "engine/scene/hierarchy.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

/// A cube from -1 to 1, with a smaller one hidden inside, and an arm that ends at x = 3.
constexpr const char* ROBOT_MODEL = R"(
bones:
  Body: {}
  Arm: {parent: Body, at: [1, 0, 0]}
points:
  Hand: {parent: Arm, at: [3, 0, 0], turn: [0, 90, 0]}
parts:
- {box: 1, bevel: 0, color: "#00FF00"}
- {box: 2, bevel: 0, color: team}
- {box: [1, 1, 1], bevel: 0, at: [2.5, 0, 0], color: "#00FF00", bone: Arm})";

/// Sees from -4 to 4. Its light leaves the colours of what faces it as they are.
constexpr const char* PLAIN_CAMERA = R"(
Transform: {position: [0, 0, -100]}
Camera: {orthographicSize: 4, background: "#FFFFFF"}
Lighting: {sun: 0, sky: .571, bounce: .571, rim: 0, fogColor: "#00000000", vignette: 0})";

// Runs its action at the first change of its object's children only. The action is taken out of
// the field before the call, so it can't start again from changes that it causes itself, and it
// may destroy this component while it runs.
class ChildWatcher final : public SceneComponent {
 public:
  std::function<void()> Action;

 private:
  void OnChildrenChanged() override {
    if (Action) std::exchange(Action, nullptr)();
  }
};

class ModelRendererTest : public testing::Test {
 protected:
  // Takes a new picture for each call, so it shows changes made just before. The 160 pixels span 8
  // units, which gives 20 pixels per unit with the origin at 80: x = 2.5 is column 130.
  Color32 PixelAt(float x, float y) {
    return app_.TakePicture().At(static_cast<int>(x * 20 + 80), static_cast<int>(y * 20 + 80));
  }
  Ref<Model> Load(const char* name) { return app_->GetAssets().Load<Model>(name); }
  // Rounds to hundredths, so that the small errors of a rotation don't fail an exact comparison.
  static Vector3 Rounded(Vector3 vector) { return glm::round(vector * 100.0f) / 100.0f; }

  // Has to stay the first member, because the initializers below spawn from it.
  ScreenApp app_{
      {{"robot.model", ROBOT_MODEL},
       {"stump.model",
        "style: scenery\nteamColor: '#00FF00'\nbones: {Arm: {at: [0, 2, 0]}}\nparts: [{box: 2, color: team}]"},
       {"robot.yaml", "ModelRenderer: {model: robot.model, teamColor: '#800000', properties: {_OutlineWidth: 5}}"},
       {"plain_robot.yaml", "ModelRenderer: {model: robot.model, teamColor: '#800000'}"},  // shares its draw calls
       {"wall.yaml", "{Transform: {position: [0, 0, -5], scale: 2}, ModelRenderer: {model: stump.model}}"},
       {"armed.yaml", "use: robot.yaml\nactive: false\n/Hand: {/Sword: {}}"},
       {"wave.yaml", "AnimationClip: {relative: true, tracks: {Arm: {position.y: 2}}}"},
       {"waving.yaml", "ClipPlayer: {clip: wave.yaml}\n/Robot: {use: robot.yaml}"},
       {"by_name.yaml", "AnimationClip: {length: 1, loop: true, tracks: {Arm: {position.y: 2}}}"},
       {"by_path.yaml", "AnimationClip: {length: 1, loop: true, tracks: {Left/Body/Arm: {position.y: 2}}}"},
       {"twins.yaml", "ClipPlayer: {}\n/Left: {use: robot.yaml}\n/Right: {use: robot.yaml}"},
       {"camera.yaml", PLAIN_CAMERA}},
      {160, 160}};
  Ref<SceneObject> camera_ = app_.Spawn("camera.yaml");
  Ref<SceneObject> robot_ = app_.Spawn("robot.yaml");
  Ref<ModelRenderer> renderer_ = robot_->GetComponent<ModelRenderer>();
  // In the middle of a face, the foot's darkening is 8%.
  static constexpr uint32_t BODY = 0x760000, ARM = 0x00E400, NOTHING = 0xFFFFFF;
};

TEST_F(ModelRendererTest, AUnitShowsThroughSceneryExceptInCloseUps) {
  app_.Spawn("wall.yaml");
  for (const char* unit : {"robot.yaml", "plain_robot.yaml"}) {
    SCOPED_TRACE(unit);
    // The robot of the fixture, or of the round before, stands in the same place and would show
    // through the wall as well.
    robot_->DestroyImmediate();
    robot_ = app_.Spawn(unit);
    camera_->GetTransform().SetPosition({0, 0, -100});
    // The wall covers -2 to 2 and is green, while the robot is dark red. At 0 the body is behind
    // the wall, at -1.5 there is nothing behind it, so more red at 0 comes from the body.
    EXPECT_GT(PixelAt(0, 0).r, PixelAt(-1.5f, 0).r + 30);
    // An orthographic picture keeps its scale, so the distance is all that changes here.
    camera_->GetTransform().SetPosition({0, 0, -20});
    EXPECT_NEAR(PixelAt(0, 0).r, PixelAt(-1.5f, 0).r, 4);
  }
}

TEST_F(ModelRendererTest, VerticesAndBoundsFollowTheBones) {
  EXPECT_THAT(PixelAt(0, 0), IsColor(BODY, 8));
  EXPECT_THAT(PixelAt(2.5f, 0), IsColor(ARM, 12));
  // The hand is turned by 90 degrees about y, which takes forward to the right.
  EXPECT_EQ(Rounded(robot_->FindChild("Body/Arm/Hand")->GetTransform().Forward()), WORLD_RIGHT);

  robot_->GetTransform().SetPosition({-1, 0, 0});
  // The arm's joint is now at the origin, 1 to the right of the body. Its box, 1.5 away from the
  // joint, swings from (1.5, 0) up to (0, 1.5), and the hand, 2 away, to (0, 2).
  robot_->FindDescendant("Arm")->GetTransform().SetLocalEulerAngles({0, 0, 90});
  EXPECT_THAT(PixelAt(1.5f, 0), IsColor(NOTHING));
  EXPECT_THAT(PixelAt(0, 1.5f), IsColor(ARM, 12));
  EXPECT_EQ(Rounded(renderer_->FindJoint("Hand")->GetTransform().Position()), Vector3(0, 2, 0));
  // The arm gives the 0.5 and the 2, the body gives the depth of 1.
  EXPECT_EQ(Rounded(renderer_->WorldBounds().Max), Vector3(0.5f, 2, 1));
  // The last vertex belongs to the last part, the arm's box, which now begins at y = 1.
  EXPECT_GT(renderer_->VertexInWorld(renderer_->SurfaceMesh()->Data().Positions.size() - 1).y, 0.99f);

  // Without its object a joint takes its vertices along, but the body has to stay.
  robot_->FindDescendant("Arm")->DestroyImmediate();
  EXPECT_THAT(PixelAt(0, 1.5f), IsColor(NOTHING));
  EXPECT_THAT(PixelAt(-1, 0), IsColor(BODY, 8));
}

TEST_F(ModelRendererTest, ClipsMoveItsBonesFromTheFirstFrameOnAndGoOnWhenThoseBecomeObjects) {
  const Ref<SceneObject> waving = app_.Spawn("waving.yaml");
  const auto& model = *waving->GetComponentInChildren<ModelRenderer>();
  app_.Frames(1);
  // The arm's box reaches 0.5 above its joint, which the clip lifts by 2.
  EXPECT_NEAR(model.WorldBounds().Max.y, 2.5, 1e-4);
  // The clip has moved the bone without any object for it. The search below is what creates one.
  EXPECT_THAT(GetAllChildren(&model.Owner()), testing::IsEmpty());
  const Ref<SceneObject> arm = waving->FindDescendant("Arm");
  // The first pass looks before another frame runs, so the new object must start in the animated
  // pose. The second looks after the clip has played on.
  for (int frame = 0; frame < 2; ++frame, app_.Frames(1)) {
    EXPECT_EQ(arm->GetTransform().Position(), Vector3(1, 2, 0));
    EXPECT_NEAR(model.WorldBounds().Max.y, 2.5, 1e-4);
  }
  arm->GetTransform().SetLocalPosition({1, 3, 0});
  // No frame runs in between, so the bounds must follow the object at once.
  EXPECT_NEAR(model.WorldBounds().Max.y, 3.5, 1e-4);
}

TEST_F(ModelRendererTest, AClipKeepsToOneOfTwoModelsWithTheSameJoint) {
  for (const char* clip : {"by_name.yaml", "by_path.yaml"}) {
    const Ref<SceneObject> twins = app_.Spawn("twins.yaml");
    ClipPlayer& player = *twins->GetComponent<ClipPlayer>();
    player.AddClip(*app_->GetAssets().Load<AnimationClip>(clip), "wave");
    player.Play("wave");
    const auto heightOf = [&](const char* twin) {
      return std::round(twins->FindChild(twin)->GetComponent<ModelRenderer>()->WorldBounds().Max.y * 10) / 10;
    };
    for (const char* situation : {"at first", "once the joint is an object"}) {
      app_.Frames(2);
      // Left's arm is lifted to 2 + 0.5. Right's stays down, so the top of its body, at 1, counts.
      EXPECT_EQ(heightOf("Left"), 2.5f) << clip << ", " << situation;
      EXPECT_EQ(heightOf("Right"), 1) << clip << ", " << situation;
      // Finding the arm makes an object of it, which sets up the second situation.
      EXPECT_TRUE(twins->FindChild("Left/Body/Arm"));
    }
  }
}

TEST_F(ModelRendererTest, ACopyOfALiveObjectHasOneSkeletonOfItsOwnAtRest) {
  robot_->FindDescendant("Arm")->GetTransform().SetLocalPosition({1, 2, 0});
  const Ref<SceneObject> copy = Instantiate(*robot_);
  robot_->DestroyImmediate();
  // These are the body and the arm. A skeleton copied along and then built anew would give more.
  EXPECT_EQ(GetAllChildren(copy.Get()).size(), 2u);
  EXPECT_THAT(PixelAt(2.5f, 0), IsColor(ARM, 12));
}

TEST_F(ModelRendererTest, ChildrenOfATemplateBecomeItsJointsEvenWhileInactive) {
  const Ref<SceneObject> armed = app_.Spawn("armed.yaml");
  EXPECT_TRUE(armed->GetComponent<ModelRenderer>()->FindJoint("Hand"));
  armed->SetActive(true);
  EXPECT_EQ(armed->FindChild("Body/Arm/Hand/Sword")->GetTransform().Position(), Vector3(3, 0, 0));
  // Body, Arm, Hand and Sword: the hand from the template is used as the joint, not doubled.
  EXPECT_EQ(GetAllChildren(armed.Get()).size(), 4u);
}

TEST_F(ModelRendererTest, AnotherModelKeepsOnlyTheJointsThatBothHave) {
  const Ref<SceneObject> arm = robot_->FindDescendant("Arm");
  renderer_->SetModel(Load("stump.model"));
  // The same object has to survive, now directly below the robot because the new model has no
  // body.
  EXPECT_THAT(GetAllChildren(robot_.Get()), testing::ElementsAre(arm));
  EXPECT_EQ(arm->GetTransform().Position(), Vector3(0, 2, 0));
  EXPECT_EQ(renderer_->SharedMaterial()->GetShader()->Name(), "shaders/scenery.shader");
  renderer_->SetTeamColor({});
  // An empty colour falls back to the one that the model states.
  EXPECT_EQ(renderer_->TeamColor(), (Color{0, 1, 0, 1}));
  renderer_->SetModel(nullptr);
  EXPECT_THAT(PixelAt(0, 0), IsColor(NOTHING));
}

TEST_F(ModelRendererTest, SurvivesBeingDestroyedWhileItMakesObjectsOfJoints) {
  robot_->AddComponent<ChildWatcher>()->Action = [&] { robot_->DestroyImmediate(); };
  // The search creates joints, which calls the watcher, which destroys the robot in the middle of
  // the search.
  EXPECT_FALSE(robot_->FindDescendant("Hand"));
  EXPECT_FALSE(robot_);
  EXPECT_THAT(PixelAt(0, 0), IsColor(NOTHING));
}

TEST_F(ModelRendererTest, HasAnOutlineAndCanFlashAndFade) {
  // This is pixel 59, just outside the body, whose edge is at pixel 60.
  EXPECT_THAT(PixelAt(-1.04f, 0), IsColor(0x26081A));
  renderer_->SetFlash({0, 0, 1, 1});
  EXPECT_THAT(PixelAt(0, 0), IsColor(0x0000FF));
  // Neither the inner cube nor the back faces show through.
  renderer_->SetOpacity(0.5f);
  // Half of blue over white. A second layer behind it would be blended too and give about
  // 0x4040FF.
  EXPECT_THAT(PixelAt(0, 0), IsColor(0x8080FF));
  renderer_->SetModel(Load("stump.model"));
  // Flash and opacity must carry over to the material of another model.
  EXPECT_THAT(PixelAt(0, 0), IsColor(0x8080FF));
}

TEST_F(ModelRendererTest, TheLatestLightingCountsUnlessTheCameraHasItsOwn) {
  const auto addFog = [](Color color) {
    const Ref<Lighting> lighting = SceneObject::Create("Fog")->AddComponent<Lighting>();
    // The camera is 100 away and the fog is full at 1, so the fog's colour replaces everything it
    // applies to.
    lighting->SetSettings({.FogColor = color, .FogStart = 0, .FogEnd = 1, .Vignette = 0});
    return lighting;
  };
  addFog({0, 0, 1, 1});
  const Ref<Lighting> later = addFog({0, 1, 1, 1});
  EXPECT_THAT(PixelAt(0, 0), IsColor(BODY, 8));
  camera_->GetComponent<Lighting>()->SetEnabled(false);
  EXPECT_THAT(PixelAt(0, 0), IsColor(0x00FFFF));
  later->DestroyImmediate();
  EXPECT_THAT(PixelAt(0, 0), IsColor(0x0000FF));
}

}  // namespace
}  // namespace game
