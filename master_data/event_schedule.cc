#include "master_data/event_schedule.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <vector>

#include "master_data/campaigns.h"

namespace game {

std::optional<EventRun> GetRun(const core::ScheduledEvent& event) {
  const std::optional<std::chrono::sys_seconds> start = GetStartTime(event);
  if (!start) return std::nullopt;
  return EventRun{event.id(), event.event_id(), *start, *start + std::chrono::hours(event.duration_hours())};
}

void RepeatForTwelveYears(core::ScheduledEvents* events) {
  const core::ScheduledEvents round = *events;
  std::vector<EventRun> runs;
  for (const core::ScheduledEvent& event : round.events()) {
    const std::optional<EventRun> run = GetRun(event);
    if (!run || run->End <= run->Start) return;  // the check of the game data reports it
    runs.push_back(*run);
  }
  if (runs.empty()) return;
  const std::chrono::seconds length =
      std::ranges::max(runs, {}, &EventRun::End).End - std::ranges::min(runs, {}, &EventRun::Start).Start;
  events->clear_events();
  for (int number = 0; number * length < std::chrono::years(12); ++number) {
    for (size_t i = 0; i < runs.size(); ++i) {
      core::ScheduledEvent* repeated = events->add_events();
      *repeated = round.events(static_cast<int>(i));
      repeated->set_id(fmt::format("{}_{}", runs[i].Id, number + 1));
      repeated->set_start_datetime(fmt::format("{:%Y-%m-%d %H:%M:%S}", runs[i].Start + number * length));
    }
  }
}

}  // namespace game
