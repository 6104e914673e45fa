// When timed events run.
#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "schemas/campaigns.pb.h"

namespace game {

/// An event comes again and again. Each time, players start afresh.
struct EventRun {
  std::string Id;
  int32_t EventId = 0;
  std::chrono::sys_seconds Start;
  std::chrono::sys_seconds End;
};

/// Empty if the start time isn't a valid date and time.
std::optional<EventRun> GetRun(const core::ScheduledEvent& event);

/// Designers write one round of events. This repeats it without a gap, until twelve years after its first start, and
/// numbers the ids.
void RepeatForTwelveYears(core::ScheduledEvents* events);

}  // namespace game
