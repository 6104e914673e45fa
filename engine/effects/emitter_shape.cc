/*
 * Draws random starting points and directions for particles. `Draw` picks a formula by `Form`. A
 * mesh first goes through `MeasureSurface`, which fills `areaSums_`, and then through
 * `DrawOnSurface`, which reads them. That order is needed, as `DrawOnSurface` relies on a surface
 * with at least one triangle.
 */
#include "engine/effects/emitter_shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/assets/codecs.h"
#include "engine/graphics/mesh.h"
#include "engine/math/vector_math.h"

namespace game {
namespace {

Vector3 DrawLevelDirection(Chance& chance) {
  const float angle = chance.Between(0, 2 * std::numbers::pi_v<float>);
  return {std::cos(angle), 0, std::sin(angle)};
}

}  // namespace

// Equal ranges of height cover equal areas of a sphere, so an even height and an even turn favour
// no direction. The root is the radius of the level circle at that height: 0.8 at a height of 0.6.
Vector3 DrawDirection(Chance& chance) {
  const float height = chance.Between(-1, 1);
  return DrawLevelDirection(chance) * std::sqrt(1 - height * height) + WORLD_UP * height;
}

void EmitterShape::Describe(Fields& fields) {
  fields.Add("form", Form);
  fields.Add("radius", Radius);
  fields.Add("angle", Angle);
  fields.Add("size", Size);
  fields.Add("hollow", IsHollow);
  fields.Add("renderer", Surface);
}

EmitterShape::Start EmitterShape::Draw(Chance& chance) {
  // The roots spread the points evenly over a volume or a disc.
  switch (Form) {
    case Kind::Sphere:
    case Kind::Hemisphere: {
      Vector3 direction = DrawDirection(chance);
      if (Form == Kind::Hemisphere) direction.y = std::abs(direction.y);
      return {direction * Radius * (IsHollow ? 1 : std::cbrt(chance.Value())), direction};
    }
    case Kind::Circle:
    case Kind::Cone: {
      const Vector3 outwards = DrawLevelDirection(chance);
      const float reach = IsHollow ? 1 : std::sqrt(chance.Value());
      // The tilt grows with the distance from the axis: with an angle of 25, a point halfway out
      // leans by 12.5 degrees.
      const float tilt = glm::radians(Angle) * reach;
      return {outwards * Radius * reach,
              Form == Kind::Circle ? outwards : outwards * std::sin(tilt) + WORLD_UP * std::cos(tilt)};
    }
    case Kind::Box:
      return {(Vector3{chance.Value(), chance.Value(), chance.Value()} - 0.5f) * Size, WORLD_UP};
    case Kind::Mesh:
      if (MeasureSurface()) return DrawOnSurface(chance);
      break;
    case Kind::Point:
      break;
  }
  return {Vector3(0), DrawDirection(chance)};
}

bool EmitterShape::MeasureSurface() {
  const Mesh* mesh = Surface ? Surface->SurfaceMesh() : nullptr;
  if (!mesh || mesh->Data().Connects != MeshData::Topology::Triangles) return false;
  const MeshData& data = mesh->Data();
  // The sums are kept until the mesh or its number of triangles changes. They come from the mesh's
  // own positions, not from the pose.
  if (measured_.Get() != mesh || areaSums_.size() != data.Indices.size() / 3) {
    measured_ = const_cast<Mesh*>(mesh);  // only compared
    areaSums_.clear();
    float sum = 0;
    for (size_t i = 0; i + 2 < data.Indices.size(); i += 3) {
      const auto corner = [&](size_t k) { return data.Positions.at(data.Indices[i + k]); };
      sum += glm::length(glm::cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
      areaSums_.push_back(sum);
    }
  }
  return !areaSums_.empty();
}

EmitterShape::Start EmitterShape::DrawOnSurface(Chance& chance) const {
  // Larger triangles are picked more often: areas of 1 and 3 give the sums 1 and 4, and a value of
  // 0.5 looks for 2 and finds the second. Leaving the last entry out of the search makes it the
  // answer when no earlier sum is large enough.
  const auto triangle = std::upper_bound(areaSums_.begin(), areaSums_.end() - 1, chance.Value() * areaSums_.back());
  const uint32_t* corners = Surface->SurfaceMesh()->Data().Indices.data() + 3 * (triangle - areaSums_.begin());
  const Vector3 first = Surface->VertexInWorld(corners[0]);
  const Vector3 toSecond = Surface->VertexInWorld(corners[1]) - first;
  const Vector3 toThird = Surface->VertexInWorld(corners[2]) - first;
  // A point of the parallelogram, folded into the triangle.
  Vector2 shares{chance.Value(), chance.Value()};
  // Shares of 0.75 and 0.5 become 0.25 and 0.5.
  if (shares.x + shares.y > 1) shares = 1.0f - shares;
  return {first + toSecond * shares.x + toThird * shares.y,
          Normalized(glm::cross(Normalized(toSecond), Normalized(toThird))), true};
}

}  // namespace game
