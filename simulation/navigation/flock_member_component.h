#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

/// What game data calls a member of the crowd.
class IFlockMember {};

/// Makes a unit part of the crowd, in which units are circles that push each other apart.
class FlockMemberComponent final : public ComponentOf<FlockMemberComponent, core::FlockMemberComponent>,
                                   public IFlockMember,
                                   public INavigationInteractor,
                                   public IRandomizer {
 public:
  /// Who is in the air takes no part.
  bool Active() const;
  Fixed2 Position() const;
  Fixed Radius() const { return Stored().has_sradius() ? ToFixed(Stored().sradius()) : 1; }
  Fixed Weight() const { return Stored().has_sweight() ? ToFixed(Stored().sweight()) : 1; }

  /// All pushes since the unit last gave way.
  const Fixed2& Force() const { return force_; }
  void Push(const Fixed2& additionalForce) { force_ += additionalForce; }
  /// Gives way to the pushes, if they are strong enough together.
  void Apply();

  void RegisterNavigationSystem(NavigationSystem* navigation) override { navigation_ = navigation; }

 private:
  void GiveWay();

  NavigationSystem* navigation_ = nullptr;
  Fixed2 force_;
};

}  // namespace game
