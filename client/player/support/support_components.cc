#include "client/player/support/support_components.h"

#include "client/platform/current_device.h"
#include "client/player/support/support_service.h"
#include "engine/assets/codecs.h"

namespace game {

void SupportButton::Describe(Fields& fields) { fields.Add("unavailable", Unavailable); }

// The service must hear that the session begins.
void SupportButton::OnCreated() { Services::Get<SupportService>(); }

void SupportButton::ReportFailure(bool hasOpened) {
  if (!hasOpened) Unavailable.Raise();
}

void SupportOpenConversation::Describe(Fields& fields) {
  SupportButton::Describe(fields);
  fields.Add("ShowConversation", &SupportOpenConversation::ShowConversation);
}

void SupportOpenConversation::ShowConversation() { ReportFailure(CurrentDevice().Support().ShowConversation()); }

void SupportOpenInbox::Describe(Fields& fields) {
  SupportButton::Describe(fields);
  fields.Add("ShowInbox", &SupportOpenInbox::ShowInbox);
}

void SupportOpenInbox::ShowInbox() { ReportFailure(CurrentDevice().Support().ShowInbox()); }

void SupportOpenFAQ::Describe(Fields& fields) {
  SupportButton::Describe(fields);
  fields.Add("showFAQSection", showFAQSection_);
  fields.Add("showFAQChapter", showFAQChapter_);
  fields.Add("tags", tags_);
  fields.Add("ShowFAQ", &SupportOpenFAQ::ShowFAQ);
}

void SupportOpenFAQ::OnCreated() { Services::Get<SupportService>().RequestNotificationCount(); }

void SupportOpenFAQ::ShowFAQ() {
  SupportService& service = Services::Get<SupportService>();
  service.AdditionalTags = tags_;
  ISupport& support = CurrentDevice().Support();
  if (service.NotificationCount() > 0) return ReportFailure(support.ShowConversation());
  ReportFailure(showFAQSection_ ? support.ShowFaqSection(std::to_string(showFAQChapter_)) : support.ShowFaq());
}

void SupportEnableOnNotifications::Describe(Fields& fields) {
  fields.Add("showOnCustomerSupportTicket", showOnCustomerSupportTicket_);
  fields.Add("showOnUnreadInboxMessage", showOnUnreadInboxMessage_);
}

void SupportEnableOnNotifications::OnCreated() {
  Services::Get<SupportService>().NotificationCountChanged.Subscribe(this, [this](int) { SetVisibility(); });
}

Routine SupportEnableOnNotifications::Refresh() {
  while (true) {
    if (showOnCustomerSupportTicket_) Services::Get<SupportService>().RequestNotificationCount();
    SetVisibility();
    co_await RealSeconds(REFRESH_TIME);
  }
}

void SupportEnableOnNotifications::SetVisibility() {
  const bool isVisible = (showOnCustomerSupportTicket_ && Services::Get<SupportService>().NotificationCount() > 0) ||
                         (showOnUnreadInboxMessage_ && CurrentDevice().Support().UnreadInboxCount() > 0);
  const std::vector<Ref<SceneObject>> children(Owner().Children().begin(), Owner().Children().end());
  for (const Ref<SceneObject>& child : children) {
    if (child) child->SetActive(isVisible);
  }
}

}  // namespace game
