// Timers set by the server. A message gives the seconds remaining, counted from the moment it was received.
#pragma once

#include "protocol/received.h"
#include "schemas/protocol/campaign_progress.pb.h"
#include "schemas/protocol/league.pb.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/protocol/store.pb.h"

namespace game {

// ---- Things that expire: events, leagues and offers

UtcTime EndsAt(const Received<dtos::inventory::Event>& event);
UtcTime EndsAt(const Received<dtos::league::League>& league);
UtcTime EndsAt(const Received<dtos::store::UnitOffer>& offer);

template <class T>
bool HasEnded(const Received<T>& message, UtcTime now) {
  return EndsAt(message) <= now;
}
/// Negative after the end.
template <class T>
UtcTime::duration TimeRemaining(const Received<T>& message, UtcTime now) {
  return EndsAt(message) - now;
}
template <class T>
UtcTime::duration TimeSinceCreation(const Received<T>& message, UtcTime now) {
  return now - message.At;
}

/// Sets the event's timeout so that it ends at `end`, truncated to whole seconds.
void SetEndsAt(Received<dtos::inventory::Event>* event, UtcTime end);

/// The total duration of an offer.
inline constexpr std::chrono::hours UNIT_OFFER_DURATION(24);

// ---- Things that become ready. Their remaining time stops at zero.

/// Seconds until the key in the forge can be opened.
float TimeRemaining(const Received<dtos::inventory::Forge>& forge, UtcTime now);
/// Seconds until the key's cooldown ends.
float TimeRemaining(const Received<dtos::inventory::ProgressKey>& key, UtcTime now);

// A forge with a key is in one of three states.

bool IsReadyToCraft(const dtos::inventory::Forge& forge);
bool IsCrafting(const Received<dtos::inventory::Forge>& forge, UtcTime now);
bool IsReadyToUse(const Received<dtos::inventory::Forge>& forge, UtcTime now);

/// The price of finishing at once. Every started minute is charged.
int32_t RushHardCurrencyCost(float rushCostPerMinute, int32_t forgeTimeSeconds);
int32_t RushHardCurrencyCost(const Received<dtos::inventory::Forge>& forge, float rushCostPerMinute, UtcTime now);

}  // namespace game
