#include "client/player/store/iap_service.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "client/platform/analytics.h"
#include "client/platform/current_device.h"
#include "engine/app/routine_runner.h"

namespace game {
namespace {

/// With this, the platform says that the player has closed its dialog.
constexpr char CANCELLED_REASON[] = "Cancelled";

/// Some platforms wrap the receipt into a JSON object.
std::string ProcessReceipt(const std::string& receipt) {
  const nlohmann::json json = nlohmann::json::parse(receipt, nullptr, /*allow_exceptions=*/false);
  const auto inner = json.is_object() ? json.find("receipt") : json.end();
  return inner != json.end() && inner->is_string() ? inner->get<std::string>() : receipt;
}

}  // namespace

IAPService::IAPService(IPurchases& platform, MainConnection& connection, ResourceManagerService& resources)
    : platform_(platform),
      validation_(connection),
      initialized_(platform.Initialized),
      initializeFailed_(platform.InitializeFailed),
      purchasePending_(platform.PurchasePending),
      purchaseDeferred_(platform.PurchaseDeferred),
      purchaseFailed_(platform.PurchaseFailed) {
  initialized_.Subscribe<&IAPService::OnInitialized>(this);
  initializeFailed_.Subscribe<&IAPService::OnInitializeFailed>(this);
  purchasePending_.Subscribe<&IAPService::ProcessPurchase>(this);
  purchaseFailed_.Subscribe(this, [this](const std::string& productId, const std::string& reason) {
    OnPurchaseFailed(productId, "OnPurchaseFailed: " + reason,
                     reason == CANCELLED_REASON ? PurchaseResult::Canceled : PurchaseResult::Failed);
  });
  purchaseDeferred_.Subscribe(this, [this](const std::string& productId) {
    Log::Info("[PurchaseExecuter] Purchase deferred: {}", productId);
    Finish(productId, PurchaseResult::Canceled);
  });
  validation_.Answered.Subscribe<&IAPService::ReceiptValidated>(this);
  resources.LoadConfiguration<core::StoreConfig>()->Finished(this, [this](const auto& store) { Initialize(*store); });
}

void IAPService::Dispose() { validation_.Answered.Clear(); }

// ---- The platform's store

void IAPService::Initialize(const core::StoreConfig& store) {
  Log::Info("[IAPService] Initialize");
  std::vector<ProductDefinition> products;
  for (const core::PlatformProduct& product : store.products()) {
    products.push_back({product.id(), product.iosid(), product.androidid()});
  }
  platform_.Initialize(products);
}

void IAPService::OnInitialized() {
  state_ = State::Available;
  Log::Info("[PurchaseExecuter] Available items:");
  for (const StoreProduct& product : platform_.Products()) {
    if (product.IsAvailable) Log::Info("{} - {} - {}", product.Id, product.Title, product.PriceText);
  }
  if (!requestedProduct_.empty()) platform_.Purchase(std::exchange(requestedProduct_, {}));
  StoreAvailabilityChanged.Raise();
}

void IAPService::OnInitializeFailed(const std::string& reason) {
  state_ = State::Unavailable;
  OnPurchaseFailed(std::exchange(requestedProduct_, {}), "OnInitializeFailed: " + reason);
}

std::string IAPService::GetLocalizedPrice(const std::string& productId) const {
  if (!PurchasesAvailable()) return "";
  for (const StoreProduct& product : platform_.Products()) {
    if (product.IsAvailable && product.Id == productId) return product.PriceText;
  }
  return "?";
}

void IAPService::DebugCompleteAllPendingPurchases() {
  for (const StoreProduct& product : std::vector(platform_.Products())) platform_.Confirm(product.Id);
}

// ---- Purchases

void IAPService::Purchase(const std::string& productId, PurchaseResultHandler done) {
  Log::Info("[InAppPurchases] Start IAP for {}", productId);
  Finish(productId, PurchaseResult::Failed);
  buyers_.insert_or_assign(productId, std::move(done));
  if (state_ == State::Available) return platform_.Purchase(productId);
  if (state_ == State::Unavailable) return OnPurchaseFailed(productId, "Purchases aren't available");
  Finish(std::exchange(requestedProduct_, productId), PurchaseResult::Failed);
}

void IAPService::ProcessPurchase(const StoreProduct& purchase) {
  if (currentPurchase_) {
    Log::Info("[PurchaseExecuter] ProcessPurchase already validating, adding to queue: {}", purchase.Id);
    return pendingPurchases_.push_back(purchase);
  }
  Log::Info("[PurchaseExecuter] ProcessPurchase: {}", purchase.Id);
  currentPurchase_ = purchase;
  ValidateReceipt();
}

void IAPService::ValidateReceipt() {
  Log::Info("[InAppPurchases] ValidateReceipt");
  dtos::store::Purchase purchase;
  purchase.set_id(currentPurchase_->Id);
  purchase.set_rtype(CurrentDevice().Facts().Platform == Platform::Ios ? dtos::store::IOS : dtos::store::Google);
  purchase.set_receipt(ProcessReceipt(currentPurchase_->Receipt));
  validation_.Ask(msgtypes::Purchase, purchase, {msgtypes::PurchaseBundleValidated});
}

void IAPService::ReceiptValidated() {
  const StoreProduct purchase = *std::exchange(currentPurchase_, std::nullopt);
  const auto* verdict = validation_.Answer<dtos::store::PurchaseBundleValidated>();
  if (!verdict) {
    Log::Warning("[InAppPurchases] The receipt for {} can't be checked yet", purchase.Id);
    RoutineRunner::Run(ProcessLater(purchase));
    Finish(purchase.Id, PurchaseResult::Failed);
  } else if (verdict->success() && verdict->id() == purchase.Id) {
    Log::Info("[InAppPurchases] ValidateSuccess");
    platform_.Confirm(purchase.Id);
    Analytics::LogPurchase(purchase);
    Finish(purchase.Id, PurchaseResult::Success);
  } else {
    // It stays unconfirmed, so the next run tries again.
    OnPurchaseFailed(purchase.Id, "Backend not validated");
  }
  if (currentPurchase_ || pendingPurchases_.empty()) return;
  const StoreProduct next = std::move(pendingPurchases_.back());
  pendingPurchases_.pop_back();
  ProcessPurchase(next);
}

Routine IAPService::ProcessLater(StoreProduct purchase) {
  co_await RealSeconds(RETRY_SECONDS);
  ProcessPurchase(purchase);
}

void IAPService::OnPurchaseFailed(const std::string& productId, const std::string& error, PurchaseResult result) {
  Log::Info("[PurchaseExecuter] OnPurchaseFailed, Failed error: {} item {}", error, productId);
  Finish(productId, result);
}

void IAPService::Finish(const std::string& productId, PurchaseResult result) {
  if (const auto buyer = buyers_.extract(productId)) buyer.mapped()(result);
}

std::string GetPriceTag(const dtos::store::HCInAppPurchase& pack) {
  return Services::Get<IAPService>().GetLocalizedPrice(pack.id());
}

}  // namespace game
