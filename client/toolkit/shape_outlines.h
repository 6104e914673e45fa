// Draws the outlines of the simulation's shapes. Flat shapes lie on the ground.
#pragma once

#include "client/toolkit/debug_lines.h"
#include "simulation/math/boxes.h"
#include "simulation/math/capsule.h"
#include "simulation/math/ray.h"
#include "simulation/math/sphere.h"

namespace game {

void DrawDebugLines(DebugLines& lines, const AABox& box);
void DrawDebugLines(DebugLines& lines, const Box& box);
void DrawDebugLines(DebugLines& lines, const AARectangle& rectangle);
void DrawDebugLines(DebugLines& lines, const Rectangle& rectangle);
void DrawDebugLines(DebugLines& lines, const Sphere& sphere);
void DrawDebugLines(DebugLines& lines, const Capsule& capsule);
void DrawDebugLines(DebugLines& lines, const LineSegment3D& lineSegment);
/// The length is in multiples of the ray's direction.
void DrawDebugLines(DebugLines& lines, const Ray2D& ray, float length = 1);
void DrawDebugLines(DebugLines& lines, const Ray3D& ray, float length = 1);

}  // namespace game
