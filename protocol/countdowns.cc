#include "protocol/countdowns.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace game {
namespace {

constexpr int32_t WAITING = -1;  // the timeout of a key whose crafting hasn't started

/// Clamps the seconds to 32 bits (68 years), so that the sum can't overflow the clock.
UtcTime AddSeconds(UtcTime start, int64_t seconds) {
  using Limits = std::numeric_limits<int32_t>;
  return start + std::chrono::seconds(std::clamp<int64_t>(seconds, Limits::min(), Limits::max()));
}

double GetSeconds(UtcTime::duration time) { return std::chrono::duration<double>(time).count(); }

int32_t ToInt32(double value) {
  using Limits = std::numeric_limits<int32_t>;
  return static_cast<int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

float GetSecondsLeft(int32_t seconds, UtcTime start, UtcTime now) {
  if (seconds < 1) return 0;
  return std::max(0.0f, static_cast<float>(seconds) - static_cast<float>(GetSeconds(now - start)));
}

}  // namespace

UtcTime EndsAt(const Received<dtos::inventory::Event>& event) { return AddSeconds(event.At, event.Message.timeout()); }

UtcTime EndsAt(const Received<dtos::league::League>& league) {
  return AddSeconds(league.At, league.Message.secondsuntilend());
}

UtcTime EndsAt(const Received<dtos::store::UnitOffer>& offer) {
  return AddSeconds(offer.At, offer.Message.secondsremaining());
}

void SetEndsAt(Received<dtos::inventory::Event>* event, UtcTime end) {
  event->Message.set_timeout(ToInt32(GetSeconds(end - event->At)));
}

float TimeRemaining(const Received<dtos::inventory::Forge>& forge, UtcTime now) {
  return GetSecondsLeft(forge.Message.timeout(), forge.At, now);
}

float TimeRemaining(const Received<dtos::inventory::ProgressKey>& key, UtcTime now) {
  return GetSecondsLeft(key.Message.cooldown(), key.At, now);
}

bool IsReadyToCraft(const dtos::inventory::Forge& forge) {
  return !forge.keyid().empty() && forge.timeout() == WAITING;
}

bool IsCrafting(const Received<dtos::inventory::Forge>& forge, UtcTime now) {
  return !forge.Message.keyid().empty() && TimeRemaining(forge, now) > 0;
}

bool IsReadyToUse(const Received<dtos::inventory::Forge>& forge, UtcTime now) {
  return !forge.Message.keyid().empty() && forge.Message.timeout() != WAITING && !IsCrafting(forge, now);
}

int32_t RushHardCurrencyCost(float rushCostPerMinute, int32_t forgeTimeSeconds) {
  const double minutes = std::ceil(static_cast<float>(forgeTimeSeconds) / 60);
  const double cost = std::nearbyint(double{rushCostPerMinute} * minutes);  // rounds halves to even
  return cost > 0 ? ToInt32(cost) : 0;
}

int32_t RushHardCurrencyCost(const Received<dtos::inventory::Forge>& forge, float rushCostPerMinute, UtcTime now) {
  return RushHardCurrencyCost(rushCostPerMinute, ToInt32(std::ceil(TimeRemaining(forge, now))));
}

}  // namespace game
