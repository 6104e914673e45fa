#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/animation/color_gradient.h"
#include "engine/effects/effect_renderer.h"

namespace game {

/// The base of lines and trails: a band through points that turns its face to the camera. Its texture's u runs from 0
/// at the start to 1 at the end, and v across. Widths are in the world's units, and don't scale with the object.
class RibbonRenderer : public EffectRenderer {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { MarkChanged(); }

  float StartWidth() const { return startWidth_; }
  float EndWidth() const { return endWidth_; }
  void SetWidths(float start, float end);
  /// From the start to the end. It is read at the points, and blends straight between them.
  const ColorGradient& Colors() const { return colors_; }
  void SetColors(const ColorGradient& colors);

  void AddDrawCalls(DrawList& list) override;

 protected:
  struct Knot {
    Vector3 Position;  // in the world
    float Along;       // from 0 at the start to 1 at the end
  };

  /// Appends its points, from the start to the end. It is called again only after `MarkChanged`.
  virtual void ListKnots(std::vector<Knot>* knots) const = 0;
  void MarkChanged() { isChanged_ = true; }

 private:
  /// The camera's position with w = 1, or its backward axis with w = 0 if it has no perspective.
  using Viewpoint = Vector4;

  void RefreshKnots();
  void BuildMesh(Viewpoint viewpoint);
  /// The direction across the segment that starts at a knot, or zero if the camera looks along that segment.
  Vector3 GetSide(size_t segment, Viewpoint viewpoint) const;

  float startWidth_ = 0.2f;
  float endWidth_ = 0.2f;
  ColorGradient colors_;

  bool isChanged_ = true;
  std::vector<Knot> knots_;
  Bounds bounds_;
  std::optional<Viewpoint> builtFor_;
};

}  // namespace game
