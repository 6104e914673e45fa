/*
 * Checks the geometry that ImmediateDrawing and the GLUtils helpers send out, and at the end the
 * pixels on the screen. The helpers draw through the current ImmediateDrawing, which needs a
 * living material and announces its batches through Drawn. The fixture listens there, counts the
 * batches and keeps a copy of the latest, so a test draws something and then looks at drawn_. A
 * new batch replaces the one before.
 */
#include "engine/effects/immediate_drawing.h"

#include <cmath>
#include <functional>
#include <stdexcept>
#include <vector>

#include "engine/effects/gl_utils.h"
#include "engine/graphics/camera_events.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

using testing::ElementsAre;

class ImmediateDrawingTest : public testing::Test {
 protected:
  static constexpr Color RED{1, 0, 0, 1};
  static constexpr Color BLUE{0, 0, 1, 1};
  static constexpr Vector3 ORIGIN{0};

  ImmediateDrawingTest() {
    drawing_.SetPass(*material_);
    drawing_.Drawn.Subscribe(&app_, [this](const DrawCall& call) {
      ++batches_;
      drawn_ = call.Geometry->Data();
      // Only the copy is moved into the world, so the expected positions include the matrices that
      // were in force.
      for (Vector3& position : drawn_.Positions) position = call.ToWorld * Vector4(position, 1);
    });
  }

  static auto At(float x, float y, float z) { return IsNear(Vector3(x, y, z)); }

  ScreenApp app_{{}, {40, 40}};
  Owned<Material> material_ = Material::Create("shaders/effect.shader");
  ImmediateDrawing& drawing_ = ImmediateDrawing::Current();
  MeshData drawn_;  // the last batch, in the world
  int batches_ = 0;
};

TEST_F(ImmediateDrawingTest, ModesConnectTheirVerticesAndLeaveOutTheRest) {
  using enum ImmediateDrawing::Mode;
  // With five vertices each of Lines, Triangles and Quads has some left over, which must not be
  // connected. The strip's second triangle is 2 1 3 instead of 1 2 3, so that it faces the same
  // way as its neighbours.
  const std::pair<ImmediateDrawing::Mode, std::vector<uint32_t>> cases[] = {
      {Lines, {0, 1, 2, 3}},
      {Triangles, {0, 1, 2}},
      {TriangleStrip, {0, 1, 2, 2, 1, 3, 2, 3, 4}},
      {Quads, {0, 1, 2, 0, 2, 3}}};
  for (const auto& [mode, indices] : cases) {
    drawing_.Begin(mode);
    for (int i = 0; i < 5; ++i) drawing_.AddVertex(ORIGIN);
    drawing_.End();
    EXPECT_EQ(drawn_.Indices, indices);
    EXPECT_EQ(drawn_.Connects == MeshData::Topology::Lines, mode == Lines);
  }
  EXPECT_THROW(drawing_.AddVertex(ORIGIN), std::logic_error);
  EXPECT_THROW(drawing_.End(), std::logic_error);
}

TEST_F(ImmediateDrawingTest, MatricesNestAndSurviveAnError) {
  const ImmediateDrawing::MatrixScope outer({10, 0, 0}, NO_ROTATION, Vector3(2));
  GLUtils::DrawArrow({1, 0, 0}, ORIGIN, 3, 1, RED);
  // The arrow's base is 1 wide around (1, 0, 0) and its tip is 3 ahead. Doubled and moved by 10,
  // the base corners 0.5 and 1.5 land at 11 and 13, and the tip (1, 0, 3) at (12, 0, 6).
  EXPECT_THAT(drawn_.Positions, ElementsAre(At(11, 0, 0), At(12, 0, 6), At(13, 0, 0)));

  const Matrix4 before = drawing_.Matrix();
  material_.reset();
  // Without its material the draw throws, and the matrix must then be the outer one again.
  EXPECT_THROW(GLUtils::DrawArrow({1, 0, 0}, ORIGIN, 3, 1, RED), std::logic_error);
  EXPECT_EQ(drawing_.Matrix(), before);
}

