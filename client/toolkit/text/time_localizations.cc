/*
 * Cuts a span of milliseconds into parts, chooses a term by the largest part that isn't 0, and
 * puts both into a localised string. The variables are either parts that add up to the span or
 * rounded totals, but the term is chosen from the parts in both cases.
 */
#include "client/toolkit/text/time_localizations.h"

#include <algorithm>

#include "client/toolkit/text/localization.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

// Largest unit first, in the order of `TIME_KEYS`. SplitTime passes each remainder on to the next
// unit and depends on this.
constexpr TimeParts MILLISECONDS_PER_PART = {86'400'000, 3'600'000, 60'000, 1000, 1};

TimeParts GetRoundedTotals(TimeSpan span) {
  const int64_t total = std::max<int64_t>(span.count(), 0);
  TimeParts totals;
  for (size_t i = 0; i < totals.size(); ++i) {
    const int64_t unit = MILLISECONDS_PER_PART[i];
    // Halves round up: 90 minutes give 1 whole hour, and twice the remaining 30 minutes reaches an
    // hour, so the total is 2 hours. The days are 0 and the minutes 90.
    totals[i] = total / unit + (total % unit * 2 >= unit);
  }
  return totals;
}

}  // namespace

TimeParts SplitTime(TimeSpan span) {
  int64_t rest = std::max<int64_t>(span.count(), 0);
  TimeParts parts;
  for (size_t i = 0; i < parts.size(); ++i) {
    parts[i] = rest / MILLISECONDS_PER_PART[i];
    rest %= MILLISECONDS_PER_PART[i];
  }
  return parts;
}

const std::string& TimeTerms::Choose(TimeSpan span) const {
  const auto [days, hours, minutes, seconds, milliseconds] = SplitTime(span);
  // Only the next smaller part counts: 2 days and 5 minutes have 0 hours, so they get the exact
  // term.
  if (days > 0) return (hours != 0 ? Days : DaysExact).Key;
  if (hours > 0) return (minutes != 0 ? Hours : HoursExact).Key;
  if (minutes > 0) return (seconds != 0 ? Minutes : MinutesExact).Key;
  return (milliseconds != 0 ? Seconds : SecondsExact).Key;
}

void TimeLocalizations::Describe(Fields& fields) {
  fields.Add("daysTerm", terms_.Days);
  fields.Add("daysExactTerm", terms_.DaysExact);
  fields.Add("hoursTerm", terms_.Hours);
  fields.Add("hoursExactTerm", terms_.HoursExact);
  fields.Add("minutesTerm", terms_.Minutes);
  fields.Add("minutesExactTerm", terms_.MinutesExact);
  fields.Add("secondsTerm", terms_.Seconds);
  fields.Add("secondsExactTerm", terms_.SecondsExact);
  fields.Add("useTotalTime", useTotalTime_);
}

LocalizedString TimeLocalizations::UpdateTranslation(TimeSpan span, LocalizedString current) const {
  const TimeParts values = useTotalTime_ ? GetRoundedTotals(span) : SplitTime(span);
  current.Term = GetTerm(span);
  current.Variables.resize(std::max(current.Variables.size(), values.size()));
  for (size_t i = 0; i < values.size(); ++i) current.Variables[i] = {TIME_KEYS[i], values[i]};
  return current;
}

std::string TimeLocalizations::GetTranslation(TimeSpan span) const { return ToString(Translate(span)); }

}  // namespace game
