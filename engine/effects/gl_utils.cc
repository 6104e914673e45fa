/*
 * Turns shapes into vertices for the current `ImmediateDrawing`. Shapes with a frame of their own
 * open a `MatrixScope`, begin a batch, add vertices in local space and end the batch. The scope
 * must still exist at `End`, which reads the matrix. Several overloads only convert their
 * parameters and pass them on. `CountSteps`, `Fraction` and `OnCircle` together divide curves into
 * straight pieces. Colour, texture coordinates and pass belong to the shared drawing and outlast
 * each call.
 */
#include "engine/effects/gl_utils.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/effects/immediate_drawing.h"
#include "engine/math/rotations.h"
#include "engine/math/vector_math.h"

namespace game::GLUtils {
namespace {

using MatrixScope = ImmediateDrawing::MatrixScope;
using enum ImmediateDrawing::Mode;

/// Keeps an angle step of 0 from using up all memory.
constexpr int MAX_STEPS = 3600;

ImmediateDrawing& Begin(ImmediateDrawing::Mode mode, Color color) {
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  drawing.Begin(mode);
  drawing.SetColor(color);
  return drawing;
}

// The coordinates come first, because `AddVertex` copies those that are set at that moment.
void AddTextured(ImmediateDrawing& drawing, float u, float v, Vector3 position) {
  drawing.SetTexCoord(0, u, v);
  drawing.AddVertex(position);
}

// A span of 360 in steps of 15 gives 24. A span of 0 in such steps still gives 1, so that
// `Fraction` has no 0 to divide by.
int CountSteps(float span, float angleStep) { return std::clamp(RoundToInt(span / angleStep), 1, MAX_STEPS); }

// The clamp lets loops run one step past either end: of 24 steps, -1 and 0 both give 0, and 24 and
// 25 both give 1.
float Fraction(int step, int steps) { return Clamp01(static_cast<float>(step) / static_cast<float>(steps)); }

/// The up axis, turned about the forward axis.
Vector3 OnCircle(float degrees) { return {-std::sin(glm::radians(degrees)), std::cos(glm::radians(degrees)), 0}; }

// Scales the frame so that a local circle of radius 1 gets `radius`, and the local point one unit
// forward lands on `tip`.
MatrixScope PointAtTip(Vector3 base, Vector3 tip, Vector3 upwards, float radius) {
  return {base, LookRotation(tip - base, upwards), {radius, radius, glm::distance(base, tip)}};
}

}  // namespace

void DrawLine(Vector3 from, Vector3 to, Color color) {
  ImmediateDrawing& drawing = Begin(Lines, color);
  drawing.AddVertex(from);
  drawing.AddVertex(to);
  drawing.End();
}

void DrawLine(Vector3 from, Vector3 to, Vector3 up, float width, Color color) {
  const Vector3 points[] = {from, to};
  // `DrawLineStrip` takes the reach to each side, so the full width is halved.
  DrawLineStrip(width / 2, up, points, {&color, 1});
}

void DrawLineStrip(float width, Vector3 up, std::span<const Vector3> points, std::span<const Color> colors) {
  if (points.size() < 2) throw std::invalid_argument("[GLUtils] Need at least two points to draw a line");
  if (colors.empty()) throw std::invalid_argument("[GLUtils] Need at least one color to draw a line");
  ImmediateDrawing& drawing = Begin(TriangleStrip, colors[0]);
  for (size_t i = 1; i < points.size(); ++i) {
    // The cross product points sideways from the segment, at right angles to `up`. It is as long
    // as `width` only if `up` has length 1 and is at right angles to the segment; as the two
    // become parallel, the band shrinks to nothing.
    const Vector3 side = glm::cross(Normalized(points[i] - points[i - 1]), up) * width;
    const auto addPair = [&](Vector3 point) {
      drawing.AddVertex(point + side);
      drawing.AddVertex(point - side);
    };
    // With three points and two colours, both segments end in `colors[1]`.
    drawing.SetColor(colors[std::min(i, colors.size() - 1)]);
    // Only the first segment adds its start. Later ones go on from the pair before, which was
    // offset for the segment that ended there.
    if (i == 1) addPair(points[0]);
    addPair(points[i]);
  }
  drawing.End();
}

void DrawQuad(const Rect& rectangle, Color color, Material& material) {
  DrawQuad(rectangle.Center(), rectangle.Size(), color, material);
}

void DrawQuad(const Rect& rectangle, Color color) { DrawQuad(rectangle.Center(), rectangle.Size(), color); }

void DrawQuad(Vector2 position, Vector2 size, Color color) { DrawQuad(Vector3(position, 0), NO_ROTATION, size, color); }

void DrawQuad(Vector2 position, Vector2 size, Color color, Material& material) {
  DrawQuad(Vector3(position, 0), NO_ROTATION, size, color, material);
}

void DrawQuad(Vector3 position, Vector3 up, Vector2 size, Color color, Material& material) {
  DrawQuad(position, LookRotation(up), size, color, material);
}

void DrawQuad(Vector3 position, Quaternion rotation, Vector2 size, Color color, Material& material) {
  // The pass must be set before the batch ends, and it stays set for later drawing.
  ImmediateDrawing::Current().SetPass(material);
  DrawQuad(position, rotation, size, color);
}

void DrawQuad(Vector3 position, Quaternion rotation, Vector2 size, Color color) {
  const MatrixScope frame(position, rotation, {size, 1});
  ImmediateDrawing& drawing = Begin(Quads, color);
  AddTextured(drawing, 0, 1, {-0.5f, -0.5f, 0});
  AddTextured(drawing, 1, 1, {0.5f, -0.5f, 0});
  AddTextured(drawing, 1, 0, {0.5f, 0.5f, 0});
  AddTextured(drawing, 0, 0, {-0.5f, 0.5f, 0});
  drawing.End();
}

void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float radius, float minAngle, float maxAngle, float width,
                 Color color, float angleStep, int ySegments) {
  // A radius of 5 and a width of 2 give a band from 4 to 6.
  DrawArcBand(center, up, forward, radius - width / 2, minAngle, maxAngle, radius + width / 2, minAngle, maxAngle,
              color, angleStep, ySegments);
}

