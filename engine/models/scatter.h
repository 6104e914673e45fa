// Strews scenery over the `Ground` of its object, or of one above it. The same seed always gives the same picture.
//
//     Scatter:
//       seed: 1
//       castsShadow: true
//       keepClear: [[-20, -12, 40, 24]]          # rectangles in x and z; roads are always kept clear
//       clearing: [[0, 30], [25, 0], [-25, 0]]   # an outline into which nothing reaches
//       groups:
//       - model: models/scenery/pine.model
//         count: 60                              # fewer if there is no room
//         areas: [[20, -20, 15, 50]]             # by default the whole ground
//         inland: [1, 9]                         # the range of distances from the shore; negative is in the water
//         radius: 1.4                            # the room that each needs
//         clumps: 6                              # they stand together in so many places; by default apart
//         scale: [.8, 1.3]
//         colors: ["#6FB83F", "#F5A02E"]         # each takes one for its parts in team colour
//       # Evenly along the whole shore. Those outside its areas or in what is kept clear are left out.
//       - {model: models/scenery/crag.model, count: 100, linesShore: true, height: -3}
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/math/rect.h"
#include "engine/models/model.h"

namespace game {

/// Hundreds of trees, rocks and tufts become a few meshes, with no objects of their own.
class Scatter final : public Renderer {
 public:
  struct Group {
    void Describe(Fields& fields);

    Ref<Model> Shown;
    int Count = 1;
    std::vector<Rect> Areas;
    Vector2 Inland{1, 1e9f};
    float Radius = 0.5f;
    int Clumps = 0;
    Vector2 Scale{0.85f, 1.15f};
    std::vector<Color> Colors;
    bool LinesShore = false;
    float Height = 0;
  };

  /// Where one model stands.
  struct Spot {
    size_t GroupIndex;
    Vector2 Position;
  };

  void Describe(Fields& fields) override;

  const std::vector<Spot>& Spots() const { return spots_; }

  Bounds WorldBounds() const override;
  void AddDrawCalls(DrawList& list) override;

 private:
  /// What stands in one square, so that cameras can leave out what they don't see.
  struct Tile {
    Owned<Mesh> Shape;
    std::vector<Bounds> Covers;  // around what is large enough to hide a unit
  };

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  uint32_t seed_ = 1;
  bool castsShadow_ = true;
  std::vector<Rect> keepClear_;
  std::vector<Vector2> clearing_;
  std::vector<Group> groups_;

  std::vector<Spot> spots_;
  std::vector<Tile> tiles_;
};

}  // namespace game
