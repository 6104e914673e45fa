#pragma once

#include <deque>
#include <string>
#include <utility>

#include "base/event.h"
#include "protocol/countdowns.h"
#include "schemas/protocol/store.pb.h"

namespace game {

// The localisation keys for the names of currency packs.

std::string GetName(const dtos::store::HCInAppPurchase& pack);
std::string GetName(const dtos::store::SCInAppPurchase& pack);

/// A unit on offer.
class UnitInAppPurchase {
 public:
  explicit UnitInAppPurchase(dtos::store::UnitInAppPurchase* stored) : stored_(stored) {}

  const dtos::store::UnitInAppPurchase& Stored() const { return *stored_; }

  Event<> PurchasedAmountChanged;

  void AddPurchases(int32_t purchased);

 private:
  dtos::store::UnitInAppPurchase* stored_;
};

/// A time-limited offer of units.
class UnitOffer {
 public:
  explicit UnitOffer(Received<dtos::store::UnitOffer> stored);
  UnitOffer(const UnitOffer&) = delete;
  UnitOffer& operator=(const UnitOffer&) = delete;

  const Received<dtos::store::UnitOffer>& Stored() const { return stored_; }
  std::deque<UnitInAppPurchase>& UnitsListing() { return units_; }

  /// The same offer has come again, so its time left counts from now.
  void Restart(const Received<dtos::store::UnitOffer>& again) {
    stored_.At = again.At;
    stored_.Message.set_secondsremaining(again.Message.secondsremaining());
  }
  void EndAt(UtcTime time) {
    stored_.Message.set_secondsremaining(
        static_cast<int32_t>(std::chrono::floor<std::chrono::seconds>(time - stored_.At).count()));
  }

 private:
  Received<dtos::store::UnitOffer> stored_;
  std::deque<UnitInAppPurchase> units_;
};

}  // namespace game
