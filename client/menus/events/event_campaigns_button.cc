#include "client/menus/events/event_campaigns_button.h"

#include "client/menus/campaign/campaign_asset.h"
#include "client/player/events/events_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/widgets/button.h"

namespace game {

std::optional<Refusal> WhyNoEvents() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!player.IsEventsUnlocked()) return Refusal{"events_locked_title", "events_locked_message"};
  if (player.Data().HasArmyWithUnits()) return std::nullopt;
  return Refusal{"popup_noplayablearmies_events_title", "popup_noplayablearmies_events_message", "army_build",
                 "IncompleteArmy"};
}

void EventCampaignsButton::Describe(Fields& fields) {
  GatedButton::Describe(fields);
  fields.Add("title", title_);
  fields.Add("buttonImage", buttonImage_);
  fields.Add("eventTimer", eventTimer_);
  fields.Add("nextEventIndicator", nextEventIndicator_);
  fields.Add("noFutureEventIndicator", noFutureEventIndicator_);
}

void EventCampaignsButton::OnStart() {
  Follow<&EventCampaignsButton::ShowEvent>(Services::Get<PlayerDataService>().EventProgressUpdated);
}

void EventCampaignsButton::OnFrame() {
  GatedButton::OnFrame();
  if (Time().UtcNow() >= changesAt_) ShowEvent();
}

void EventCampaignsButton::ShowEvent() {
  const std::optional<DisplayedEventData> event = Services::Get<EventsService>().GetDisplayedEvent();
  GetComponent<Button>()->SetInteractable(event.has_value());
  noFutureEventIndicator_->SetActive(!event);
  nextEventIndicator_->SetActive(event && event->State == EventState::NotStarted);
  title_->Owner().SetActive(event.has_value());
  eventTimer_->Owner().SetActive(event.has_value());
  changesAt_ = event ? event->ChangesAt : Time().UtcNow() + std::chrono::minutes(1);
  if (!event) return buttonImage_->SetEnabled(false);

  eventTimer_->SetEndTime(event->ChangesAt);
  title_->SetTerm(event->Event.Title());
  const Ref<CampaignAsset> asset = CampaignAsset::Load(event->Event);
  buttonImage_->SetSprite(asset ? asset->ButtonImage : nullptr);
  buttonImage_->SetEnabled(asset && asset->ButtonImage);
  if (asset) asset->CampaignStyle.ApplyTo(title_->Target());
}

}  // namespace game
