// The timed events, and a player's way through them.
//
// Progress and first wins belong to one run of an event, and a finished difficulty is closed until the next one.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/utc_time.h"
#include "master_data/event_schedule.h"
#include "server/siege_progress.h"

namespace game::server {

class GameServer;
class Request;

/// Knows when each event of the library runs.
class EventCalendar {
 public:
  EventCalendar(const core::ScheduledEvents& schedule, const core::CampaignLibrary& library);

  std::vector<EventRun> GetRunning(UtcTime now) const;
  /// The latest run that has started. It may have ended.
  std::optional<EventRun> GetLatest(int32_t eventId, UtcTime now) const;
  /// The next one that starts after that time.
  std::optional<EventRun> GetNext(UtcTime now) const;

  /// Moves the start and the end of the run with that id, if there is one and it is of the same event.
  void Move(const EventRun& run);

 private:
  std::vector<EventRun> runs_;  // in the order of their start
};

bool HasUnlockedEvents(const Account& account, const core::CampaignLibrary& library);

/// Whether a win still counts. A siege may begin before the end of the event, and its record takes a moment to come.
bool IsOpen(const EventRun& run, UtcTime now);

/// The player's way through the run, as the client sees it. All is locked until the player has got to events.
dtos::inventory::Campaign GetEventProgress(const Account& account, const core::CampaignLibrary& library,
                                           const EventRun& run);
/// For changing what is stored. The first change in a new run drops the progress of the one before.
SiegeProgress* EditEventProgress(Account& account, const EventRun& run);

/// All events that are running.
dtos::inventory::EventProgress GetEventProgress(const Account& account, const GameServer& server);
void AnswerEventProgress(Request& request);

}  // namespace game::server
