#pragma once

#include <optional>

#include "schemas/weapons.pb.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Siege engines that their player aims together. They fire from the end of one aiming to the start of the next.
class AimGroupComponent final : public ComponentOf<AimGroupComponent, core::AimGroupComponent>,
                                public IObservable,
                                public IViewComponent {
 public:
  /// Not quite zero if it is missing, but a stored zero stays zero.
  Fixed Cooldown() const { return Stored().has_scooldown() ? ToFixed(Stored().scooldown()) : Fixed::SmallNumber; }

  // How far from the group it can aim.
  Fixed MinDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smindistance())); }
  Fixed MaxDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smaxdistance())); }

  bool Aiming() const { return isAiming_; }
  bool Fireing() const { return isFireing_; }
  const std::optional<Fixed3>& DesiredTarget() const { return desiredTarget_; }

  void StartAiming();
  /// Takes the nearest point that the group can aim at. Does nothing unless the group is aiming.
  void SetAim(const Fixed3& target);
  void StopAiming();

 private:
  void CopyRuntime(const AimGroupComponent& from) override;

  bool isAiming_ = false;
  bool isFireing_ = false;
  std::optional<Fixed3> desiredTarget_;
};

}  // namespace game
