#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/connection/server_request.h"
#include "client/player/store/purchase_result.h"
#include "engine/app/services.h"
#include "engine/core/relay.h"
#include "engine/device/platform_accounts.h"
#include "schemas/protocol/store.pb.h"
#include "schemas/store_config.pb.h"

namespace game {

class ResourceManagerService;

/// Purchases with money. The player pays in the platform's store, and our server then checks the receipt and hands over
/// the goods. Only after that is the purchase confirmed to the platform, which delivers it again until then, also after
/// a restart.
class IAPService final : public Object, public IInitializationService, public IDisposable {
 public:
  /// How long to wait if the server can't check a receipt just now.
  static constexpr double RETRY_SECONDS = 60;

  IAPService(IPurchases& platform, MainConnection& connection, ResourceManagerService& resources);

  /// Always, because the game can be played without purchases.
  bool IsInitialized() const override { return true; }

  bool PurchasesAvailable() const { return state_ == State::Available; }
  Signal<> StoreAvailabilityChanged;

  /// The price as the platform writes it. Empty while purchases aren't available, and "?" for an unknown product.
  std::string GetLocalizedPrice(const std::string& productId) const;

  /// While the platform's store is still being opened, only the latest purchase waits for it.
  void Purchase(const std::string& productId, PurchaseResultHandler done);

  /// For testers: completes all purchases with the platform, and nobody gets anything for them.
  void DebugCompleteAllPendingPurchases();

  void Dispose() override;

 private:
  enum class State { Initializing, Available, Unavailable };

  void Initialize(const core::StoreConfig& store);
  void OnInitialized();
  void OnInitializeFailed(const std::string& reason);

  void ProcessPurchase(const StoreProduct& purchase);
  void ValidateReceipt();
  void ReceiptValidated();
  Routine ProcessLater(StoreProduct purchase);
  void OnPurchaseFailed(const std::string& productId, const std::string& error,
                        PurchaseResult result = PurchaseResult::Failed);
  void Finish(const std::string& productId, PurchaseResult result);

  IPurchases& platform_;
  State state_ = State::Initializing;
  std::string requestedProduct_;                         // until the platform's store is open
  std::map<std::string, PurchaseResultHandler> buyers_;  // by product

  ServerRequest validation_;
  std::optional<StoreProduct> currentPurchase_;  // whose receipt is being checked
  std::vector<StoreProduct> pendingPurchases_;   // the latest is checked next

  Relay<> initialized_;
  Relay<const std::string&> initializeFailed_;
  Relay<const StoreProduct&> purchasePending_;
  Relay<const std::string&> purchaseDeferred_;
  Relay<const std::string&, const std::string&> purchaseFailed_;
};

/// The pack's price in money.
std::string GetPriceTag(const dtos::store::HCInAppPurchase& pack);

}  // namespace game
