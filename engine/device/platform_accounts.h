// Services for which the player has an account with the platform. Their events are raised on the main thread, and never
// inside the call that asked.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"

namespace game {

/// A consumable product, with the ids under which the platforms' stores list it.
struct ProductDefinition {
  std::string Id;
  std::string IosId;
  std::string AndroidId;
};

/// A product as the store offers it, in the player's language and currency.
struct StoreProduct {
  std::string Id;
  bool IsAvailable = false;
  std::string Title;
  std::string Description;
  double Price = 0;
  std::string PriceText;
  std::string CurrencyCode;
  // These two are set while a purchase of the product is pending.
  std::string TransactionId;
  std::string Receipt;
};

/// Purchases with real money.
class IPurchases {
 public:
  virtual ~IPurchases() = default;

  /// Answers with `Initialized` or `InitializeFailed`. Then purchases that were never confirmed are delivered again.
  virtual void Initialize(const std::vector<ProductDefinition>& products) = 0;
  /// Empty until the store is initialised.
  virtual const std::vector<StoreProduct>& Products() const = 0;
  /// Answers with `PurchasePending`, `PurchaseDeferred` or `PurchaseFailed`.
  virtual void Purchase(const std::string& productId) = 0;
  /// Completes the product's pending purchase, if it has one.
  virtual void Confirm(const std::string& productId) = 0;

  Event<> Initialized;
  Event<const std::string& /*reason*/> InitializeFailed;
  /// The player has paid. The purchase stays pending, across restarts, until it is confirmed.
  Event<const StoreProduct&> PurchasePending;
  /// The purchase waits for somebody's approval, such as a parent's.
  Event<const std::string& /*productId*/> PurchaseDeferred;
  Event<const std::string& /*productId*/, const std::string& /*reason*/> PurchaseFailed;
};

/// Why a request to the game services failed. The code is 0 if it didn't.
struct GameServicesError {
  int Code = 0;
  std::string Message;

  explicit operator bool() const { return Code != 0; }
};

/// A proof of the player's identity that the server can check with a public key.
struct IdentitySignature {
  uint64_t Timestamp = 0;
  std::string Salt;
  std::string Signature;
  std::string PublicKeyUrl;
};

/// The sign-in to the platform's game services. A platform proves the player's identity to our server either with an
/// auth code or with a signature. Neither may be logged.
class IGameServices {
 public:
  virtual ~IGameServices() = default;

  /// Answers with `ConnectionFinished`.
  virtual void Connect() = 0;
  virtual void Disconnect() = 0;
  virtual bool IsConnected() const = 0;
  /// Id and name are empty unless connected.
  virtual std::string PlayerId() const = 0;
  virtual std::string PlayerName() const = 0;
  /// Answers with `AuthCodeReceived`. A code can be used only once.
  virtual void RequestAuthCode(const std::string& serverClientId) = 0;
  /// Answers with `SignatureReceived`.
  virtual void RequestSignature() = 0;

  Event<const GameServicesError&> ConnectionFinished;
  Event<const GameServicesError&, const std::string& /*code*/> AuthCodeReceived;
  Event<const GameServicesError&, const IdentitySignature&> SignatureReceived;
};

}  // namespace game