void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float innerRadius, float innerStartAngle,
                 float innerEndAngle, float outerRadius, float outerStartAngle, float outerEndAngle, Color color,
                 float angleStep, int ySegments) {
  DrawArcBand(center, up, forward, innerRadius, innerStartAngle, innerEndAngle, color, outerRadius, outerStartAngle,
              outerEndAngle, color, angleStep, ySegments);
}

void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float innerRadius, float innerStartAngle,
                 float innerEndAngle, Color innerColor, float outerRadius, float outerStartAngle, float outerEndAngle,
                 Color outerColor, float angleStep, int ySegments) {
  // The frame's forward axis goes along `up`, and its up axis towards `forward`, which is where
  // `OnCircle(0)` points.
  const MatrixScope frame(center, LookRotation(up, forward));
  // Both edges share their steps, so the longer of the two arcs sets the number.
  const int steps = CountSteps(
      std::max(std::abs(innerEndAngle - innerStartAngle), std::abs(outerEndAngle - outerStartAngle)), angleStep);
  ImmediateDrawing& drawing = Begin(TriangleStrip, innerColor);
  for (int row = 0; row < ySegments; ++row) {
    // Without this, triangles would join the end of one row to the start of the next.
    drawing.RestartStrip();
    // The strip zigzags between the row's edges. One more vertex at each end makes both edges reach both ends.
    bool isInner = row % 2 == 0;
    for (int i = -1; i <= steps + 1; ++i, isInner = !isInner) {
      const float along = Fraction(i, steps);
      const float across = Fraction(isInner ? row : row + 1, ySegments);
      const float angle =
          isInner ? Lerp(innerStartAngle, innerEndAngle, along) : Lerp(outerStartAngle, outerEndAngle, along);
      drawing.SetColor(Lerp(innerColor, outerColor, across));
      AddTextured(drawing, along, across, OnCircle(angle) * Lerp(innerRadius, outerRadius, across));
    }
  }
  drawing.End();
}

void DrawCircle(Vector3 center, Vector3 up, float radius, Color color, float startAngle, float endAngle,
                float angleStep) {
  DrawCircle(center, LookRotation(up), radius, color, startAngle, endAngle, angleStep);
}

void DrawCircle(Vector3 center, Quaternion rotation, float radius, Color color, float startAngle, float endAngle,
                float angleStep) {
  const MatrixScope frame(center, rotation, Vector3(radius));
  // An end before the start counts as a span of 0, not as a turn the other way.
  const float span = std::max(endAngle - startAngle, 0.0f);
  const int steps = CountSteps(span, angleStep);
  ImmediateDrawing& drawing = Begin(Lines, color);
  for (int i = 0; i <= steps + 1; ++i) {
    // Pairs in `Lines` share no vertices, so each piece adds both of its ends.
    drawing.AddVertex(OnCircle(startAngle + span * Fraction(i - 1, steps)));
    drawing.AddVertex(OnCircle(startAngle + span * Fraction(i, steps)));
  }
  drawing.End();
}

void DrawFilledCircle(Vector3 center, Vector3 up, float radius, Color color, int corners) {
  DrawFilledCircle(center, LookRotation(up), radius, color, corners);
}

