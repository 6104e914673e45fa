#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

class TransformComponent;

/// Marks flock members, so that game data can refer to them.
class IFlockMember {};

/// Makes a unit part of the crowd, in which units are circles that push each other apart.
class FlockMemberComponent final : public ComponentOf<FlockMemberComponent, core::FlockMemberComponent>,
                                   public IFlockMember,
                                   public INavigationInteractor,
                                   public IRandomizer {
 public:
  /// False while the unit is in the air: it then neither pushes nor is pushed.
  bool Active() const;
  Fixed2 Position() const;
  Fixed Radius() const { return Stored().has_sradius() ? ToFixed(Stored().sradius()) : 1; }
  Fixed Weight() const { return Stored().has_sweight() ? ToFixed(Stored().sweight()) : 1; }

  /// The sum of all pushes since the last Apply.
  const Fixed2& Force() const { return force_; }
  void Push(const Fixed2& additionalForce) { force_ += additionalForce; }
  /// Moves the unit by the accumulated force if that is strong enough, then resets the force.
  void Apply();

  void RegisterNavigationSystem(NavigationSystem* navigation) override;

 private:
  Fixed3 GetPlace() const;
  void GiveWay();

  NavigationSystem* navigation_ = nullptr;
  const TransformComponent* transform_ = nullptr;  // null if the unit had none yet when it joined the match
  Fixed2 force_;
};

}  // namespace game
