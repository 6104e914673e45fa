// A band through a list of points.
//
//     LineRenderer:
//       material: effects/materials/ribbon.yaml
//       points: [[0, 0, 0], [0, 2, 5], [0, 0, 10]]   # in its object's space, unless `worldSpace: true`
//       startWidth: 0.2
//       endWidth: 0.2
//       color: ["#2F7DFF", "#2F7DFF00"]              # like the width, it changes evenly along the length
#pragma once

#include <span>
#include <vector>

#include "engine/effects/ribbon_renderer.h"

namespace game {

class LineRenderer final : public RibbonRenderer {
 public:
  void Describe(Fields& fields) override;

  const std::vector<Vector3>& Points() const { return points_; }
  void SetPoints(std::span<const Vector3> points);

  void AddDrawCalls(DrawList& list) override;

 private:
  void ListKnots(std::vector<Knot>* knots) const override;

  std::vector<Vector3> points_;
  bool isInWorldSpace_ = false;
  Matrix4 toWorld_{1};  // when it was last drawn
};

}  // namespace game
