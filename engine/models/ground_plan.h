#pragma once

#include <vector>

#include "engine/assets/fields.h"
#include "engine/math/vectors.h"

namespace game {

/// Where the land, the roads and the paving of a `Ground` are. Points are x and z.
struct GroundPlan {
  struct Road {
    void Describe(Fields& fields);

    std::vector<Vector2> Path;
    float Width = 3;
    bool IsPaved = false;
  };

  /// The same plan with all bends rounded.
  GroundPlan Rounded() const;
  /// How far the point is from the shore: positive on land, negative on water, and very large without a shore.
  float GetInlandDistance(Vector2 point) const;
  /// How far the point is from the edge of the nearest road of that kind: negative on it.
  float GetRoadDistance(Vector2 point, bool isPaved) const;

  /// A closed loop, or empty for land without an end.
  std::vector<Vector2> Shore;
  std::vector<Road> Roads;
};

}  // namespace game
