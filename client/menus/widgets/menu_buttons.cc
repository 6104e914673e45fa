#include "client/menus/widgets/menu_buttons.h"

#include "base/log.h"
#include "client/player/alliances/alliance_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void GameModeButton::Describe(Fields& fields) { fields.Add("lockedTooltip", lockedTooltip_); }

void GameModeButton::OnStart() {
  GetComponent<Button>()->Clicked.Subscribe<&GameModeButton::OnClick>(this);
  const std::optional<std::string> reason = IsLocked();
  if (reason) lockedTooltip_->ContentData()->TooltipTextTerm = {*reason};
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool(LockableButton::ANIM_LOCKED_KEY, reason.has_value());
  animator->SetBool(AnimatedButton::ANIM_READY_KEY, true);
}

void GameModeButton::OnClick() {
  // The animator makes a locked button unusable, but only once it has reached that state.
  if (!IsLocked()) SendEvent(EnterOutputEvent());
}

void ButtonOpenPopup::Describe(Fields& fields) {
  ButtonFacade::Describe(fields);
  fields.Add("eventName", eventName_);
  fields.Add("popupTitleTerm", popupTitleTerm_);
  fields.Add("popupMessageTerm", popupMessageTerm_);
}

void ButtonOpenPopup::OnButtonClick() {
  ButtonFacade::OnButtonClick();
  if (!eventChannel_ || eventName_.empty()) return;
  SendEvent(eventName_,
            {{Popup::TITLE_DATA_KEY, popupTitleTerm_.Key}, {Popup::MESSAGE_DATA_KEY, popupMessageTerm_.Key}});
}

void OpenKeyInspector::OnSelected(SelectObjectEvent<Shared<core::GachaKey>>& eventData) {
  if (IsActiveAndEnabled()) SendEvent(INSPECT_KEY_EVENT, {{KEY, eventData.Selection}});
}

void ButtonNotification::Describe(Fields& fields) {
  fields.Add("buttonNotificationType", buttonNotificationType_);
  fields.Add("notificationUpdateEnabled", notificationUpdateEnabled_);
  fields.Add("notificationUpdateInterval", notificationUpdateInterval_);
}

void ButtonNotification::OnEnabled() {
  const Ref<ButtonNotificationDisplay> display = GetComponentInChildren<ButtonNotificationDisplay>(Inactive::Include);
  if (!display) {
    return Log::Warning("[ButtonNotification] '{0}' couldn't find any ButtonNotificationDisplay in its children",
                        Owner().Name());
  }
  Start(Refresh(display));
}

Routine ButtonNotification::Refresh(Ref<IObjectDisplay<int>> display) {
  display->SetData(Count());
  while (notificationUpdateEnabled_) {
    co_await Seconds(notificationUpdateInterval_);
    display->SetData(Count());
  }
}

int ButtonNotification::Count() const {
  switch (buttonNotificationType_) {
    case ButtonNotificationType::UnitsOfInterest:
      return Services::Get<PlayerDataService>().GetUnitsOfInterestCount();
    case ButtonNotificationType::KeysOfInterest:
      return Services::Get<PlayerDataService>().GetKeysOfInterestCount();
    case ButtonNotificationType::LoginRewards:
      return Services::Get<LoginRewardService>().IsCurrentRewardClaimable() ? 1 : 0;
    case ButtonNotificationType::AllianceMainMenu:
      return Services::Get<AllianceService>().MainMenuNotificationCount();
  }
  return 0;
}

void ButtonNotificationDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("number", number_);
  fields.Add("graphics", graphics_);
}

void ButtonNotificationDisplay::OnDataChanged() {
  if (number_) ShowNumber(*number_, data_);
  if (graphics_) graphics_->SetActive(data_ > 0);
}

}  // namespace game