TEST_F(ImmediateDrawingTest, LinesHaveTheirWidthsAndColors) {
  GLUtils::DrawLine(ORIGIN, {0, 0, 4}, WORLD_UP, 1, RED);
  EXPECT_THAT(drawn_.Positions, ElementsAre(At(-0.5f, 0, 0), At(0.5f, 0, 0), At(-0.5f, 0, 4), At(0.5f, 0, 4)));

  const std::vector<Vector3> points = {ORIGIN, {0, 0, 4}, {4, 0, 4}};
  const std::vector<Color> colors = {WHITE, RED, BLUE};
  GLUtils::DrawLineStrip(1, WORLD_UP, points, colors);
  // Here the 1 reaches from the middle to either edge, while DrawLine() above takes the full
  // width. The corner at (0, 0, 4) is spread across the first segment, the end across the second.
  EXPECT_THAT(drawn_.Positions,
              ElementsAre(At(-1, 0, 0), At(1, 0, 0), At(-1, 0, 4), At(1, 0, 4), At(4, 0, 5), At(4, 0, 3)));
  // The first vertex has the color of the second point, red, and not the white of its own.
  EXPECT_THAT(drawn_.Colors[0], IsColor(0xFF0000));
  EXPECT_THAT(drawn_.Colors[5], IsColor(0x0000FF));

  EXPECT_THROW(GLUtils::DrawLineStrip(1, WORLD_UP, {points.data(), 1}, colors), std::invalid_argument);
  EXPECT_THROW(GLUtils::DrawLineStrip(1, WORLD_UP, points, {}), std::invalid_argument);
  EXPECT_EQ(batches_, 2);
}

TEST_F(ImmediateDrawingTest, ArcBandZigzagsBetweenItsEdges) {
  const float diagonal = 2.5f * std::sqrt(0.5f);
  GLUtils::DrawArcBand(ORIGIN, WORLD_UP, WORLD_FORWARD, 2.5f, 0, 90, RED, 4, 0, 90, BLUE, 45, 2);
  ASSERT_EQ(drawn_.Positions.size(), 10u);
  // Two steps of 45 degrees make a row of 2 + 3 = 5 vertices: inner and middle radius at 0
  // degrees, inner at 45, middle and inner at 90. The sixth vertex opens the second row on the
  // outer radius.
  EXPECT_THAT(std::vector(drawn_.Positions.begin(), drawn_.Positions.begin() + 6),
              ElementsAre(At(0, 0, 2.5f), At(0, 0, 3.25f), At(diagonal, 0, diagonal), At(3.25f, 0, 0), At(2.5f, 0, 0),
                          At(0, 0, 4)));
  EXPECT_THAT(drawn_.Uv0[3], IsNear(Vector4(1, 0.5f, 0, 0)));
  EXPECT_THAT(drawn_.Colors[1], IsColor(0x7F007F));
  EXPECT_EQ(drawn_.Indices.size(), 2 * 3 * 3u) << "the rows aren't joined";
}

TEST_F(ImmediateDrawingTest, SolidsReachTheirTips) {
  GLUtils::DrawCilinder(ORIGIN, WORLD_UP, 2, 3, RED, BLUE, 90);
  ASSERT_EQ(drawn_.Positions.size(), 7u);
  for (size_t i = 0; i < 7; ++i) {
    EXPECT_NEAR(drawn_.Positions[i].y, i % 2 ? 2 : 0, 1e-4);
    EXPECT_NEAR(std::hypot(drawn_.Positions[i].x, drawn_.Positions[i].z), 3, 1e-4);
    EXPECT_THAT(drawn_.Colors[i], IsColor(i % 2 ? 0xFF0000 : 0x0000FF));
  }
  EXPECT_THAT(drawn_.Uv1[2], IsNear(Vector4(-1, 0, 0, 0)));

  GLUtils::DrawDipyramid({0, 1, 0}, {5, 1, 0}, WORLD_UP, 2, RED);
  EXPECT_THAT(drawn_.Positions[1], At(0, 3, 0));
  EXPECT_THAT(drawn_.Positions[2], At(5, 1, 0));
  EXPECT_THAT(drawn_.Positions[5], At(-5, 1, 0));
}

