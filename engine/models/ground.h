// Level land at y = 0 with roads, and the water around it. Points are x and z, and all bends are rounded.
//
//     Ground:
//       size: 112                  # the side of the painted square around the object; its rim is stretched outwards
//       resolution: 2048           # of the painting
//       shore: [[0, 37], [30, 10], [25, -25], [-25, -25], [-30, 10]]    # without one, all is land
//       waterLevel: -2.6
//       roads:
//       - {path: [[0, -40], [1, 0], [0, 35]], width: 5}
//       - {path: [[0, 17]], width: 11, paved: true}                     # a single point makes a round place
//       colors: {_DarkGrass: "#5C9C50"}                                 # see shaders/ground{,_paint}.shader
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/graphics/draw_list.h"
#include "engine/math/rect.h"
#include "engine/models/ground_plan.h"

namespace game {

/// It is painted into textures when it is first really drawn, and costs little from then on. The shadows of scenery
/// on its layer are painted too, and again around scenery that is enabled or disabled, or when the sun moves.
class Ground final : public Drawable {
 public:
  void Describe(Fields& fields) override;

  float Size() const { return size_; }
  /// Only those that it changes.
  const Properties& Colors() const { return colors_; }
  /// With rounded bends, as it is painted.
  const GroundPlan& Plan() const;
  /// Has the shadows painted again before it is next drawn. That is needed after scenery has moved.
  void RepaintShadows() { shadowsShow_.reset(); }

  /// Paints a small part of it ahead of its drawing, which then goes faster. Returns false if nothing was left.
  bool PaintNextPart();

  void AddDrawCalls(DrawList& list) override;

 private:
  struct ShadowCause {
    bool operator==(const ShadowCause&) const = default;

    uint32_t SceneryVersion;
    Vector3 SunDirection;
  };

  void OnCreated() override;

  void MakeMeshes();
  Picture MeasureDistances() const;
  /// Another share of the painting.
  void PaintColors(float share);
  /// The part of the painted square whose shadows are out of date, in its own x and z.
  Rect FindOutdatedShadows(const ShadowCause& cause) const;
  /// Notes what has to be painted, in so many parts along each side.
  void FollowShadows(int parts);
  void PaintShadows(const Rect& area);

  GroundPlan written_;
  float size_ = 112;
  int resolution_ = 2048;
  float waterLevel_ = -2.6f;
  Properties colors_;

  mutable std::optional<GroundPlan> plan_;
  Owned<Mesh> land_;
  Owned<Mesh> water_;
  Owned<Material> material_;
  Properties waterValues_;
  Owned<Texture> distances_;  // only until it is painted
  Owned<RenderTarget> painting_;
  float paintedShare_ = 0;
  Owned<RenderTarget> shaded_;              // the same with its shadows, so that the land needs no other texture
  std::optional<ShadowCause> shadowsShow_;  // once those that wait are painted
  std::vector<Rect> waitingShadows_;
};

}  // namespace game
