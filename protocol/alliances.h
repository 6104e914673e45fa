#pragma once

#include <deque>
#include <string_view>
#include <utility>

#include "base/event.h"
#include "schemas/protocol/alliance.pb.h"

namespace game {

class AllianceMember {
 public:
  explicit AllianceMember(dtos::alliance::AllianceMember* stored) : stored_(stored) {}

  const dtos::alliance::AllianceMember& Stored() const { return *stored_; }

  Event<> OnRoleChangedEvent;  // raised even if the role is unchanged

  void ChangeRole(dtos::alliance::AllianceMemberRole newRole) {
    stored_->set_role(newRole);
    OnRoleChangedEvent.Raise();
  }

 private:
  dtos::alliance::AllianceMember* stored_;
};

/// The client's copy of an alliance's data.
class AllianceInfo {
 public:
  explicit AllianceInfo(dtos::alliance::AllianceInfo stored);
  AllianceInfo(const AllianceInfo&) = delete;
  AllianceInfo& operator=(const AllianceInfo&) = delete;

  const dtos::alliance::AllianceInfo& Stored() const { return stored_; }

  /// Returns null if the player isn't a member.
  AllianceMember* FindMember(std::string_view playerId);

 private:
  dtos::alliance::AllianceInfo stored_;
  std::deque<AllianceMember> members_;
};

}  // namespace game
