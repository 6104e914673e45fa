// What the alliance screens leave to the flow.
#pragma once

#include <string>

#include "client/flow/flow_behaviour.h"
#include "client/player/flow_steps/server_step.h"
#include "engine/scene/scene_component.h"
#include "schemas/client/flow/alliances.pb.h"

namespace game {

class AllianceService;

// The ids that events carry.
inline constexpr DataKey<std::string> ALLIANCE_ID_DATA_KEY{"AllianceId"};
inline constexpr DataKey<std::string> PLAYER_ID_DATA_KEY{"PlayerId"};
inline constexpr DataKey<std::string> NEW_LEADER_ID_DATA_KEY{"NewLeaderId"};

/// Everything that the player may do to their membership and to other members: it asks whether they are sure, asks the
/// server, and tells how it went.
///
/// The inputs "Join" and "RejectInvitation" come with an `ALLIANCE_ID_DATA_KEY`, and "Kick", "Promote", "Demote",
/// "Invite" and "CancelInvitation" with a `PLAYER_ID_DATA_KEY`. "Leave" has none. A leader has to choose a successor
/// first: "AssignLeader" is to bring the input "LeaderAssigned" with a `NEW_LEADER_ID_DATA_KEY`. A member of an
/// alliance who joins another one leaves the first at the same time.
///
/// Besides the events of `ServerStep`, it sends "Joined", "Left", "Kicked", "MemberRoleChanged", "Invited",
/// "InvitationCancelled" or "InvitationRejected".
class AllianceActionsFlowBehaviour final : public FlowBehaviourOf<::AllianceActionsFlowBehaviour, ServerStep> {
 public:
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void Join(const std::string& allianceId);
  void Leave(const std::string& newLeaderId);
  void ChangeRole(const std::string& playerId, int step);

  std::string allianceToJoin_;  // after leaving the player's own
};

/// Leads to the player's alliance with "HasAlliance", or to those that they could join with "NoAlliance". What the next
/// screen shows is loaded by then. If that takes a while, a "Spinner" shows for at least a second.
class AllianceRoutingFlowBehaviour final : public FlowBehaviourOf<::AllianceRoutingFlowBehaviour> {
 public:
  static constexpr double MINIMUM_TIME_TO_SHOW_SPINNER = 1;

  bool SkipNodeFlowHistory() const override { return true; }
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Update(bool active) override;

 private:
  static bool IsReady(AllianceService& alliances);
  void SendDecision(const AllianceService& alliances);

  double waitingSince_ = -1;  // negative if it isn't
};

/// Lets notices of kicks and new roles show while its node is active.
class AllowAllianceNotificationsFlowBehavior final : public FlowBehaviourOf<::AllowAllianceNotificationsFlowBehavior> {
 public:
  void Initialize() override { Allow(true); }
  void Deactivate() override { Allow(false); }

 private:
  static void Allow(bool isAllowed);
};

/// Sends "AllianceNotification" with the texts of the next notice, one at a time. The popup needs an
/// `AllianceNotificationPopup`.
class AllianceNotificationsFlowBehavior final : public FlowBehaviourOf<::AllianceNotificationsFlowBehavior> {
 public:
  void Update(bool active) override;
};

/// Makes way for the next notice when its popup closes.
///
///     AllianceNotificationPopup:
class AllianceNotificationPopup final : public SceneComponent {
  void OnDisabled() override;
};

}  // namespace game
