#include "client/menus/events/event_campaign_selection_screen.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "protocol/campaign_progress.h"
#include "protocol/countdowns.h"

namespace game {

namespace {

Shared<CampaignData> MakeCard(const EventCampaignData& event) {
  return std::make_shared<const CampaignData>(
      CampaignData{event.Event, event.State == EventState::NotStarted, event.Difficulties});
}

}  // namespace

void EventCampaignDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("endTimer", endTimer_);
  fields.Add("startTimer", startTimer_);
}

void EventCampaignDisplay::OnDataChanged() {
  const bool hasStarted = data_->State != EventState::NotStarted;
  endTimer_->Owner().SetActive(hasStarted);
  startTimer_->Owner().SetActive(!hasStarted);
  endTimer_->SetEndTime(data_->EndsAt);
  if (!hasStarted) startTimer_->SetEndTime(data_->StartsAt);
  GetComponent<CampaignDisplay>()->SetData(MakeCard(*data_));
}

Routine EventCampaignDisplay::UpdateData(Shared<EventCampaignData> data) {
  data_ = data;
  Routine update = GetComponent<CampaignDisplay>()->UpdateData(MakeCard(*data));
  co_await update;
}

void EventCampaignDisplay::OnFrame() {
  if (isFinished_ || !data_ || data_->State != EventState::OnGoing || !endTimer_->Expired()) return;
  isFinished_ = true;
  for (const Ref<CampaignDifficultySelector>& difficulty : GetComponent<CampaignDisplay>()->Difficulties()) {
    difficulty->Start(difficulty->UpdateData({.SelectionData = difficulty->Data().SelectionData}));
  }
}

void EventCampaignSelectionScreen::Describe(Fields& fields) {
  BaseCampaignSelectionScreen::Describe(fields);
  fields.Add("campaignCollectionDisplay", campaignCollectionDisplay_);
}

void EventCampaignSelectionScreen::OnCreated() {
  Services::Get<PlayerDataService>().EventProgressUpdated.Subscribe<&EventCampaignSelectionScreen::Reload>(this);
}

Routine EventCampaignSelectionScreen::Populate() {
  LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const Shared<EventProgress> now = player.EventProgress();
  if (!now) co_return;
  const auto current = ListEvents(*now);
  const auto before = ListEvents(player.LastShownEventProgress ? *player.LastShownEventProgress : *now);
  const auto isSameEvent = [](const auto& a, const auto& b) { return a->Event.Id() == b->Event.Id(); };
  const bool hasSameEvents = std::ranges::equal(*before, *current, isSameEvent);
  campaignCollectionDisplay_->SetData(hasSameEvents ? before : current);
  co_await NextFrame();                                           // the cards get their places
  if (!IsSameProgress(*now, *player.EventProgress())) co_return;  // the change is being shown already
  paginator_->SetPage(0, true);
  if (hasSameEvents) {
    Routine update = campaignCollectionDisplay_->UpdateData(current);
    co_await update;
  }
  player.MarkEventProgressShown();
}

List<Shared<EventCampaignData>> EventCampaignSelectionScreen::ListEvents(const EventProgress& progress) {
  const Shared<EventProgress> now = Services::Get<PlayerDataService>().Data().EventProgress();
  const auto library = GetDocument<core::CampaignLibrary>();
  std::vector<Shared<EventCampaignData>> events;
  for (size_t i = 0; i < progress.OngoingEvents.size(); ++i) {
    const auto& running = progress.OngoingEvents[i];
    if (HasEnded(running, Time().UtcNow()) || running.Message.unlockedcampaigns().empty()) continue;
    const auto event = GetEventCampaign(*library, running.Message.unlockedcampaigns(0).id());
    if (!event) continue;
    EventCampaignData data{*event, EventState::OnGoing, {}, EndsAt(running), {}};
    const auto* current = now->GetEvent(running.Message.instanceid());
    for (int32_t j = 0; j < event->Difficulties().size(); ++j) {
      data.Difficulties.push_back(
          {.State = GetDifficultyState(running.Message, event->Id(), j),
           .SelectionData = {event->Id(), j, static_cast<int32_t>(i)},
           .CurrentZoziz = current ? std::max(GetNextZoziz(current->Message, event->Id(), j), 0) : 0,
           .MaxSieges = event->Difficulties()[j].sieges_size()});
    }
    events.push_back(std::make_shared<const EventCampaignData>(std::move(data)));
  }
  for (EventCampaignData& upcoming : Services::Get<EventsService>().GetUpcomingEvents()) {
    const auto isSameEvent = [&](const auto& listed) { return listed->Event.Id() == upcoming.Event.Id(); };
    if (std::ranges::any_of(events, isSameEvent)) continue;
    events.push_back(std::make_shared<const EventCampaignData>(std::move(upcoming)));
  }
  return MakeList(std::move(events));
}

std::optional<Campaign> EventCampaignSelectionScreen::FindCampaign(int32_t id) const {
  return GetEventCampaign(*GetDocument<core::CampaignLibrary>(), id);
}

void EventCampaignSelectionScreen::MakeOnGoing(const DifficultySelectionData& difficulty) {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const auto& running = player.Data().EventProgress()->OngoingEvents.at(static_cast<size_t>(difficulty.ProgressIndex));
  player.SetOnGoingEventCampaign(running.Message.instanceid(), difficulty.CampaignId, difficulty.DifficultyIndex);
}

void EventCampaignSelectionScreen::Reset(const Campaign& campaign, int32_t difficulty, ServerRequest* request) {
  Services::Get<PlayerDataService>().ResetEventProgress(campaign, difficulty, request);
}

int32_t EventCampaignSelectionScreen::GetNextSiege(const DifficultySelectionData& difficulty) const {
  for (const auto& running : Services::Get<PlayerDataService>().Data().EventProgress()->OngoingEvents) {
    const int32_t next = GetNextZoziz(running.Message, difficulty.CampaignId, difficulty.DifficultyIndex);
    if (next >= 0) return next;
  }
  return -1;
}

void EventCampaignSelectionScreen::OnReset(const DifficultySelectionData& difficulty) {
  Services::Get<PlayerDataService>().Data().MarkEventProgressShown();
  PlayCampaignDifficulty(difficulty);
}

void EventCampaignSelectionScreen::ExplainLock(const DifficultySelectionData& difficulty) {
  for (const auto& event : campaignCollectionDisplay_->ProcessedData()) {
    if (event->Event.Id() != difficulty.CampaignId) continue;
    if (event->State == EventState::NotStarted) {
      return SendEvent(LOCKED_EVENT, {{Popup::TITLE_DATA_KEY, "event_locked_title"},
                                      {Popup::MESSAGE_DATA_KEY, "event_locked_message"}});
    }
    // The card says when it is over.
    if (event->EndsAt > Time().UtcNow()) return BaseCampaignSelectionScreen::ExplainLock(difficulty);
  }
}

}  // namespace game
