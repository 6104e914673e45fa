/*
 * Turns a described solid into a stack of rings. The entry function picks a maker by the kind of
 * shape, and most makers build their rings from circles or level cuts. Within a stack, point i of
 * one ring belongs to point i of the next, so a maker has to keep the number and order of points.
 * Coarse detail means fewer sides or fewer rings.
 */
#include "engine/models/shape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/math/rotations.h"
#include "engine/math/vector_math.h"

namespace game {
namespace {

/// Smaller boxes lose their bevel in the coarse mesh, where it would be less than a pixel wide.
constexpr float SMALLEST_COARSE_BEVELLED_BOX = 0.4f;

// The lengths of the axes are the radii, so unequal ones give an ellipse and zero ones a tip. The
// first point isn't repeated: 4 sides give 0, 90, 180 and 270 degrees.
Ring MakeCircle(Vector3 center, Vector3 firstAxis, Vector3 secondAxis, int sides) {
  Ring ring;
  for (int i = 0; i < sides; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(sides);
    ring.push_back(center + firstAxis * std::cos(angle) + secondAxis * std::sin(angle));
  }
  return ring;
}

/// A level cut through a box, `inset` from its sides, with `corner` cut off each corner.
Ring CutBox(const Shape& box, float y, float inset, float corner) {
  // The height becomes 0 at the bottom and 1 at the top. With a taper of 0.5, the box has full
  // width below, 0.75 in the middle and half at the top.
  const Vector2 taper = glm::mix(Vector2(1), box.Taper, y / box.Size.y + 0.5f);
  const float x = box.Size.x / 2 * taper.x - inset, z = box.Size.z / 2 * taper.y - inset;
  if (corner == 0) return {{x, y, z}, {x, y, -z}, {-x, y, -z}, {-x, y, z}};
  const float nearX = x - corner, nearZ = z - corner;
  return {{nearX, y, z},   {x, y, nearZ},   {x, y, -nearZ}, {nearX, y, -z},
          {-nearX, y, -z}, {-x, y, -nearZ}, {-x, y, nearZ}, {-nearX, y, z}};
}

std::vector<Ring> MakeBox(const Shape& box, Detail detail) {
  const float top = box.Size.y / 2;
  const float shortest = std::min({box.Size.x, box.Size.y, box.Size.z});
  // A third of the shortest side is the limit, so that two opposite bevels leave something between
  // them. A bevel of 0.5 on a side of 0.6 becomes 0.2.
  const float bevel = std::min(box.Bevel.value_or(std::min(shortest / 5, 0.12f)), shortest / 3);
  if (bevel == 0 || (detail == Detail::Coarse && shortest < SMALLEST_COARSE_BEVELLED_BOX)) {
    return {CutBox(box, -top, 0, 0), CutBox(box, top, 0, 0)};
  }
  const auto side = [&](float y) { return CutBox(box, y, 0, bevel); };
  const auto end = [&](float y) { return CutBox(box, y, bevel, bevel / 3); };
  // Battles are seen from above.
  if (detail == Detail::Coarse) return {side(-top), side(top - bevel), end(top)};
  return {end(-top), side(bevel - top), side(top - bevel), end(top)};
}

std::vector<Ring> MakeBall(const Shape& ball, Detail detail) {
  const Vector3 radii = ball.Size / 2.0f;
  const bool isLarge = radii.x > 0.25f;
  const int sides = ball.Sides.value_or(detail == Detail::Fine ? (isLarge ? 16 : 10) : (isLarge ? 8 : 5));
  // The whole-number division gives 10 bands for 16 sides and 3 for 5. There is one ring more than
  // bands.
  const int bands = std::max(3, sides * 2 / 3);
  std::vector<Ring> rings;
  for (int i = 0; i <= bands; ++i) {
    const float angle = std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(bands);
    // The sine of a rounded pi isn't quite 0, but the points of a tip have to be the same.
    const float width = i == bands ? 0 : std::sin(angle);
    // Going from z toward x runs the same way round as the corners of a box.
    rings.push_back(
        MakeCircle({0, -radii.y * std::cos(angle), 0}, {0, 0, radii.z * width}, {radii.x * width, 0, 0}, sides));
  }
  return rings;
}

std::vector<Ring> MakeLathe(const Shape& lathe, Detail detail) {
  const int sides = lathe.Sides.value_or(detail == Detail::Fine ? 16 : 8);
  std::vector<Ring> rings;
  for (const Vector4 point : lathe.Points) {
    // A point's x is the radius and its y the height, so an x of 0 closes the shape in a tip.
    rings.push_back(MakeCircle({0, point.y, 0}, WORLD_FORWARD * point.x, WORLD_RIGHT * point.x, sides));
  }
  return rings;
}

/// Replaces each bend by two gentler ones.
std::vector<Vector4> RoundBends(const std::vector<Vector4>& path) {
  constexpr Vector4 KEEP_VOLUME(1, 1, 1, 1.04f);
  std::vector<Vector4> rounded{path.front()};
  for (size_t i = 1; i + 1 < path.size(); ++i) {
    // The point toward the previous neighbour comes first, which keeps the path in order. Three
    // points become four, as the ends stay.
    for (const Vector4 neighbor : {path[i - 1], path[i + 1]}) {
      rounded.push_back(glm::mix(path[i], neighbor, 0.25f) * KEEP_VOLUME);
    }
  }
  rounded.push_back(path.back());
  return rounded;
}

std::vector<Ring> MakeTube(const Shape& tube, Detail detail) {
  const int sides = tube.Sides.value_or(detail == Detail::Fine ? 10 : 5);
  const std::vector<Vector4> path = detail == Detail::Fine ? RoundBends(tube.Points) : tube.Points;
  std::vector<Ring> rings;
  // A tube needs at least two points, as the first side gives the starting direction.
  Quaternion frame = LookRotation(path[1] - path[0]);
  for (size_t i = 0; i < path.size(); ++i) {
    // Turning the frame as little as possible keeps the tube from twisting.
    const Vector3 along = path[std::min(i + 1, path.size() - 1)] - path[i > 0 ? i - 1 : 0];
    // At a bend the direction runs from the previous point to the next, so the ring leans between
    // both sides. At an end it follows the only side.
    frame = FromToRotation(frame * WORLD_FORWARD, along) * frame;
    rings.push_back(MakeCircle(path[i], frame * WORLD_RIGHT * path[i].w, frame * WORLD_UP * path[i].w, sides));
  }
  return rings;
}

std::vector<Ring> MakePlate(const Shape& plate, Detail detail) {
  Vector2 middle(0);
  for (const Vector4 point : plate.Points) middle += Vector2(point) / static_cast<float>(plate.Points.size());
  const auto layer = [&](float scale, float depth) {
    Ring ring;
    for (const Vector4 point : plate.Points) {
      // At scale 0.8 a point lies a fifth of the way toward the middle, and depths of -0.5 and 0.5
      // are the two faces.
      ring.emplace_back(glm::mix(middle, Vector2(point), scale), depth * plate.Size.z);
    }
    return ring;
  };
  // The faces are smaller than the outline, which gives blades their edge.
  if (detail == Detail::Coarse) return {layer(0.8f, -0.5f), layer(1, 0), layer(0.8f, 0.5f)};
  return {layer(0.8f, -0.5f), layer(1, -0.15f), layer(1, 0.15f), layer(0.8f, 0.5f)};
}

}  // namespace

std::vector<Ring> MakeRings(const Shape& shape, Detail detail) {
  // The order has to be that of the enumerators of Kind, whose values are the indices.
  constexpr std::array MAKERS = {MakeBox, MakeBall, MakeLathe, MakeTube, MakePlate};
  return MAKERS[static_cast<size_t>(shape.Is)](shape, detail);
}

}  // namespace game
