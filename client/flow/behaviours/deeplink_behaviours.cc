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

}  // namespace

void DeeplinkFlowBehaviour::Initialize() {
  Services::Get<NotificationService>()
      .DeeplinkNotificationReceived.Subscribe<&DeeplinkFlowBehaviour::OnDeeplinkNotificationReceived>(this);
}

void DeeplinkFlowBehaviour::OnDeeplinkNotificationReceived(const std::string& deeplink) {
  if (!DeeplinkBlockFlowBehaviour::IsDeeplinkingBlocked()) SendEvent(DeeplinkReroute, {{DEEPLINK_PARAMETER, deeplink}});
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