TEST_F(ImmediateDrawingTest, StepsFollowTheAnglesAndAreNeverZero) {
  using namespace GLUtils;
  // For arc bands and cylinders the count is the number of steps, at least 1, plus 3. At 5 degrees
  // a step, 60 degrees make 12 + 3 = 15 vertices, and an empty arc still makes 1 + 3 = 4.
  const std::pair<std::function<void()>, size_t> cases[] = {
      {[] { DrawArcBand(ORIGIN, WORLD_UP, WORLD_FORWARD, 2, -30, 30, 1, RED); }, 15},
      {[] { DrawArcBand(ORIGIN, WORLD_UP, WORLD_FORWARD, 2, 0, 12.5f, 1, RED); }, 5},  // 2.5 steps are 2
      {[] { DrawArcBand(ORIGIN, WORLD_UP, WORLD_FORWARD, 2, 30, 30, 1, RED); }, 4},
      {[] { DrawCircle(ORIGIN, WORLD_UP, 1, RED, 0, 90); }, 16},
      {[] { DrawCircle(ORIGIN, WORLD_UP, 1, RED, 90, 0); }, 6},
      {[] { DrawFilledCircle(ORIGIN, WORLD_UP, 1, RED, 6); }, 18},
      {[] { DrawFilledCircle(ORIGIN, WORLD_UP, 1, RED, 0); }, 8},
      {[] { DrawCilinder(ORIGIN, WORLD_UP, 1, 1, RED, RED, 1000); }, 4},
      {[] { DrawCilinder(ORIGIN, WORLD_UP, 1, 1, RED, RED, 0); }, 3603},
      {[] { DrawTetrahedron(ORIGIN, ORIGIN, WORLD_UP, 1, RED); }, 12},
  };
  for (const auto& [draw, vertices] : cases) {
    draw();
    EXPECT_EQ(drawn_.Positions.size(), vertices);
    // This also fails on NaN, because a comparison with NaN is false.
    for (const Vector3 position : drawn_.Positions) ASSERT_LT(glm::length(position), 3) << vertices;
  }
}

TEST_F(ImmediateDrawingTest, BatchesReachTheScreenWithTheCamerasViewAndTheirOwnValues) {
  const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
  camera->SetOrthographicSize(1);
  camera->Owner().AddComponent<CameraEvents>();
  CameraEvents::PostRender().Subscribe(camera.Get(), [this] {
    material_->Values().SetColor(MAIN_COLOR, RED);
    GLUtils::DrawQuad({-0.5f, 0, 5}, NO_ROTATION, {1, 2}, WHITE);
    // The color changes between the two draws, yet the quad must keep the red that was set when it
    // was drawn.
    material_->Values().SetColor(MAIN_COLOR, WHITE);
    GLUtils::DrawFilledCircle({0.5f, 0, 5}, -WORLD_FORWARD, 0.4f, {0, 0, 1, 0.5f}, 12);
  });
  CameraEvents::GUI().Subscribe(camera.Get(), [this] { GLUtils::DrawQuad(Rect{30, 30, 10, 10}, WHITE, *material_); });
  const Picture picture = app_.TakePicture();
  // The view is 2 units wide on 40 pixels, so the quad's middle at x = -0.5 falls on column (-0.5
  // + 1) * 20 = 10.
  EXPECT_THAT(picture.At(10, 20), IsColor(0xFF0000));
  EXPECT_THAT(picture.At(30, 20), IsColor(0x00007F));
  EXPECT_THAT(picture.At(35, 35), IsColor(0xFFFFFF));
  EXPECT_THAT(picture.At(35, 5), IsColor(0x000000));
  // The handlers capture the fixture and are subscribed in the camera's name, so the camera goes
  // while the fixture is still there.
  camera->Owner().DestroyImmediate();
}

}  // namespace
}  // namespace game
