#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schemas/weapons.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

class ZozizEngineComponent;

/// Siege engines that their player aims together. They fire from the end of one aiming to the start of the next.
///
/// The engines find their groups themselves. A group stands in the middle of its members, and ends with the last.
class AimGroupComponent final : public ComponentOf<AimGroupComponent, core::AimGroupComponent>,
                                public IConfigObserver,
                                public IObservable,
                                public IRecordable,
                                public IViewComponent {
 public:
  static bool ArePairable(const core::AimGroupComponent& a, const core::AimGroupComponent& b) {
    return (a.sgroupmask() & b.sgroupmask()) != 0;
  }

  /// Not quite zero if it is missing, but a stored zero stays zero.
  Fixed Cooldown() const { return Stored().has_scooldown() ? ToFixed(Stored().scooldown()) : Fixed::SmallNumber; }

  // How far from the group it can aim.
  Fixed MinDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smindistance())); }
  Fixed MaxDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smaxdistance())); }

  bool Aiming() const { return isAiming_; }
  bool Fireing() const { return isFireing_; }
  const std::optional<Fixed3>& DesiredTarget() const { return desiredTarget_; }
  Fixed RemainingCooldown() const { return remainingCooldown_; }
  /// Of every shot. Zero until the end of the group's first frame.
  Fixed GroupDamageMultiplier() const { return groupDamageMultiplier_; }

  void StartAiming();
  /// Takes the nearest point that the group can aim at. Does nothing unless the group is aiming.
  void SetAim(const Fixed3& target);
  void StopAiming();
  /// Goes on firing in place of a group that had this target.
  void InitAimGroup(const Fixed3& target, Fixed remainingCooldown);

  void RegisterMember(ZozizEngineComponent* member);
  /// Also lets go of those that have no neighbour any more.
  void UnregisterMember(ZozizEngineComponent* member);
  /// Leaves this group empty.
  void MergeInto(AimGroupComponent* other);

  size_t Size() const { return members_.size(); }
  /// Only a clone has them: it doesn't know the members themselves.
  const std::vector<std::string>& MemberIDs() const { return memberIDs_; }
  /// The center when the members last changed.
  const Fixed3& BasePosition() const { return basePosition_; }
  Fixed3 GetCenter() const;
  /// From the edge of the nearest member.
  Fixed GetDistance(const Fixed3& point) const;
  /// Whether the engine is near enough to another one of the group.
  bool IsInRange(const ZozizEngineComponent* engine) const;

  // What one member does or suffers goes for all.
  bool IsDamaging() const;
  bool IsStunned() const;
  Fixed TimeScale() const;  // at most 1

  void Update() override;

 private:
  void OnMembersChanged();
  void Fire();
  void EndFrame(Fixed deltaTime);

  void CopyRuntime(const AimGroupComponent& from) override;

  std::vector<ZozizEngineComponent*> members_;
  std::vector<std::string> memberIDs_;
  Fixed3 basePosition_;
  std::optional<Fixed3> desiredTarget_;
  Fixed remainingCooldown_, groupDamageMultiplier_;
  bool isAiming_ = false;
  bool isFireing_ = false;
};

}  // namespace game
