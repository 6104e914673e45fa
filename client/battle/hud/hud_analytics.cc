/*
 * Sends the HUD's analytics events through the data channel's `GAME_ANALYTICS` entry. One
 * component polls for a button each frame, subscribes to it, and starts a routine at a click that
 * waits for the analytics data. The other sends its configured event at once, or logs a warning if
 * the entry is missing.
 */
#include "client/battle/hud/hud_analytics.h"

#include "base/log.h"
#include "client/battle/steps/gameplay_analytics_flow_behaviour.h"
#include "engine/assets/codecs.h"
#include "engine/widgets/button.h"

namespace game {

void HUDTipAnalytics::Describe(Fields& fields) { fields.Add("buttonHolder", buttonHolder_); }

Routine HUDTipAnalytics::FindButton() {
  while (!buttonHolder_->GetComponentInChildren<Button>()) co_await NextFrame();
  buttonHolder_->GetComponentInChildren<Button>()->Clicked.Subscribe<&HUDTipAnalytics::OnTipButtonClicked>(this);
}

Routine HUDTipAnalytics::SendWhenReady() {
  // The entry may be absent or uninitialized at the click, so both are polled and the event goes
  // out late rather than being lost.
  while (!dataChannel_->Get(GAME_ANALYTICS) || !dataChannel_->Get(GAME_ANALYTICS)->DataInitialized())
    co_await NextFrame();
  dataChannel_->Get(GAME_ANALYTICS)->SendEvent(AnalyticsEvents::ZOZIZ_TIP_OPENED);
}

void SendAnalyticsEventAction::Describe(Fields& fields) {
  fields.Add("eventName", eventName_);
  fields.Add("Execute", &SendAnalyticsEventAction::Execute);
}

void SendAnalyticsEventAction::Execute() {
  if (const auto analytics = FindData(GAME_ANALYTICS)) return analytics->SendEvent(eventName_);
  Log::Warning(
      "[SendAnalyticsEventAction] Unable to send event ('{0}'), can't find 'GameplayAnalyticsFlowBehaviour' in "
      "data-channel",
      eventName_);
}

}  // namespace game
