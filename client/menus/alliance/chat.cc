#include "client/menus/alliance/chat.h"

#include "base/log.h"
#include "client/connection/server_clock.h"
#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/member_list.h"
#include "client/menus/widgets/keyboard_room.h"
#include "client/toolkit/popups/alert_manager.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/animation/tiny_tween.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_group.h"
#include "engine/text/label.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/scroll_view.h"
#include "protocol/player_names.h"

namespace game {

using dtos::alliancemessaging::CommsFeedMsg;

// ---- One entry

void AllianceChatEntryDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("bubble", bubble_);
  fields.Add("localPlayerColor", localPlayerColor_);
  fields.Add("otherPlayerColor", otherPlayerColor_);
  fields.Add("writer", writer_);
  fields.Add("role", role_);
  fields.Add("message", message_);
  fields.Add("chatTimestamp", chatTimestamp_);
  fields.Add("notice", notice_);
  fields.Add("noticeText", noticeText_);
  fields.Add("noticeTimestamp", noticeTimestamp_);
  fields.Add("ShowPlayer", &AllianceChatEntryDisplay::ShowPlayer);
}

bool AllianceChatEntryDisplay::IsChat() const { return data_->type() == dtos::alliancemessaging::CHAT; }

void AllianceChatEntryDisplay::OnDataChanged() {
  bubble_->Owner().SetActive(IsChat());
  notice_->SetActive(!IsChat());
  const UtcTime time = FromEpochSeconds(static_cast<double>(data_->utcepoch()));
  const UtcTime timeOnDevice = time - App::Current().Global<ServerClock>().Ahead;
  (IsChat() ? chatTimestamp_ : noticeTimestamp_)->SetData(timeOnDevice);
  if (IsChat()) message_->SetText(data_->chatdata().msg());
  ShowPlayers();
}

void AllianceChatEntryDisplay::Appear() {
  RectTransform& shown = GetRectTransform(IsChat() ? *bubble_ : *notice_->GetComponent<Image>());
  const bool isOwn = data_->playerid() == Services::Get<AllianceService>().LocalPlayerId();
  shown.SetPivot({!IsChat() ? 0.5f : isOwn ? 1 : 0, 0});
  Start(TinyTween::Tween(
      0.2f, [&shown](float t) { shown.SetLocalScale(Vector3(0.6f + 0.4f * t)); }, TinyTween::EaseOut));
}

void AllianceChatEntryDisplay::ShowPlayers() { IsChat() ? ShowWriter() : ShowNotice(); }

void AllianceChatEntryDisplay::ShowWriter() {
  const auto& alliances = Services::Get<AllianceService>();
  const bool isOwn = data_->playerid() == alliances.LocalPlayerId();
  GetComponent<LayoutGroup>()->SetAlignment(isOwn ? LayoutGroup::Alignment::Right : LayoutGroup::Alignment::Left);
  bubble_->SetColor(isOwn ? localPlayerColor_ : otherPlayerColor_);
  writer_->SetText(isOwn ? ToString({"Alliance/alliance_chat_you"}) : alliances.GetPlayerName(data_->playerid()));
  const Shared<AllianceMember> member = alliances.FindOwnMember(data_->playerid());
  role_->Owner().SetActive(member != nullptr);
  if (member) role_->SetData(member->role());
}

void AllianceChatEntryDisplay::ShowNotice() {
  const auto& alliances = Services::Get<AllianceService>();
  std::vector<LocalizedString::Variable> variables;
  switch (data_->type()) {
    case dtos::alliancemessaging::JOIN_ALLIANCE:
    case dtos::alliancemessaging::LEAVE_ALLIANCE:
      variables = {{"PLAYER", alliances.GetPlayerName(data_->playerid())}};
      break;
    case dtos::alliancemessaging::KICK_MEMBER:
      variables = {{"PLAYER", alliances.GetPlayerName(data_->kickdata().targetplayer())}};
      break;
    case dtos::alliancemessaging::ROLE_CHANGE: {
      const auto role = static_cast<AllianceMemberRole>(data_->rolechange().newrole());
      variables = {{"PLAYER", alliances.GetPlayerName(data_->rolechange().targetplayer())},
                   {"ROLE", AllianceService::GetRoleLocalizationTerm(role), true}};
      break;
    }
    default:
      Owner().SetActive(false);
      return Log::Error("[AllianceChatEntryDisplay] CommsFeedMsg.Type {} is out of range", data_->type());
  }
  variables.emplace_back("INSTIGATOR", alliances.GetPlayerName(data_->playerid()));
  GetComponent<LayoutGroup>()->SetAlignment(LayoutGroup::Alignment::Center);
  noticeText_->SetLocalizedString({AllianceService::GetCommsFeedMsgTypeLocalization(data_->type()), variables});
}

