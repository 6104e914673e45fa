#include "client/player/alliances/alliance_steps.h"

#include <fmt/format.h>

#include <utility>

#include "base/log.h"
#include "client/player/alliances/alliance_service.h"
#include "client/toolkit/popups/popup.h"

namespace game {
namespace {

AllianceService& Alliances() { return Services::Get<AllianceService>(); }

std::string GetRoleTerm(int role) {
  return AllianceService::GetRoleLocalizationTerm(static_cast<AllianceMemberRole>(role));
}

/// `texts` is the middle part of the question's terms, and `failure` that of the error's.
ServerAction MakeAction(const std::string& texts, std::vector<LocalizedString::Variable> variables,
                        const std::string& failure, const std::string& doneEvent,
                        std::function<void(ServerRequest&)> ask) {
  const auto getFailure = [failure](const ServerRequest& request) {
    const bool isRefused = request.Answer<google::protobuf::Message>() != nullptr;
    return isRefused ? fmt::format("Alliance/alliance_{}_failed_description", failure) : "";
  };
  return {.QuestionTitle = fmt::format("popup_alliance_{}_title", texts),
          .QuestionMessage = fmt::format("popup_alliance_{}_message", texts),
          .Variables = std::move(variables),
          .Ask = std::move(ask),
          .GetFailure = getFailure,
          .FailureTitle = "Alliance/alliance_operation_failed_title",
          .DoneEvent = doneEvent};
}

ServerAction MakeJoin(const std::string& allianceId) {
  return MakeAction("join", {{"ALLIANCE", Alliances().GetAllianceName(allianceId)}}, "join", "Joined",
                    [allianceId](ServerRequest& request) { Alliances().JoinAlliance(allianceId, &request); });
}

}  // namespace

// ---- Actions

void AllianceActionsFlowBehaviour::ReceiveInput(const std::string& input, const EventData& data) {
  const std::string allianceId = data->Get(ALLIANCE_ID_DATA_KEY);
  const std::string playerId = data->Get(PLAYER_ID_DATA_KEY);
  const std::vector<LocalizedString::Variable> player = {{"PLAYER", Alliances().GetPlayerName(playerId)}};
  if (input == "Join") {
    Join(allianceId);
  } else if (input == "Leave") {
    allianceToJoin_.clear();
    Leave("");
  } else if (input == "LeaderAssigned") {
    Leave(data->Get(NEW_LEADER_ID_DATA_KEY));
  } else if (input == "Kick") {
    Start(MakeAction("kick", player, "kick", "Kicked", [playerId](ServerRequest& request) {
      // They may have left meanwhile.
      const Shared<AllianceMember> member = Alliances().FindOwnMember(playerId);
      if (!member) return;
      Log::Info("Kick player {}", playerId);
      Alliances().KickMember(*member, &request);
    }));
  } else if (input == "Promote") {
    ChangeRole(playerId, 1);
  } else if (input == "Demote") {
    ChangeRole(playerId, -1);
  } else if (input == "Invite") {
    Start(MakeAction("invite", player, "invite", "Invited",
                     [playerId](ServerRequest& request) { Alliances().Invite(playerId, &request); }));
  } else if (input == "CancelInvitation") {
    Start(MakeAction("cancelinvite", player, "cancel_invitation", "InvitationCancelled",
                     [playerId](ServerRequest& request) { Alliances().CancelInvitation(playerId, &request); }));
  } else if (input == "RejectInvitation") {
    Start(MakeAction("rejectinvite", {{"ALLIANCE", Alliances().GetAllianceName(allianceId)}}, "", "InvitationRejected",
                     [allianceId](ServerRequest& request) { Alliances().RejectInvitation(allianceId, &request); }));
  } else {
    ServerStep::ReceiveInput(input, data);
  }
}

void AllianceActionsFlowBehaviour::Join(const std::string& allianceId) {
  allianceToJoin_ = allianceId;
  if (Alliances().HasPlayerAlliance()) return Leave("");
  Start(MakeJoin(allianceId));
}

void AllianceActionsFlowBehaviour::Leave(const std::string& newLeaderId) {
  const Shared<AllianceMember> player = Alliances().PlayerMember();
  const bool isLeader = player && player->role() == dtos::alliance::LEADER;
  const bool isLast = isLeader && Alliances().GetPlayerAllianceInfo()->size() <= 1;
  if (isLeader && newLeaderId.empty() && !isLast) return SendEvent("AssignLeader");
  const bool joins = !allianceToJoin_.empty();
  const std::string texts = !newLeaderId.empty() ? "leaderleave" : isLast && !joins ? "lastleave" : "leave";
  ServerAction leave = MakeAction(texts + (joins ? "join" : ""),
                                  {{"PLAYER", Alliances().GetPlayerName(newLeaderId)},
                                   {"ALLIANCE", Alliances().GetAllianceName(Alliances().PlayerAllianceID())},
                                   {"ALLIANCE2", Alliances().GetAllianceName(allianceToJoin_)}},
                                  "leave", "Left", [newLeaderId](ServerRequest& request) {
                                    Log::Info("Leave alliance");
                                    Alliances().LeaveAlliance(newLeaderId, &request);
                                  });
  if (joins) {
    leave.Next = [this] {
      ServerAction join = MakeJoin(allianceToJoin_);
      join.QuestionTitle.clear();  // the player has agreed to both
      Start(std::move(join));
    };
  }
  Start(std::move(leave));
}

void AllianceActionsFlowBehaviour::ChangeRole(const std::string& playerId, int step) {
  const Shared<AllianceMember> member = Alliances().FindOwnMember(playerId);
  if (!member) return;
  Start(MakeAction(
      step > 0 ? "promote" : "demote",
      {{"PLAYER", Alliances().GetPlayerName(playerId)}, {"ROLE", GetRoleTerm(member->role() + step), true}},
      "role_change", "MemberRoleChanged", [member, step](ServerRequest& request) {
        // With the role that the player was asked about. If it has changed, the server refuses.
        step > 0 ? Alliances().PromoteMember(*member, &request) : Alliances().DemoteMember(*member, &request);
      }));
}

// ---- Routing

void AllianceRoutingFlowBehaviour::ReceiveInput(const std::string&, const EventData&) {
  AllianceService& alliances = Alliances();
  alliances.RefreshPlayerAllianceInfo();
  if (!alliances.HasPlayerAlliance() && !alliances.HasRecommendedAlliance() && !alliances.IsSearchingForAlliances()) {
    alliances.RequestRecommendedAlliance();
  }
  if (IsReady(alliances)) return SendDecision(alliances);
  waitingSince_ = Time().RealTime();
  SendEvent(ServerStep::SPINNER_EVENT, {{SpinnerPopup::REASON_FOR_LOADING_DATA_KEY, "Alliance/alliance_loading"}});
}

bool AllianceRoutingFlowBehaviour::IsReady(AllianceService& alliances) {
  if (alliances.HasPlayerAlliance()) return alliances.HasFullPlayerAllianceInfo();
  return !alliances.IsSearchingForAlliances();
}

void AllianceRoutingFlowBehaviour::Update(bool) {
  if (waitingSince_ < 0 || Time().RealTime() - waitingSince_ <= MINIMUM_TIME_TO_SHOW_SPINNER) return;
  if (!IsReady(Alliances())) return;
  waitingSince_ = -1;
  SendEvent(ServerStep::SPINNER_CLOSE_EVENT);
  if (IsAlive()) SendDecision(Alliances());
}

void AllianceRoutingFlowBehaviour::SendDecision(const AllianceService& alliances) {
  SendEvent(alliances.HasPlayerAlliance() ? "HasAlliance" : "NoAlliance");
}

// ---- Notices

void AllowAllianceNotificationsFlowBehavior::Allow(bool isAllowed) { Alliances().NotificationsAllowed = isAllowed; }

void AllianceNotificationsFlowBehavior::Update(bool) {
  AllianceService& alliances = Alliances();
  if (!alliances.CanShowNewNotification()) return;
  const AllianceNotice notice = *alliances.DequeueNotificationMessage();
  std::string message = "popup_alliance_rolechanged_notification_message";
  std::vector<LocalizedString::Variable> variables;
  if (const auto* kick = std::get_if<dtos::alliance::AllianceInformKicked>(&notice)) {
    const bool isOwn = kick->targetplayerid() == alliances.LocalPlayerId();
    message = isOwn ? "popup_alliance_kicked_you_notification_message" : "popup_alliance_kicked_notification_message";
    variables = {{"PLAYER", alliances.GetPlayerName(kick->targetplayerid())}};
  } else {
    const auto& change = std::get<dtos::alliance::AllianceInformRoleChanged>(notice);
    variables = {{"ROLE", GetRoleTerm(change.newrole()), true}};
  }
  alliances.ShowingNotification = true;
  SendEvent("AllianceNotification", {{Popup::TITLE_DATA_KEY, "popup_alliance_notification_title"},
                                     {Popup::MESSAGE_DATA_KEY, message},
                                     {Popup::MESSAGE_VARIABLES_DATA_KEY, variables}});
}

void AllianceNotificationPopup::OnDisabled() {
  if (const Ref<AllianceService> alliances = Services::Find<AllianceService>()) alliances->ShowingNotification = false;
}

}  // namespace game
