#include "client/menus/events/event_zoziz_select_screen.h"

#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "protocol/campaign_progress.h"
#include "protocol/countdowns.h"

namespace game {

namespace {

/// Null if it has ended.
const Received<dtos::inventory::Event>* FindOnGoingEvent(const LocalPlayerData& player) {
  if (!player.OnGoingEvent() || !player.EventProgress()) return nullptr;
  const auto* event = player.EventProgress()->GetEvent(player.OnGoingEvent()->instanceid());
  return event && !HasEnded(*event, Time().UtcNow()) ? event : nullptr;
}

}  // namespace

void EventZozizSelectScreen::Describe(Fields& fields) {
  BaseZozizSelectScreen::Describe(fields);
  fields.Add("eventTimer", eventTimer_);
  fields.Add("eventIcon", eventIcon_);
}

void EventZozizSelectScreen::OnCreated() {
  Services::Get<PlayerDataService>().EventProgressUpdated.Subscribe<&EventZozizSelectScreen::LeaveIfOver>(this);
}

void EventZozizSelectScreen::OnFrame() {
  if (IsMapPopulated() && eventTimer_->Expired()) LeaveIfOver();
}

void EventZozizSelectScreen::LeaveIfOver() {
  if (!FetchPlace()) SendEvent(TO_CAMPAING_SELECTOR);
}

std::optional<BaseZozizSelectScreen::Place> EventZozizSelectScreen::FetchPlace() const {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const auto* event = FindOnGoingEvent(player);
  if (!event) return std::nullopt;
  const client::OnGoingEvent& onGoing = *player.OnGoingEvent();
  const auto campaign = GetEventCampaign(*GetDocument<core::CampaignLibrary>(), onGoing.campaignid());
  const auto state = GetDifficultyState(event->Message, onGoing.campaignid(), onGoing.difficulty());
  if (!campaign || state != dtos::inventory::PLAYABLE) return std::nullopt;
  const auto getNext = [&](const EventProgress& progress) {
    return progress.GetNextZoziz(onGoing.instanceid(), onGoing.campaignid(), onGoing.difficulty());
  };
  const int32_t now = getNext(*player.EventProgress());
  return Place(*campaign, onGoing.difficulty(),
               player.LastShownEventProgress ? getNext(*player.LastShownEventProgress) : now, now);
}

bool EventZozizSelectScreen::IsZozizCompleted(const Place& place, int32_t siege) const {
  const auto* event = FindOnGoingEvent(Services::Get<PlayerDataService>().Data());
  return game::IsZozizCompleted(event ? &event->Message : nullptr, place.Shown.Id(), place.Difficulty, siege);
}

void EventZozizSelectScreen::MarkProgressShown() { Services::Get<PlayerDataService>().Data().MarkEventProgressShown(); }

void EventZozizSelectScreen::ShowCampaign(const Place&, const CampaignAsset& asset) {
  if (const auto* event = FindOnGoingEvent(Services::Get<PlayerDataService>().Data())) {
    eventTimer_->SetEndTime(EndsAt(*event));
  }
  eventIcon_->SetSprite(asset.CampaignStyle.Icon);
}

}  // namespace game
