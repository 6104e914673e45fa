#pragma once

#include "client/menus/alliance/alliance_displays.h"
#include "client/menus/alliance/alliance_screen.h"
#include "client/menus/alliance/member_list.h"

namespace game {

/// The profile of the alliance whose id opened it, with what the player can do there. The buttons send "Join", with the
/// alliance's id, "Leave", "Settings" and "Invite". If the alliance is gone, it sends "Gone" with the texts.
///
///     AllianceProfilePopup: {leaveButton: Leave, joinButton: Join, settingsButton: Settings, inviteButton: Invite}
class AllianceProfilePopup final : public BaseAllianceCompoundObjectDisplay, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  void Join();

 private:
  void OnStart() override;
  void OnAllianceInfoChanged() override { ShowButtons(); }
  void ShowButtons();

  Ref<SceneObject> leaveButton_;
  Ref<SceneObject> joinButton_;
  Ref<SceneObject> settingsButton_;
  Ref<SceneObject> inviteButton_;
  bool wasOwn_ = false;
};

/// Lets a leader who wants to leave choose who leads from then on. It sends "Continue" with a `NEW_LEADER_ID_DATA_KEY`.
///
///     AllianceAssignLeaderPopup: {memberListDisplay: Items}
class AllianceAssignLeaderPopup final : public BaseAllianceScreen {
 public:
  void Describe(Fields& fields) override;
  void AssignNewLeader(const AllianceMember& newLeader) const;

 private:
  void OnStart() override;
  void ShowMembers();

  Ref<AllianceMemberListDisplay> memberListDisplay_;
};

}  // namespace game