void AllianceChatEntryDisplay::ShowPlayer() {
  GetComponentInParents<AllianceClickHandler>()->OnPlayerClicked(data_->playerid());
}

// ---- The feed

void AllianceChatDisplay::OnCreated() {
  AllianceService& alliances = Services::Get<AllianceService>();
  const auto refresh = [this](const auto&...) {
    for (const Ref<AllianceChatEntryDisplay>& entry : displays_) entry->ShowPlayers();
  };
  alliances.AllianceInfoUpdatedEvent.Subscribe(this, refresh);
  alliances.PlayerNameChanged.Subscribe(this, refresh);
  ElementDisplayCreated.Subscribe(this, [this](AllianceChatEntryDisplay& entry, int) {
    if (isFilled_) entry.Appear();
  });
}

bool AllianceChatDisplay::CanKeepElement(const AllianceFeed::Entry& shown, const AllianceFeed::Entry& next) const {
  if (shown->id() != 0) return shown->id() == next->id();
  // The player's own line, which the server has now accepted.
  return shown == next || (shown->playerid() == next->playerid() && next->type() == dtos::alliancemessaging::CHAT &&
                           shown->chatdata().msg() == next->chatdata().msg());
}

// ---- The chat

void AllianceChatTabScreen::Describe(Fields& fields) {
  fields.Add("chatLog", chatLog_);
  fields.Add("scrollRect", scrollRect_);
  fields.Add("inputField", inputField_);
  fields.Add("emptyNote", emptyNote_);
  fields.Add("alerts", alerts_);
  fields.Add("SendChatMessage", &AllianceChatTabScreen::SendChatMessage);
}

void AllianceChatTabScreen::OnStart() {
  inputField_->SetCharacterLimit(Alliances().Config()->chatmessagemaxlength());
  Alliances().AllianceCommsFeedMsgsEvent.Subscribe<&AllianceChatTabScreen::ShowFeed>(this);
  Alliances().AllianceCommsFeedMsgEvent.Subscribe(
      this, [this](const auto&, const AllianceFeed::Entries& entries) { ShowFeed(entries); });
  Alliances().ChatLineCameTooSoon.Subscribe<&AllianceChatTabScreen::TakeBack>(this);
  App::Current().PauseChanged.Subscribe(this, [](bool isPaused) {
    if (isPaused) MarkAsRead();
  });
  ShowFeed(Alliances().CommsFeedMessages());
  Start(MakeRoomForKeyboard(&Owner(), inputField_, 0.5f));
}

void AllianceChatTabScreen::TakeBack(const std::string& line) {
  std::string written = inputField_->Text();
  if (!written.starts_with(takenBack_)) takenBack_.clear();
  written.erase(0, takenBack_.size());
  takenBack_ += (takenBack_.empty() ? "" : " ") + line;
  inputField_->SetText(takenBack_ + (written.empty() || written.starts_with(' ') ? "" : " ") + written);
  alerts_->Show({"Alliance/alliance_chat_haste_title", "Alliance/alliance_chat_haste_message"});
}

// The main menu counts what is unread while this screen still fades out. `OnDisabled` adds what comes until then, such
// as the server's copy of a line that the player has just sent.
void AllianceChatTabScreen::OnTransitionStateChanged(OpenState state) {
  if (state == OpenState::Closing) MarkAsRead();
}

void AllianceChatTabScreen::MarkAsRead() {
  if (const Ref<AllianceService> alliances = Services::Find<AllianceService>()) {
    alliances->SetTimestamp(AllianceTimestamp::Chat);
  }
}

void AllianceChatTabScreen::ShowFeed(const AllianceFeed::Entries& entries) {
  chatLog_->SetData(MakeList(entries));
  emptyNote_->SetActive(entries.empty());
  scrollRect_->SetNormalizedPosition(VERTICAL, 0);
}

void AllianceChatTabScreen::SendChatMessage() {
  const std::string line = TrimText(inputField_->Text(), true, true, false);
  inputField_->SetText("");
  takenBack_.clear();
  if (!line.empty()) Alliances().SendChatMessage(line);
}

}  // namespace game
