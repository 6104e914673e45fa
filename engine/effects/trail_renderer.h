// A band that follows its object, and shows where that has been. It starts at the object and ends at its oldest point.
//
//     TrailRenderer:
//       material: effects/materials/ribbon.yaml
//       time: 0.5                         # seconds for which a point stays
//       minDistance: 0.2                  # between points
//       startWidth: 0.6
//       endWidth: 0
//       color: ["#FFD84A", "#F5901A00"]   # like the width, it changes with a point's age
#pragma once

#include <vector>

#include "engine/effects/ribbon_renderer.h"

namespace game {

/// It begins where its object is in its first frame, so the object can still be placed after it was made or enabled.
class TrailRenderer final : public RibbonRenderer {
 public:
  void Describe(Fields& fields) override;

  float Lifetime() const { return lifetime_; }
  void SetLifetime(float seconds) { lifetime_ = seconds; }
  float MinDistance() const { return minDistance_; }
  void SetMinDistance(float distance) { minDistance_ = distance; }
  /// Forgets where it has been, as after a jump. Disabling it does the same.
  void Clear();

  void AddDrawCalls(DrawList& list) override;

 private:
  struct Footprint {
    Vector3 Position;
    double Time;
  };

  void OnDisabled() override;
  void OnLateFrame() override { Follow(); }
  void ListKnots(std::vector<Knot>* knots) const override;

  void Follow();
  void ForgetBefore(double time);

  float lifetime_ = 0.5f;
  float minDistance_ = 0.2f;
  std::vector<Footprint> path_;  // oldest first
};

}  // namespace game
