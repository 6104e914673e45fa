#include "client/player/events/events_service.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "master_data/event_schedule.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

EventCampaignData MakeUpcomingEvent(const Campaign& event, const EventRun& run, int32_t position) {
  EventCampaignData upcoming{event, EventState::NotStarted, {}, run.End, run.Start};
  for (int32_t i = 0; i < event.Difficulties().size(); ++i) {
    upcoming.Difficulties.push_back({.SelectionData = {event.Id(), i, position}});
  }
  return upcoming;
}

}  // namespace

EventsService::EventsService(ResourceManagerService& resources, PlayerDataService& player)
    : campaigns_(resources.LoadConfiguration<core::CampaignLibrary>()),
      schedule_(resources.LoadConfiguration<core::ScheduledEvents>()),
      player_(&player) {}

std::optional<DisplayedEventData> EventsService::GetDisplayedEvent() const {
  const Shared<EventProgress>& progress = player_->Data().EventProgress();
  for (const auto& running : progress ? progress->OngoingEvents : std::vector<Received<dtos::inventory::Event>>()) {
    // The server's message about the end may still be on its way.
    if (HasEnded(running, Time().UtcNow()) || running.Message.unlockedcampaigns().empty()) continue;
    const auto event = GetEventCampaign(*campaigns_->GetAsset(), running.Message.unlockedcampaigns(0).id());
    if (event) return DisplayedEventData{*event, EndsAt(running), EventState::OnGoing};
  }
  const std::vector<EventCampaignData> upcoming = GetUpcomingEvents();
  if (upcoming.empty()) return std::nullopt;
  return DisplayedEventData{upcoming[0].Event, upcoming[0].StartsAt, EventState::NotStarted};
}

std::vector<EventCampaignData> EventsService::GetUpcomingEvents() const {
  const core::CampaignLibrary& campaigns = *campaigns_->GetAsset();
  const core::ScheduledEvents& schedule = *schedule_->GetAsset();
  const auto isRunning = [&](const EventRun& run) {  // for testers, an event can start early
    const Shared<EventProgress>& progress = player_->Data().EventProgress();
    return progress && std::ranges::any_of(progress->OngoingEvents, [&](const Received<dtos::inventory::Event>& each) {
             return each.Message.instanceid() == run.Id;
           });
  };
  std::vector<std::pair<EventRun, int32_t>> runs;  // with their positions in the timetable
  for (int32_t i = 0; i < schedule.events_size(); ++i) {
    const std::optional<EventRun> run = GetRun(schedule.events(i));
    if (!run) {
      Log::Error("[EventsService] Unable to part 'StartDateTime': {}", schedule.events(i).start_datetime());
    } else if (run->Start > Time().UtcNow() && !isRunning(*run) && GetEventCampaign(campaigns, run->EventId)) {
      runs.emplace_back(*run, i);
    }
  }
  std::ranges::stable_sort(runs, {}, [](const auto& each) { return each.first.Start; });
  std::vector<EventCampaignData> upcoming;
  for (const auto& [run, position] : runs) {
    if (upcoming.size() == MAX_FUTURE_EVENTS_COUNT) break;
    upcoming.push_back(MakeUpcomingEvent(*GetEventCampaign(campaigns, run.EventId), run, position));
  }
  return upcoming;
}

}  // namespace game
