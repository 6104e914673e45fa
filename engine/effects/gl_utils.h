// Shapes for previews and overlays, drawn at once with `ImmediateDrawing`. Each is one draw call. A function without a
// material draws with the pass that was set last. Angles are in degrees, and a curve has at least one step.
#pragma once

#include <span>

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/math/vectors.h"

namespace game {

class Material;

namespace GLUtils {

/// One pixel wide.
void DrawLine(Vector3 from, Vector3 to, Color color);
/// A flat band that faces `up`.
void DrawLine(Vector3 from, Vector3 to, Vector3 up, float width, Color color);
/// A flat band that reaches `width` to each side of the points. Each segment ends in the colour with the index of its
/// end point, or in the last colour; the first segment also starts in it. Throws std::invalid_argument for fewer than
/// two points, or no colours.
void DrawLineStrip(float width, Vector3 up, std::span<const Vector3> points, std::span<const Color> colors);

// A quad is centred on its position and faces along its forward axis. Its texture's v runs from 1 at the bottom to 0.

void DrawQuad(const Rect& rectangle, Color color, Material& material);
void DrawQuad(const Rect& rectangle, Color color);
void DrawQuad(Vector2 position, Vector2 size, Color color);
void DrawQuad(Vector2 position, Vector2 size, Color color, Material& material);
void DrawQuad(Vector3 position, Vector3 up, Vector2 size, Color color, Material& material);
void DrawQuad(Vector3 position, Quaternion rotation, Vector2 size, Color color, Material& material);
void DrawQuad(Vector3 position, Quaternion rotation, Vector2 size, Color color);

// A part of a ring that faces `up`, with angle 0 along `forward`. Its texture's u runs along it, and v outwards.
// `ySegments` is the number of rows from the inner edge to the outer.

void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float radius, float minAngle, float maxAngle, float width,
                 Color color, float angleStep = 5, int ySegments = 1);
void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float innerRadius, float innerStartAngle,
                 float innerEndAngle, float outerRadius, float outerStartAngle, float outerEndAngle, Color color,
                 float angleStep = 5, int ySegments = 1);
void DrawArcBand(Vector3 center, Vector3 up, Vector3 forward, float innerRadius, float innerStartAngle,
                 float innerEndAngle, Color innerColor, float outerRadius, float outerStartAngle, float outerEndAngle,
                 Color outerColor, float angleStep = 5, int ySegments = 1);

// Circles lie around `up`, or around the rotation's forward axis.

void DrawCircle(Vector3 center, Vector3 up, float radius, Color color, float startAngle = 0, float endAngle = 360,
                float angleStep = 15);
void DrawCircle(Vector3 center, Quaternion rotation, float radius, Color color, float startAngle = 0,
                float endAngle = 360, float angleStep = 15);
/// Its texture's u runs from the centre to the rim.
void DrawFilledCircle(Vector3 center, Vector3 up, float radius, Color color, int corners);
void DrawFilledCircle(Vector3 center, Quaternion rotation, float radius, Color color, int corners);

/// A flat triangle with the middle of its base at `center`.
void DrawArrow(Vector3 center, Vector3 direction, float length, float width, Color color);
void DrawArrow(Vector3 center, Vector3 forward, Vector3 upwards, float length, float width, Color color);

/// Only adds three vertices to a batch of triangles that has begun.
void DrawTriangle(Vector3 a, Vector3 b, Vector3 c);
void DrawTetrahedron(Vector3 bottom, Vector3 tip, Vector3 upwards, float radius, Color color);
/// Two pyramids with a common base around `center`.
void DrawDipyramid(Vector3 center, Vector3 tip, Vector3 upwards, float radius, Color color, int sides = 3);
/// A tube without caps that stands on `center`. The second set of texture coordinates holds its normals.
void DrawCilinder(Vector3 center, Vector3 up, float height, float radius, Color topColor, Color bottomColor,
                  float angleStep = 5);

}  // namespace GLUtils
}  // namespace game
