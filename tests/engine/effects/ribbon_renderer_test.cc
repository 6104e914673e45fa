/*
 * Checks the strips that line and trail renderers build, by spawning them from small YAML prefabs,
 * running frames and comparing the mesh with values worked out by hand. The corners come in pairs,
 * so knot n owns entries 2n and 2n + 1 of positions and colors. Changes to a renderer, its object
 * or the camera show in the mesh after the next frame, so a frame runs between a change and its
 * check.
 */
#include <cmath>
#include <vector>

#include "engine/effects/line_renderer.h"
#include "engine/effects/trail_renderer.h"
#include "engine/graphics/camera.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

/// A camera that looks along z, and sees from -10 to 10.
class RibbonTest : public testing::Test {
 protected:
  RibbonTest() {
    camera_->SetOrthographicSize(10);
    camera_->GetTransform().SetPosition({0, 0, -20});
  }

  ScreenApp app_{{{"line.yaml", R"(LineRenderer: {material: effects/materials/ribbon.yaml, startWidth: 1, endWidth: 1,
                                                  points: [[0, 0, 0], [1, 0, 0], [4, 0, 0]],
                                                  color: ["#FF0000", "#0000FF"]})"},
                  {"trail.yaml", R"(TrailRenderer: {material: effects/materials/ribbon.yaml, time: 0.5, minDistance: 1,
                                                    startWidth: 2, endWidth: 0})"}},
                 {40, 40}};
  Ref<Camera> camera_ = SceneObject::Create("Camera")->AddComponent<Camera>();
};

TEST_F(RibbonTest, ALineChangesAlongItsLengthAndFollowsObjectAndCamera) {
  const Ref<LineRenderer> line = app_.Spawn("line")->GetComponent<LineRenderer>();
  app_.Frames(1);
  const MeshData& mesh = line->BuiltMesh()->Data();
  // The second knot lies 1 along a length of 4, so it is a quarter of the way from red to blue,
  // whatever its index.
  EXPECT_THAT(mesh.Colors[2], IsColor(0xBF003F));
  line->SetWidths(4, 0);
  app_.Frames(1);
  // A quarter of the way from width 4 to 0 is 3, half of it on each side.
  EXPECT_THAT(mesh.Positions[3], IsNear(Vector3(1, 1.5f, 0)));
  line->GetTransform().SetPosition({0, 2, 0});
  app_.Frames(1);
  EXPECT_THAT(mesh.Positions[3], IsNear(Vector3(1, 3.5f, 0)));
  camera_->SetOrthographicSize(0);
  camera_->GetTransform().SetPosition({0, 20, 0});
  camera_->GetTransform().LookAt(Vector3(0));
  app_.Frames(1);
  // Seen from above, the strip spreads along z instead of y, to keep facing the camera.
  EXPECT_THAT(mesh.Positions[3], IsNear(Vector3(1, 2, 1.5f)));
  line->SetPoints({});
  app_.Frames(1);
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 0);
}

TEST_F(RibbonTest, NoTurnPinchesOrTwistsIt) {
  const Ref<LineRenderer> line = app_.Spawn("line")->GetComponent<LineRenderer>();
  for (int degrees = 0; degrees < 360; degrees += 10) {
    const float angle = glm::radians(static_cast<float>(degrees));
    const Vector3 onwards(std::cos(angle), std::sin(angle), 0);
    // It begins straight along the view, and has a point twice.
    line->SetPoints(std::vector<Vector3>{{-5, 0, 3}, {-5, 0, 0}, {0, 0, 0}, {0, 0, 0}, onwards * 5.0f});
    app_.Frames(1);
    const std::vector<Vector3>& corners = line->BuiltMesh()->Data().Positions;
    // Five points give four knots, as the repeated one adds none.
    ASSERT_EQ(corners.size(), 8u);
    const auto across = [&](size_t knot, Vector3 along) {
      return glm::cross(along, corners[2 * knot + 1] - corners[2 * knot]).z;
    };
    for (const size_t knot : {0u, 1u, 2u}) EXPECT_NEAR(across(knot, WORLD_RIGHT), 1, 1e-3) << degrees;
    // The side may flip at a sharp turn, but both ends of the segment must agree, or it would
    // cross itself.
    EXPECT_NEAR(across(2, onwards) * across(3, onwards), 1, 1e-3) << degrees;
    EXPECT_LE(glm::distance(corners[4], corners[5]), 2.001f) << degrees;
  }
}

TEST_F(RibbonTest, ATrailCoversTheLastMomentsAndRunsOut) {
  const Ref<TrailRenderer> trail = app_.Spawn("trail")->GetComponent<TrailRenderer>();
  Transform& transform = trail->GetTransform();
  const auto fly = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      transform.SetPosition(transform.Position() + Vector3(0.2f, 0, 0));
      app_.Frames(1);
    }
  };
  transform.SetPosition({-8, 0, 0});
  app_.Frames(50);
  fly(3);
  const Mesh& mesh = *trail->BuiltMesh();
  EXPECT_THAT(mesh.GetBounds().Min, IsNear(Vector3(-8, -1, 0))) << "not from where it was made";
  fly(60);
  // The head is at -8 + 63 * 0.2 = 4.6. The 25 frames before it make up the 0.5 seconds, 5 units.
  EXPECT_THAT(mesh.GetBounds().Min, IsNear(Vector3(-0.4f, -1, 0)));
  EXPECT_THAT(mesh.GetBounds().Max, IsNear(Vector3(4.6f, 1, 0)));
  EXPECT_LE(mesh.Data().Positions.size(), 14u);

  app_->Frame(0.25);
  // Width follows age: at rest for half its time, the head has shrunk from 2 to 1.
  EXPECT_THAT(mesh.GetBounds().Size(), IsNear(Vector3(2.5f, 1, 0)));
  app_->Frame(8 * 3600);
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 0);

  fly(10);
  trail->Clear();
  transform.SetPosition(Vector3(0));
  fly(2);
  EXPECT_THAT(mesh.GetBounds().Size(), IsNear(Vector3(0.2f, 2, 0)));
}

}  // namespace
}  // namespace game
