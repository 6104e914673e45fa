#include "client/menus/widgets/menu_buttons.h"

#include "base/log.h"
#include "client/player/alliances/alliance_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/toolkit/text/number_text.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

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
