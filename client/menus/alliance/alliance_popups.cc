#include "client/menus/alliance/alliance_popups.h"

#include "base/log.h"
#include "client/menus/alliance/alliance_click_handler.h"
#include "client/toolkit/popups/popup.h"
#include "engine/assets/codecs.h"

namespace game {

// ---- The profile of an alliance

void AllianceProfilePopup::Describe(Fields& fields) {
  BaseAllianceCompoundObjectDisplay::Describe(fields);
  fields.Add("leaveButton", leaveButton_);
  fields.Add("joinButton", joinButton_);
  fields.Add("settingsButton", settingsButton_);
  fields.Add("inviteButton", inviteButton_);
  fields.Add("Join", &AllianceProfilePopup::Join);
}

void AllianceProfilePopup::OnStart() {
  AllianceService& alliances = Services::Get<AllianceService>();
  const std::string allianceId = dataChannel_->Get(SHOWN_ALLIANCE_ID_DATA_KEY);
  alliances.RefreshAllianceInfo(allianceId, 60);
  ShowAlliance(allianceId);
  Follow<&AllianceProfilePopup::ShowButtons>(alliances.PlayerAllianceChanged,
                                             alliances.AlliancePlayerInvitationsChangedEvent);
}

void AllianceProfilePopup::ShowButtons() {
  const AllianceService& alliances = Services::Get<AllianceService>();
  const bool isOwn = data_ && data_->id() == alliances.PlayerAllianceID();
  const Shared<AllianceMember> player = isOwn ? alliances.PlayerMember() : nullptr;
  const AllianceMemberRole role = player ? player->role() : dtos::alliance::MEMBER;
  const bool isOpen = data_ && (data_->open() || alliances.HasInvitationToAlliance(data_->id()));
  leaveButton_->SetActive(isOwn);
  inviteButton_->SetActive(role >= dtos::alliance::CO_LEADER);
  settingsButton_->SetActive(role == dtos::alliance::LEADER);
  joinButton_->SetActive(!alliances.HasPlayerAlliance() && isOpen && data_->size() < alliances.Config()->maxmembers());

  // The last member has left. If that was the player, the flow goes on with "Left".
  wasOwn_ = wasOwn_ || isOwn;
  if (data_ && data_->size() == 0 && !wasOwn_) {
    SendEvent("Gone", {{Popup::TITLE_DATA_KEY, "Alliance/alliance_gone_title"},
                       {Popup::MESSAGE_DATA_KEY, "Alliance/alliance_gone_message"}});
  }
}

void AllianceProfilePopup::Join() {
  Log::Info("Join Alliance");
  SendEvent("Join", {{ALLIANCE_ID_DATA_KEY, data_->id()}});
}

// ---- The choice of a new leader

void AllianceAssignLeaderPopup::Describe(Fields& fields) { fields.Add("memberListDisplay", memberListDisplay_); }

void AllianceAssignLeaderPopup::OnStart() {
  Follow<&AllianceAssignLeaderPopup::ShowMembers>(Alliances().AllianceInfoUpdatedEvent);
}

void AllianceAssignLeaderPopup::ShowMembers() {
  const Shared<AllianceInfo> own = Alliances().GetPlayerAllianceInfo();
  std::vector<Shared<AllianceMember>> members = own ? Share(own->members()) : std::vector<Shared<AllianceMember>>();
  std::erase_if(members, [](const auto& member) { return member->role() == dtos::alliance::LEADER; });
  memberListDisplay_->SetData(MakeList(std::move(members)));
}

void AllianceAssignLeaderPopup::AssignNewLeader(const AllianceMember& newLeader) const {
  Log::Info("Assign new leader: {}", newLeader.id());
  SendEvent("Continue", {{NEW_LEADER_ID_DATA_KEY, newLeader.id()}});
}

}  // namespace game