void DrawFilledCircle(Vector3 center, Quaternion rotation, float radius, Color color, int corners) {
  const MatrixScope frame(center, rotation, Vector3(radius));
  const int steps = std::clamp(corners, 1, MAX_STEPS);
  ImmediateDrawing& drawing = Begin(TriangleStrip, color);
  // Centre and rim alternate, so every second triangle has the centre twice and covers nothing,
  // while the others are the slices. With 6 corners, the rim points are 60 degrees apart.
  for (int i = -1; i <= steps + 1; ++i) {
    const float along = Fraction(i, steps);
    AddTextured(drawing, 0, 0.5f, Vector3(0));
    AddTextured(drawing, 1, along, OnCircle(360 * along));
  }
  drawing.End();
}

void DrawArrow(Vector3 center, Vector3 direction, float length, float width, Color color) {
  DrawArrow(center, direction, WORLD_UP, length, width, color);
}

void DrawArrow(Vector3 center, Vector3 forward, Vector3 upwards, float length, float width, Color color) {
  // The triangle lies in the frame's level plane, so `upwards` sets which way its flat side faces.
  // If that is nearly zero, the frame isn't turned and `forward` has no effect.
  const MatrixScope frame(center, IsNearlyZero(upwards) ? NO_ROTATION : LookRotation(forward, upwards));
  ImmediateDrawing& drawing = Begin(Triangles, color);
  drawing.AddVertex({-width / 2, 0, 0});
  drawing.AddVertex({0, 0, length});
  drawing.AddVertex({width / 2, 0, 0});
  drawing.End();
}

// The caller begins and ends the batch; outside one, `AddVertex` throws.
void DrawTriangle(Vector3 a, Vector3 b, Vector3 c) {
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  AddTextured(drawing, 0, 0, a);
  AddTextured(drawing, 1, 0, b);
  AddTextured(drawing, 0.5f, 1, c);
}

void DrawTetrahedron(Vector3 bottom, Vector3 tip, Vector3 upwards, float radius, Color color) {
  const MatrixScope frame = PointAtTip(bottom, tip, upwards, radius);
  // Three corners, 120 degrees apart. Inside this frame, `WORLD_FORWARD` is the position of the
  // tip.
  const Vector3 a = OnCircle(0), b = OnCircle(120), c = OnCircle(240);
  ImmediateDrawing& drawing = Begin(Triangles, color);
  DrawTriangle(a, b, WORLD_FORWARD);
  DrawTriangle(b, c, WORLD_FORWARD);
  DrawTriangle(c, a, WORLD_FORWARD);
  DrawTriangle(a, b, c);
  drawing.End();
}

void DrawDipyramid(Vector3 center, Vector3 tip, Vector3 upwards, float radius, Color color, int sides) {
  const MatrixScope frame = PointAtTip(center, tip, upwards, radius);
  ImmediateDrawing& drawing = Begin(Triangles, color);
  for (int i = 0; i < sides; ++i) {
    const float start = Fraction(i, sides), end = Fraction(i + 1, sides);
    const Vector3 first = OnCircle(360 * start), second = OnCircle(360 * end);
    AddTextured(drawing, start, 0.5f, second);
    AddTextured(drawing, end, 0.5f, first);
    AddTextured(drawing, (start + end) / 2, 0, WORLD_FORWARD);
    // The second pyramid takes the edge of the base in the opposite order, because its tip is on
    // the other side. This keeps the facing of both halves consistent.
    AddTextured(drawing, end, 0.5f, first);
    AddTextured(drawing, start, 0.5f, second);
    AddTextured(drawing, (start + end) / 2, 1, -WORLD_FORWARD);
  }
  drawing.End();
}

void DrawCilinder(Vector3 center, Vector3 up, float height, float radius, Color topColor, Color bottomColor,
                  float angleStep) {
  const float half = height / 2;
  // The frame sits at half the height: for a height of 4, it is 2 above `center`, and the rims are
  // at -2 and 2 in it. This needs an `up` of length 1, or the tube wouldn't stand on `center`.
  const MatrixScope frame(center + up * half, LookRotation(up));
  const int steps = CountSteps(360, angleStep);
  ImmediateDrawing& drawing = Begin(TriangleStrip, bottomColor);
  bool isTop = false;
  for (int i = -1; i <= steps + 1; ++i, isTop = !isTop) {
    const float along = Fraction(i, steps);
    const Vector3 normal = OnCircle(360 * along);
    drawing.SetColor(isTop ? topColor : bottomColor);
    // The normal is in the tube's own frame, as the matrix isn't applied to texture coordinates
    // here. The last one stays in set 1 for later batches until it is set again.
    drawing.SetTexCoord(1, normal.x, normal.y, normal.z);
    AddTextured(drawing, along, isTop ? 1 : 0, normal * radius + WORLD_FORWARD * (isTop ? half : -half));
  }
  drawing.End();
}

}  // namespace game::GLUtils
