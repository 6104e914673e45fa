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

/// A group of siege engines that the player aims together. They fire continuously from StopAiming until the next
/// StartAiming.
///
/// Engines join and create groups themselves. A group is positioned at the centre of its members, and is disposed when
/// it has no members left.
class AimGroupComponent final : public ComponentOf<AimGroupComponent, core::AimGroupComponent>,
                                public IConfigObserver,
                                public IObservable,
                                public IRecordable,
                                public IViewComponent {
 public:
  static bool ArePairable(const core::AimGroupComponent& a, const core::AimGroupComponent& b) {
    return (a.sgroupmask() & b.sgroupmask()) != 0;
  }

  /// Defaults to SmallNumber if the field is missing. A stored zero stays zero.
  Fixed Cooldown() const { return Stored().has_scooldown() ? ToFixed(Stored().scooldown()) : Fixed::SmallNumber; }

  // The range of distances from the group's centre at which it can aim.
  Fixed MinDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smindistance())); }
  Fixed MaxDistance() const { return Fixed::Max(Fixed::SmallNumber, ToFixed(Stored().smaxdistance())); }

  bool Aiming() const { return isAiming_; }
  bool Fireing() const { return isFireing_; }
  const std::optional<Fixed3>& DesiredTarget() const { return desiredTarget_; }
  Fixed RemainingCooldown() const { return remainingCooldown_; }
  /// Applies to every shot. Zero until the end of the group's first frame.
  Fixed GroupDamageMultiplier() const { return groupDamageMultiplier_; }

  void StartAiming();
  /// Aims at the target, clamped to the group's range. Does nothing unless the group is aiming.
  void SetAim(const Fixed3& target);
  void StopAiming();
  /// Takes over another group's target and cooldown, and starts firing.
  void InitAimGroup(const Fixed3& target, Fixed remainingCooldown);

  void RegisterMember(ZozizEngineComponent* member);
  /// Also removes members that are no longer in range of any other member.
  void UnregisterMember(ZozizEngineComponent* member);
  /// Moves all members to the other group.
  void MergeInto(AimGroupComponent* other);

  size_t Size() const { return members_.size(); }
  /// Filled only in clones, which have no pointers to the members.
  const std::vector<std::string>& MemberIDs() const { return memberIDs_; }
  /// The centre at the time when the members last changed.
  const Fixed3& BasePosition() const { return basePosition_; }
  Fixed3 GetCenter() const;
  /// The distance from the point to the edge of the nearest member.
  Fixed GetDistance(const Fixed3& point) const;
  /// Whether the engine is within pairing distance of another member.
  bool IsInRange(const ZozizEngineComponent* engine) const;

  // These apply to the whole group if they apply to any member.
  bool IsDamaging() const;
  bool IsStunned() const;
  Fixed TimeScale() const;  // that of the slowest member, at most 1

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
