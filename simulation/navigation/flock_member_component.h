#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Makes a unit part of the crowd, in which units are circles that push each other apart.
class FlockMemberComponent final : public ComponentOf<FlockMemberComponent, core::FlockMemberComponent> {
 public:
  Fixed Radius() const { return Stored().has_sradius() ? ToFixed(Stored().sradius()) : 1; }
  Fixed Weight() const { return Stored().has_sweight() ? ToFixed(Stored().sweight()) : 1; }

  /// All pushes since the unit last gave way.
  const Fixed2& Force() const { return force_; }
  void Push(const Fixed2& additionalForce) { force_ += additionalForce; }

 private:
  Fixed2 force_;
};

}  // namespace game
