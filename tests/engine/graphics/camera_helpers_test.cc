/*
 * Checks the small components around a camera: its event signals, the shaker, the part of the
 * target it fills, the followers of depth and field of view, and the choice among menu cameras.
 * Each test spawns a YAML prefab into an app of its own, runs frames so that the components can
 * act, and then reads the camera or object they changed.
 */
#include <algorithm>
#include <string>

#include "engine/graphics/camera_events.h"
#include "engine/graphics/camera_shaker.h"
#include "engine/unused/menu_scene_renderer.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

TEST(CameraHelpersTest, EveryEnabledCameraEventsRaisesTheSignals) {
  // Declared before the app, so that it outlives the handlers that write to it.
  std::string calls;
  ScreenApp app({{"camera.yaml", "{Camera: {}, CameraEvents: {}}"}}, {40, 40}, Draws::Never);
  CameraEvents::PreRender().Subscribe(&app, [&] { calls += "pre "; });
  CameraEvents::PostRender().Subscribe(&app, [&] { calls += "post "; });
  CameraEvents::GUI().Subscribe(&app, [&] { calls += "gui "; });
  app.Spawn("camera");
  app.Spawn("camera");
  app.Spawn("camera")->GetComponent<CameraEvents>()->SetEnabled(false);
  app.Frames(1);
  // Pre and post come in pairs, camera by camera, and the GUI signals follow after the last
  // camera. The disabled third one adds nothing.
  EXPECT_EQ(calls, "pre post pre post gui gui ");
}

TEST(CameraHelpersTest, AShakeIsLimitedAndDiesDown) {
  TestApp app({{"rig.yaml", "CameraShaker: {shakeTransform: Holder, shakeAxisMultiplier: [2, 0]}\n/Holder: {}"}});
  const Ref<CameraShaker> shaker = app.Spawn("rig")->GetComponent<CameraShaker>();
  const Transform& holder = shaker->Owner().FindChild("Holder")->GetTransform();
  shaker->Shake(0.8f);
  shaker->Shake(0.8f);
  // 0.8 twice would make 1.6, so the sum is capped at 1.
  EXPECT_EQ(shaker->ShakeIntensity(), 1);
  float left = 0, right = 0;
  for (int frame = 0; frame < 49; ++frame) {
    // Read before the frame, which lowers the intensity. The factor 2 is the x multiplier, and the
    // 0 for y must keep that axis still.
    const float limit = 2 * shaker->ShakeIntensity();
    app.Frames(1);
    ASSERT_LE(glm::length(holder.LocalPosition()), limit);
    ASSERT_EQ(holder.LocalPosition().y, 0);
    left = std::min(left, holder.LocalPosition().x);
    right = std::max(right, holder.LocalPosition().x);
  }
  EXPECT_LT(left, -0.2f);
  EXPECT_GT(right, 0.2f);
  EXPECT_GT(shaker->ShakeIntensity(), 0);
  app.Frames(3);
  EXPECT_EQ(holder.LocalPosition(), Vector3(0));
}

TEST(CameraTest, APartOfItsViewFillsTheTarget) {
  ScreenApp app({{"camera.yaml", "Camera: {}"}}, {40, 40}, Draws::Never);
  const Ref<Camera> camera = app.Spawn("camera")->GetComponent<Camera>();
  for (const float orthographicSize : {0.0f, 3.0f}) {
    camera->SetOrthographicSize(orthographicSize);
    camera->SetPart({0, 0, 1, 1});
    // Both points are taken with the full view. In the upper left quarter set below, (0.25, 0.75)
    // is the middle and (0.5, 1) the upper right corner, so they must project to (0, 0) and (1,
    // 1).
    const Vector4 middle(camera->ViewportToWorldPoint({0.25f, 0.75f, 10}), 1);
    const Vector4 corner(camera->ViewportToWorldPoint({0.5f, 1, 10}), 1);
    camera->SetPart({0, 0.5f, 0.5f, 0.5f});
    const auto project = [&](Vector4 point) {
      point = camera->ProjectionMatrix() * camera->ViewMatrix() * point;
      return Vector2(point) / point.w;
    };
    EXPECT_LT(glm::length(project(middle)), 1e-4f);
    EXPECT_LT(glm::distance(project(corner), Vector2(1)), 1e-4f);
  }
}

TEST(CameraHelpersTest, DepthAndFieldOfViewFollow) {
  ScreenApp app({{"rig.yaml", R"(Camera: {}
CameraFixedWidth: {}
CameraDepthMatcher: {referenceCamera: Other}
/Other: {Camera: {depth: 4}})"}},
                {640, 360}, Draws::Never);
  const Ref<Camera> camera = app.Spawn("rig")->GetComponent<Camera>();
  app.Frames(1);
  EXPECT_FLOAT_EQ(camera->Depth(), 4.1f);
  // This is 60 * 360 / 640. By the same rule a screen of 100 by 1000 would ask for 600 degrees,
  // hence the limit checked below.
  EXPECT_FLOAT_EQ(camera->FieldOfView(), 33.75f);
  // The matcher has to get through a frame without its reference.
  camera->Owner().FindChild("Other")->DestroyImmediate();
  CurrentScreen().SetNativeSize({100, 1000});
  app.Frames(1);
  EXPECT_LT(camera->FieldOfView(), 180);
}

TEST(CameraHelpersTest, TheFrontmostMenuSceneChoosesTheCameras) {
  TestApp app({{"menus.yaml", R"(
/A: {MenuSceneRenderer: {}, /Eye: {Camera: {depth: 1}}}
/B: {MenuSceneRenderer: {ownLayer: Layer2, renderLayers: [Layer1, Layer2]}, /Eye: {Camera: {depth: 2}}}
/C: {MenuSceneRenderer: {ownLayer: Layer3, renderLayers: Layer1}, /Eye: {Camera: {depth: 2}}}
/Empty: {MenuSceneRenderer: {}})"}});
  const Ref<SceneObject> menus = app.Spawn("menus");
  const auto listEnabled = [&] {
    app.Frames(1);
    std::string names;
    for (const Ref<Camera>& camera : menus->GetComponentsInChildren<Camera>()) {
      if (camera->IsEnabled()) names += camera->Owner().Parent()->Name();
    }
    return names;
  };
  // B and C share the highest depth and the earlier one wins: B shows its own layer and that of A.
  // Had C won, A would be alone.
  EXPECT_EQ(listEnabled(), "AB");
  menus->FindChild("B")->SetActive(false);
  // C now leads, but leaves its own layer out of those it renders, so its own camera is off.
  EXPECT_EQ(listEnabled(), "A");
  menus->FindChild("B")->SetActive(true);
  menus->FindChild("C/Eye")->DestroyImmediate();
  menus->FindChild("A/Eye")->GetComponent<Camera>()->SetDepth(3);
  EXPECT_EQ(listEnabled(), "AB");
}

}  // namespace
}  // namespace game
