// Where particles start, and in which direction. All forms are centred on the emitter's object.
//
//     shape: {form: Point}                        in all directions; the default
//     shape: {form: Sphere, radius: 2}            outwards
//     shape: {form: Hemisphere, radius: 2}        outwards, from the upper half
//     shape: {form: Circle, radius: 2}            outwards, from a level disc
//     shape: {form: Cone, radius: 2, angle: 25}   upwards from a level disc, and at its rim that far outwards
//     shape: {form: Box, size: [4, 1, 4]}         upwards
//     shape: {form: Mesh, renderer: Body}         away from the surface of a model, as it is posed now
//
// With `hollow: true`, the round forms use only their surface or rim.
#pragma once

#include <vector>

#include "engine/assets/fields.h"
#include "engine/core/chance.h"
#include "engine/graphics/mesh_surface.h"

namespace game {

/// A direction of length 1. All are equally likely.
Vector3 DrawDirection(Chance& chance);

class EmitterShape {
 public:
  enum class Kind { Point, Sphere, Hemisphere, Circle, Cone, Box, Mesh };
  friend constexpr const char* EnumNames(Kind) { return "Point Sphere Hemisphere Circle Cone Box Mesh"; }

  struct Start {
    Vector3 Position{0};
    Vector3 Direction{0};
    /// A point on a mesh is in the world's space. All others are in the emitter's.
    bool IsInWorld = false;
  };

  void Describe(Fields& fields);
  /// Without a mesh, the form `Mesh` is a point.
  Start Draw(Chance& chance);

  Kind Form = Kind::Point;
  float Radius = 1;
  float Angle = 25;
  Vector3 Size{1};
  bool IsHollow = false;
  Ref<IMeshSurface> Surface;

 private:
  /// Whether there is a surface to start on.
  bool MeasureSurface();
  Start DrawOnSurface(Chance& chance) const;

  Ref<Object> measured_;
  std::vector<float> areaSums_;  // for each triangle of that mesh, its area plus that of those before it
};

}  // namespace game
