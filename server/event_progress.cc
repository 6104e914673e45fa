/*
 * Keeps the calendar of event runs and each account's progress in them. `EventCalendar` answers
 * which runs are on, past or next from a list sorted by start. An account has one entry per event,
 * marked with the run it belongs to. Reading treats an entry of another run as no progress and
 * leaves it alone; `EditEventProgress` is what clears it and marks it anew.
 */
#include "server/event_progress.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "protocol/campaign_progress.h"
#include "server/game_server.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

/// What an account remembers of a run. The id alone isn't enough: a longer round of events gives it to a later run.
std::string GetStoredId(const EventRun& run) { return fmt::format("{} {}", run.Id, ToEpochSeconds(run.Start)); }

/// Earlier builds stored only the id.
bool IsOf(const EventProgress& stored, const EventRun& run) {
  // For a run "e7" that starts at 1700000000, both "e7 1700000000" and "e7" match. The short form
  // fits any start of that id, until `EditEventProgress` writes the long one.
  return stored.run() == GetStoredId(run) || stored.run() == run.Id;
}

}  // namespace

using dtos::inventory::DifficultyState;

EventCalendar::EventCalendar(const core::ScheduledEvents& schedule, const core::CampaignLibrary& library) {
  for (const core::ScheduledEvent& event : schedule.events()) {
    const std::optional<EventRun> run = GetRun(event);
    // Events without a campaign are left out, because `GetEventProgress` throws if the library has
    // none for a run.
    if (run && GetEventCampaign(library, run->EventId)) runs_.push_back(*run);
  }
  std::ranges::stable_sort(runs_, {}, &EventRun::Start);
}

std::vector<EventRun> EventCalendar::GetRunning(UtcTime now) const {
  std::vector<EventRun> running;
  // The end is exclusive, so a run that ends at 12:00 doesn't overlap one that starts then.
  std::ranges::copy_if(runs_, std::back_inserter(running),
                       [&](const EventRun& run) { return run.Start <= now && now < run.End; });
  return running;
}

std::optional<EventRun> EventCalendar::GetLatest(int32_t eventId, UtcTime now) const {
  std::optional<EventRun> latest;
  for (const EventRun& run : runs_) {
    // No early exit: the runs are in the order of their start, so the last match is the latest.
    if (run.EventId == eventId && run.Start <= now) latest = run;
  }
  return latest;
}

std::optional<EventRun> EventCalendar::GetNext(UtcTime now) const {
  // The first match is the nearest, again thanks to the order. A run that starts right now isn't
  // next any more.
  const auto next = std::ranges::find_if(runs_, [&](const EventRun& run) { return run.Start > now; });
  return next != runs_.end() ? std::optional(*next) : std::nullopt;
}

void EventCalendar::Move(const EventRun& run) {
  const auto found = std::ranges::find(runs_, run.Id, &EventRun::Id);
  // New game data may have given the id to a run of another event, or have no such event any more.
  if (found != runs_.end() && found->EventId == run.EventId) *found = run;
  // `GetLatest` and `GetNext` rely on the order, which a new start may have broken.
  std::ranges::stable_sort(runs_, {}, &EventRun::Start);
}

bool HasUnlockedEvents(const Account& account, const core::CampaignLibrary& library) {
  return GetHighestUnlockedCampaignId(GetCampaignProgress(account, library)) >=
         REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS;
}

bool IsOpen(const EventRun& run, UtcTime now) {
  // With an end at 12:00, a win counts until just before 12:10, though `GetRunning` drops the run
  // at 12:00.
  constexpr std::chrono::minutes GRACE(10);
  return run.Start <= now && now < run.End + GRACE;
}

dtos::inventory::Campaign GetEventProgress(const Account& account, const core::CampaignLibrary& library,
                                           const EventRun& run) {
  const Campaign campaign = GetEventCampaign(library, run.EventId).value();
  const auto stored =
      std::ranges::find_if(account.events(), [&](const EventProgress& each) { return IsOf(each, run); });
  const SiegeProgress progress = stored != account.events().end() ? stored->progress() : SiegeProgress();
  const bool isUnlocked = HasUnlockedEvents(account, library);
  dtos::inventory::Campaign shown = ShowProgress(progress, campaign);
  for (auto& [index, difficulty] : *shown.mutable_difficulties()) {
    if (IsFinished(progress, campaign, index)) difficulty.set_state(DifficultyState::UNPLAYABLE);
    // Comes last so that it overrides `UNPLAYABLE`: without access to events, finished
    // difficulties are locked too.
    if (!isUnlocked) difficulty.set_state(DifficultyState::LOCKED);
  }
  return shown;
}

SiegeProgress* EditEventProgress(Account& account, const EventRun& run) {
  auto& events = *account.mutable_events();
  // Looks for the event and not the run, so a new run reuses the entry of the one before.
  const auto found = std::ranges::find(events, run.EventId, &EventProgress::event);
  EventProgress* stored = found != events.end() ? &*found : events.Add();
  // Must come before `set_run`, which would make any entry look like one of this run.
  if (!IsOf(*stored, run)) stored->clear_progress();
  stored->set_event(run.EventId);
  stored->set_run(GetStoredId(run));
  return stored->mutable_progress();
}

dtos::inventory::EventProgress GetEventProgress(const Account& account, const GameServer& server) {
  dtos::inventory::EventProgress progress;
  for (const EventRun& run : server.Events()->GetRunning(server.Now())) {
    dtos::inventory::Event* event = progress.add_ongoingevents();
    event->set_instanceid(run.Id);
    // Rounded up, so 90.2 seconds are sent as 91 and the client's countdown doesn't end before the
    // event.
    event->set_timeout(static_cast<int32_t>(std::chrono::ceil<std::chrono::seconds>(run.End - server.Now()).count()));
    event->set_timeoututc(ToEpochSeconds(run.End));
    *event->add_unlockedcampaigns() = GetEventProgress(account, server.Data().campaigns, run);
  }
  return progress;
}

void AnswerEventProgress(Request& request) {
  request.Answer(msgtypes::EventProgress, GetEventProgress(request.Player(), request.Server()));
}

}  // namespace game::server
