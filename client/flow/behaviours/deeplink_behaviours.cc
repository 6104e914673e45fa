#include "client/flow/behaviours/deeplink_behaviours.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/platform/notifications/notification_service.h"
#include "engine/app/app.h"

namespace game {
namespace {

struct DeeplinkBlockers {
  int Active = 0;
};

/// Each restart of the session begins with the same launch notification.
struct LaunchNotification {
  bool IsFollowed = false;
};

}  // namespace

void DeeplinkFlowBehaviour::Initialize() {
  NotificationService& notifications = Services::Get<NotificationService>();
  notifications.DeeplinkNotificationReceived.Subscribe<&DeeplinkFlowBehaviour::OnDeeplinkNotificationReceived>(this);
  if (std::exchange(App::Current().Global<LaunchNotification>().IsFollowed, true)) return;
  notifications.GetLaunchNotificationUserDataValue(NotificationService::NOTIFICATION_KEY_DEEPLINK, this,
                                                   [this](const std::optional<std::string>& deeplink) {
                                                     if (deeplink) OnDeeplinkNotificationReceived(*deeplink);
                                                   });
}

void DeeplinkFlowBehaviour::OnDeeplinkNotificationReceived(const std::string& deeplink) {
  waitingLink_ = deeplink;
  waitsUntil_ = Time().RealTime() + PATIENCE;
  Update(true);
}

void DeeplinkFlowBehaviour::Update(bool) {
  if (!waitingLink_) return;
  if (Time().RealTime() > waitsUntil_) return waitingLink_.reset();
  if (DeeplinkBlockFlowBehaviour::IsDeeplinkingBlocked()) return;
  SendEvent(DeeplinkReroute, {{DEEPLINK_PARAMETER, *std::exchange(waitingLink_, std::nullopt)}});
}

void DeeplinkRoutingFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  eventData->Has(DEEPLINK_PARAMETER.ID) ? GoToDeeplink(eventData->Get(DEEPLINK_PARAMETER))
                                        : SendEvent(DEEPLINK_DEFAULT);
}

void DeeplinkRoutingFlowBehaviour::GoToDeeplink(std::string deeplink) {
  constexpr const char* OUTPUTS[] = {DEEPLINK_DEFAULT, DEEPLINK_KEYMAKER, DEEPLINK_EVENT, DEEPLINK_VERSUS,
                                     DEEPLINK_MAIN};
  Log::Info("[DEEPLINK] Deeplink triggered: {}", deeplink);
  if (std::count(std::begin(OUTPUTS), std::end(OUTPUTS), deeplink) == 0) {
    Log::Info("[DEEPLINK] Deeplink not found. Reverting to {}", DEEPLINK_DEFAULT);
    deeplink = DEEPLINK_DEFAULT;
  }
  SendEvent(std::move(deeplink));
}

bool DeeplinkBlockFlowBehaviour::IsDeeplinkingBlocked() { return App::Current().Global<DeeplinkBlockers>().Active > 0; }

void DeeplinkBlockFlowBehaviour::Initialize() {
  ++App::Current().Global<DeeplinkBlockers>().Active;
  isBlocking_ = true;
}

void DeeplinkBlockFlowBehaviour::Dispose() {
  if (isBlocking_) --App::Current().Global<DeeplinkBlockers>().Active;
}

}  // namespace game
