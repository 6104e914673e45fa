//     SupportOpenConversation: {}     # a button calls ShowConversation
//     SupportOpenInbox: {}            # ShowInbox
//     SupportOpenFAQ: {showFAQSection: true, showFAQChapter: 12, tags: [payments]}     # ShowFAQ
//     SupportEnableOnNotifications: {showOnCustomerSupportTicket: true, showOnUnreadInboxMessage: true}
//
// Each button also has `unavailable`, a wired event for when support's screen doesn't open, as on a desktop.
#pragma once

#include <string>
#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Opens one of customer support's own screens.
class SupportButton : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> Unavailable;

 protected:
  void ReportFailure(bool hasOpened);

 private:
  void OnCreated() override;
};

class SupportOpenConversation final : public SupportButton {
 public:
  void Describe(Fields& fields) override;

  void ShowConversation();
};

class SupportOpenInbox final : public SupportButton {
 public:
  void Describe(Fields& fields) override;

  void ShowInbox();
};

class SupportOpenFAQ final : public SupportButton {
 public:
  void Describe(Fields& fields) override;

  /// With unread replies, it opens the conversation instead.
  void ShowFAQ();

 private:
  void OnCreated() override;

  bool showFAQSection_ = false;
  int showFAQChapter_ = 0;
  std::vector<std::string> tags_;
};

/// A badge, whose children are active while something from support is unread.
class SupportEnableOnNotifications final : public SceneComponent {
 public:
  static constexpr double REFRESH_TIME = 5;

  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { refresh_ = Start(Refresh()); }
  void OnDisabled() override { refresh_.Stop(); }
  Routine Refresh();
  void SetVisibility();

  bool showOnCustomerSupportTicket_ = true;
  bool showOnUnreadInboxMessage_ = true;
  RoutineHandle refresh_;
};

}  // namespace game
