#pragma once

#include <deque>
#include <optional>
#include <string>

#include "client/player/alliances/alliance_directory.h"

namespace game {

/// Founding, joining, leaving and running the player's alliance. The outcome of a request comes as a signal, and an
/// answer that arrives twice raises it twice.
class AllianceMembership {
 public:
  explicit AllianceMembership(AllianceDirectory* directory);

  // ---- Requests. To wait for one, pass a `ServerRequest`. If it has an answer afterwards, the server has refused.

  void CreateAlliance(const std::string& allianceName, const std::string& description, const std::string& location,
                      int32_t requiredScore, bool open, const std::string& badgeId, ServerRequest* request = nullptr);
  /// An alliance can't change its name.
  void ChangeSettings(const std::string& description, const std::string& location, int32_t requiredScore, bool open,
                      const std::string& badgeId, ServerRequest* request = nullptr);
  void JoinAlliance(const std::string& allianceId, ServerRequest* request = nullptr);
  /// A leader with other members names one of them.
  void LeaveAlliance(const std::string& newLeader = "", ServerRequest* request = nullptr);
  void KickMember(const AllianceMember& member, ServerRequest* request = nullptr);
  void PromoteMember(const AllianceMember& member, ServerRequest* request = nullptr) {
    SendRoleChange(msgtypes::AlliancePromoteMember, member, request);
  }
  void DemoteMember(const AllianceMember& member, ServerRequest* request = nullptr) {
    SendRoleChange(msgtypes::AllianceDemoteMember, member, request);
  }

  // ---- Outcomes. Without success, nothing has changed.

  Signal<bool /*success*/, const std::string& /*allianceId*/> AllianceCreatedEvent;
  Signal<bool /*success*/, const std::string& /*allianceId*/> AllianceSettingsChangedEvent;
  Signal<bool /*success*/, const std::string& /*allianceId*/> AllianceJoinedEvent;
  Signal<bool /*success*/, const std::string& /*allianceId*/> AllianceLeftEvent;
  Signal<bool /*success*/, const std::string& /*memberId*/> AllianceMemberKickedEvent;
  Signal<bool /*success*/, const std::string& /*memberId*/, AllianceMemberRole> AllianceMemberRoleChangedEvent;

  // ---- What others did

  Signal<const std::string& /*memberId*/> AllianceMemberLeftEvent;
  /// It may be the player themselves.
  Signal<const std::string& /*memberId*/> AllianceInformKickedEvent;
  Signal<const std::string& /*memberId*/, AllianceMemberRole> AllianceInformRoleChangedEvent;

  // ---- Notices, which the menus show one at a time

  bool NotificationsAllowed = false;
  bool ShowingNotification = false;
  /// Whether the next notice can be shown now. It may have to wait for the name of its player.
  bool CanShowNewNotification();
  std::optional<AllianceNotice> DequeueNotificationMessage();

 protected:
  void OnCreated(const dtos::alliance::AllianceCreated& created);
  void OnCreateFailed(const dtos::alliance::AllianceCreateFailed&);
  void OnSettingsChanged(const dtos::alliance::AllianceSettingsChanged& changed);
  void OnSettingsChangeFailed(const dtos::alliance::AllianceChangeSettingsFailed&);
  void OnJoined(const dtos::alliance::AllianceJoined& joined);
  void OnJoinFailed(const dtos::alliance::AllianceJoinFailed&);
  void OnMemberLeft(const dtos::alliance::AllianceMemberLeft& left);
  void OnLeaveFailed(const dtos::alliance::AllianceLeaveFailed&);
  void OnMemberKicked(const dtos::alliance::AllianceMemberKicked& kicked);
  void OnMemberKickFailed(const dtos::alliance::AllianceMemberKickFailed& failed);
  void OnMemberRoleChanged(const dtos::alliance::AllianceMemberRoleChanged& changed);
  void OnMemberRoleChangeFailed(const dtos::alliance::AllianceMemberRoleChangeFailed& failed);
  void OnInformKicked(const dtos::alliance::AllianceInformKicked& notice);
  void OnInformRoleChanged(const dtos::alliance::AllianceInformRoleChanged& notice);

 private:
  void SendRoleChange(msgtypes::MsgType kind, const AllianceMember& member, ServerRequest* request);
  void Enqueue(AllianceNotice notice);

  AllianceDirectory* directory_;
  std::deque<AllianceNotice> queuedNotificationMessages_;
  std::string allianceToJoin_;  // of the latest request
};

}  // namespace game
