// What the servers limit in time. They tell how many seconds are left when a message is received.
#pragma once

#include "protocol/received.h"
#include "schemas/protocol/campaign_progress.pb.h"
#include "schemas/protocol/league.pb.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/protocol/store.pb.h"

namespace game {

// ---- What ends: events, leagues and offers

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

/// Changes how long it lasts, in whole seconds.
void SetEndsAt(Received<dtos::inventory::Event>* event, UtcTime end);

/// How long an offer lasts from its beginning.
inline constexpr std::chrono::hours UNIT_OFFER_DURATION(24);

// ---- What becomes ready. These have no time left when it is over.

/// In seconds, until the key in the forge can be opened.
float TimeRemaining(const Received<dtos::inventory::Forge>& forge, UtcTime now);
/// In seconds, until the meter goes on.
float TimeRemaining(const Received<dtos::inventory::ProgressKey>& key, UtcTime now);

// A forge with a key is in one of three states.

bool IsReadyToCraft(const dtos::inventory::Forge& forge);
bool IsCrafting(const Received<dtos::inventory::Forge>& forge, UtcTime now);
bool IsReadyToUse(const Received<dtos::inventory::Forge>& forge, UtcTime now);

/// What it costs not to wait, for every minute that has begun.
int32_t RushHardCurrencyCost(float rushCostPerMinute, int32_t forgeTimeSeconds);
int32_t RushHardCurrencyCost(const Received<dtos::inventory::Forge>& forge, float rushCostPerMinute, UtcTime now);

}  // namespace game
