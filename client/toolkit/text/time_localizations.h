// Turns a duration into a text such as "2d 3h". The default terms do for most places. A data asset can name others:
//
//     TimeLocalizations: {hoursTerm: key_hours, hoursExactTerm: key_hours, useTotalTime: true}
//
// There are such pairs for days, hours, minutes and seconds. The largest unit that the duration reaches decides, and
// the exact term is for when the next smaller part is 0. Terms can use {D}, {H}, {M}, {S} and {MS}.
#pragma once

#include <array>
#include <chrono>
#include <string>

#include "engine/assets/asset.h"
#include "engine/localization/term.h"
#include "master_data/localized_string.h"

namespace game {

using TimeSpan = std::chrono::milliseconds;

/// Days, hours, minutes, seconds and milliseconds.
using TimeParts = std::array<int64_t, 5>;
inline constexpr std::array<const char*, 5> TIME_KEYS = {"{D}", "{H}", "{M}", "{S}", "{MS}"};

/// A negative span counts as 0.
TimeParts SplitTime(TimeSpan span);

struct TimeTerms {
  const std::string& Choose(TimeSpan span) const;

  Term Days{"time_days"}, DaysExact{"time_days_exact"};
  Term Hours{"time_hours"}, HoursExact{"time_hours_exact"};
  Term Minutes{"time_minutes"}, MinutesExact{"time_minutes_exact"};
  Term Seconds{"time_seconds"}, SecondsExact{"time_seconds_exact"};
};

class TimeLocalizations final : public Asset {
 public:
  void Describe(Fields& fields) override;

  const std::string& GetTerm(TimeSpan span) const { return terms_.Choose(span); }
  LocalizedString Translate(TimeSpan span) const { return UpdateTranslation(span, {}); }
  /// Replaces the term and the first five variables, and keeps any further ones.
  LocalizedString UpdateTranslation(TimeSpan span, LocalizedString current) const;
  std::string GetTranslation(TimeSpan span) const;

 private:
  TimeTerms terms_;
  bool useTotalTime_ = false;  // each variable is the whole span in its unit, rounded
};

}  // namespace game
