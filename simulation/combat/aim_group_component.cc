#include "simulation/combat/aim_group_component.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

void AimGroupComponent::StartAiming() {
  isFireing_ = false;
  isAiming_ = true;
  desiredTarget_.reset();
}

void AimGroupComponent::SetAim(const Fixed3& target) {
  if (!isAiming_) return;
  const Fixed3 center = GetPosition(Owner());
  Fixed3 offset = target - center;
  if (offset == Fixed3::Zero) offset = Fixed3::Forward;
  desiredTarget_ = center + Fixed3::ClampMagnitude(offset, MinDistance(), MaxDistance());
  Changed.Raise(this);
}

void AimGroupComponent::StopAiming() {
  isFireing_ = true;
  isAiming_ = false;
}

void AimGroupComponent::CopyRuntime(const AimGroupComponent& from) {
  isAiming_ = from.isAiming_;
  isFireing_ = from.isFireing_;
  desiredTarget_ = from.desiredTarget_;
}

}  // namespace game
