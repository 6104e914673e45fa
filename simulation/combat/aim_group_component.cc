#include "simulation/combat/aim_group_component.h"

#include <algorithm>

#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

void AimGroupComponent::StartAiming() {
  isFireing_ = false;
  isAiming_ = true;
  desiredTarget_.reset();
}

void AimGroupComponent::SetAim(const Fixed3& target) {
  if (!isAiming_) return;
  const Fixed3 center = GetCenter();
  Fixed3 offset = target - center;
  if (offset == Fixed3::Zero) offset = Fixed3::Forward;
  desiredTarget_ = center + Fixed3::ClampMagnitude(offset, MinDistance(), MaxDistance());
  for (ZozizEngineComponent* member : members_) member->Aim();
  Changed.Raise(this);
}

void AimGroupComponent::StopAiming() {
  isFireing_ = true;
  isAiming_ = false;
}

void AimGroupComponent::InitAimGroup(const Fixed3& target, Fixed remainingCooldown) {
  StartAiming();
  SetAim(target);
  remainingCooldown_ = remainingCooldown;
  StopAiming();
}

void AimGroupComponent::RegisterMember(ZozizEngineComponent* member) {
  members_.push_back(member);
  OnMembersChanged();
}

void AimGroupComponent::UnregisterMember(ZozizEngineComponent* member) {
  std::erase(members_, member);
  // A single remaining member stays. If the loop runs and removes all but one, it removes that one too.
  if (Size() > 1) {
    for (size_t i = Size(); i-- > 0;) {
      if (IsInRange(members_[i])) continue;
      members_[i]->ClearGroup();
      members_.erase(members_.begin() + static_cast<ptrdiff_t>(i));
    }
  }
  OnMembersChanged();
}

void AimGroupComponent::MergeInto(AimGroupComponent* other) {
  for (ZozizEngineComponent* member : members_) member->AssignGroup(other);
  members_.clear();
  Changed.Raise(this);
}

void AimGroupComponent::OnMembersChanged() {
  basePosition_ = GetCenter();
  SetPosition(Owner(), basePosition_);
  Changed.Raise(this);
}

Fixed3 AimGroupComponent::GetCenter() const {
  if (members_.empty()) return GetPosition(Owner());
  Fixed3 sum;
  for (const ZozizEngineComponent* member : members_) sum += member->Position();
  return sum / static_cast<int32_t>(Size());
}

Fixed AimGroupComponent::GetDistance(const Fixed3& point) const {
  Fixed nearest = Fixed::MaxValue;
  for (const ZozizEngineComponent* member : members_) {
    nearest = Fixed::Min(nearest, (member->Position() - point).Magnitude() - member->Radius());
  }
  return nearest;
}

bool AimGroupComponent::IsInRange(const ZozizEngineComponent* engine) const {
  if (!Config()) {
    throw std::logic_error("[AimGroupComponent] Can't check the range without a reference to the 'GameConfig'");
  }
  return std::any_of(members_.begin(), members_.end(), [&](const ZozizEngineComponent* member) {
    if (member == engine) return false;
    const Fixed distance = (member->Position() - engine->Position()).Magnitude();
    return distance - (member->Radius() + engine->Radius()) <= Config()->MaxPairDistance();
  });
}

bool AimGroupComponent::IsDamaging() const {
  return std::any_of(members_.begin(), members_.end(), [](const auto* member) { return member->IsDamaging(); });
}

bool AimGroupComponent::IsStunned() const {
  return std::any_of(members_.begin(), members_.end(),
                     [](const auto* member) { return game::IsStunned(member->Owner()); });
}

Fixed AimGroupComponent::TimeScale() const {
  Fixed slowest = 1;
  for (const ZozizEngineComponent* member : members_) slowest = Fixed::Min(slowest, GetTimeScale(member->Owner()));
  return slowest;
}

void AimGroupComponent::Update() {
  const Fixed now = Recorder()->CurrentTime();
  if (members_.empty()) {
    Recorder()->Record(now, [group = Owner()] { group->Dispose(); });
    return;
  }
  const Fixed deltaTime = (Recorder()->FrameEndTime() - now) * TimeScale();
  if (isFireing_ && remainingCooldown_ <= deltaTime) {
    Recorder()->Record(now + remainingCooldown_, [this] { Fire(); });
  }
  Recorder()->Record(Recorder()->FrameEndTime(), [this, deltaTime] { EndFrame(deltaTime); });
}

void AimGroupComponent::Fire() {
  if (desiredTarget_) {
    for (ZozizEngineComponent* member : members_) member->Fire(*desiredTarget_);
  }
  remainingCooldown_ = Cooldown();
  Changed.Raise(this);
}

// The cooldown is reduced by the whole frame, including the part before a volley. Volleys therefore come slightly
// faster than the cooldown says. Don't fix this: recorded matches depend on it.
void AimGroupComponent::EndFrame(Fixed deltaTime) {
  groupDamageMultiplier_ = 1 + (static_cast<int32_t>(Size()) - 1) * Config()->ZozizEngineGroupDamageBonus();
  remainingCooldown_ = IsStunned() ? Cooldown() : Fixed::Max(remainingCooldown_ - deltaTime, 0);
  Changed.Raise(this);
}

void AimGroupComponent::CopyRuntime(const AimGroupComponent& from) {
  for (const ZozizEngineComponent* member : from.members_) memberIDs_.push_back(member->Owner()->UID());
  basePosition_ = from.basePosition_;
  desiredTarget_ = from.desiredTarget_;
  remainingCooldown_ = from.remainingCooldown_;
  groupDamageMultiplier_ = from.groupDamageMultiplier_;
  isAiming_ = from.isAiming_;
  isFireing_ = from.isFireing_;
}

}  // namespace game
