/*
 * Turns the floats of a transform into fixed-point numbers and builds the simulation's shapes from
 * them.
 */
#include "client/toolkit/shape_builders.h"

#include "client/toolkit/fixed_conversions.h"

namespace game {
namespace {

// The transform gives degrees and the shapes get radians: 90 becomes about 1.57.
Fixed3 GetRadianEulerAngles(const Transform& transform) { return ToFixed3(transform.EulerAngles()) * Fixed::Deg2Rad; }

}  // namespace

AABox CreateAABox(const Transform& transform) {
  return {ToFixed3(transform.Position()), ToFixed3(transform.LocalScale())};
}

Box CreateBox(const Transform& transform) {
  return {ToFixed3(transform.Position()), GetRadianEulerAngles(transform), ToFixed3(transform.LocalScale())};
}

// Radius and height are passed on unscaled, with the scale beside them.
Capsule CreateCapsule(const Transform& transform, float radius, float height) {
  return {ToFixed3(transform.Position()), GetRadianEulerAngles(transform), ToFixed3(transform.LocalScale()),
          Fixed(radius), Fixed(height)};
}

Sphere CreateSphere(const Transform& transform, float radius) {
  // Radius 2 at scale (1, 1, 1) gives about 3.46.
  return {ToFixed3(transform.Position()), Fixed(radius * glm::length(transform.LocalScale()))};
}

}  // namespace game
