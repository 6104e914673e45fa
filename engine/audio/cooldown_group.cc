/*
 * Counts triggers and, once there are enough, refuses further ones in `Test` until a time on the
 * chosen clock has come. With a `TriggerCount` of 3, three tests pass and the fourth fails until
 * `Duration` is over.
 */
#include "engine/audio/cooldown_group.h"

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"

namespace game {

void CooldownGroup::Describe(Fields& fields) {
  fields.Add("Duration", Duration);
  fields.Add("UseRealTime", UseRealTime);
  fields.Add("TriggerCount", TriggerCount);
}

bool CooldownGroup::Test() {
  if (!IsTimeReached(Now(), nextAvailableTime_)) return false;
  Increment();
  return true;
}

void CooldownGroup::Increment() {
  // A `TriggerCount` of 0 acts like 1.
  if (++CurrentTriggers >= TriggerCount) ActivateCooldown();
}

void CooldownGroup::ActivateCooldown() {
  nextAvailableTime_ = Now() + Duration;
  CurrentTriggers = 0;
}

void CooldownGroup::Reset() {
  nextAvailableTime_ = Now();
  CurrentTriggers = 0;
}

double CooldownGroup::Now() const { return UseRealTime ? Time().RealTime() : Time().GameTime(); }

}  // namespace game
