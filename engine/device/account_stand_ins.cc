#include "engine/device/account_stand_ins.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/device/random_id.h"

namespace game {
namespace {

std::string PendingPurchaseKey(const std::string& productId) { return "StandInPendingPurchase-" + productId; }

std::string MakeReceipt(const StoreProduct& product) {
  return product.TransactionId.empty() ? "" : fmt::format("stand-in:{}:{}", product.Id, product.TransactionId);
}

}  // namespace

void PurchasesStandIn::Initialize(const std::vector<ProductDefinition>& products) {
  Record("Initialize({} products)", products.size());
  AnswerLater([this, products] { FinishInitialize(products); });
}

void PurchasesStandIn::FinishInitialize(const std::vector<ProductDefinition>& definitions) {
  products_.clear();
  if (!Works) return InitializeFailed.Raise("PurchasingUnavailable");
  for (const ProductDefinition& definition : definitions) {
    const StoreProduct& product = products_.emplace_back(MakeProduct(definition.Id));
    if (!product.TransactionId.empty()) AnswerLater([this, product] { PurchasePending.Raise(product); });
  }
  Initialized.Raise();
}

StoreProduct PurchasesStandIn::MakeProduct(const std::string& productId) const {
  StoreProduct product;
  product.Id = productId;
  product.TransactionId = settings_.GetString(PendingPurchaseKey(productId));
  product.Receipt = MakeReceipt(product);
  if (const auto price = Prices.find(productId); price != Prices.end()) {
    product.IsAvailable = true;
    product.Title = productId;
    product.Price = price->second;
    product.CurrencyCode = "XTS";  // reserved for testing
    product.PriceText = fmt::format("{:.2f} {}", product.Price, product.CurrencyCode);
  }
  return product;
}

void PurchasesStandIn::Purchase(const std::string& productId) {
  Record("Purchase({})", productId);
  AnswerLater([this, productId] { FinishPurchase(productId); });
}

void PurchasesStandIn::FinishPurchase(const std::string& productId) {
  const auto product = std::ranges::find(products_, productId, &StoreProduct::Id);
  if (!Works) {
    PurchaseFailed.Raise(productId, "PurchasingUnavailable");
  } else if (product == products_.end() || !product->IsAvailable) {
    PurchaseFailed.Raise(productId, "ProductUnavailable");
  } else if (!product->TransactionId.empty()) {
    PurchaseFailed.Raise(productId, "PurchaseAlreadyPending");
  } else if (Choice == PlayerChoice::Cancel) {
    PurchaseFailed.Raise(productId, "Cancelled");
  } else if (Choice == PlayerChoice::AskForApproval) {
    PurchaseDeferred.Raise(productId);
  } else {
    product->TransactionId = RandomId();
    product->Receipt = MakeReceipt(*product);
    settings_.SetString(PendingPurchaseKey(productId), product->TransactionId);
    // Handlers get a copy, because one of them may confirm the purchase.
    PurchasePending.Raise(StoreProduct(*product));
  }
}

void PurchasesStandIn::Confirm(const std::string& productId) {
  Record("Confirm({})", productId);
  const auto product = std::ranges::find(products_, productId, &StoreProduct::Id);
  if (!Works || product == products_.end()) return;
  settings_.Delete(PendingPurchaseKey(productId));
  product->TransactionId.clear();
  product->Receipt.clear();
}

void GameServicesStandIn::Connect() {
  Record("Connect()");
  AnswerLater([this] {
    isConnected_ = Works;
    ConnectionFinished.Raise(AccountError());
  });
}

void GameServicesStandIn::Disconnect() {
  Record("Disconnect()");
  isConnected_ = false;
}

void GameServicesStandIn::RequestAuthCode(const std::string& serverClientId) {
  Record("RequestAuthCode({})", serverClientId);
  AnswerLater([this] {
    const GameServicesError error = AccountError();
    AuthCodeReceived.Raise(error, error ? "" : MakeProof());
  });
}

void GameServicesStandIn::RequestSignature() {
  Record("RequestSignature()");
  AnswerLater([this] {
    const GameServicesError error = AccountError();
    IdentitySignature signature;
    if (!error) signature.Signature = MakeProof();
    SignatureReceived.Raise(error, signature);
  });
}

GameServicesError GameServicesStandIn::AccountError() const {
  if (!Works) return {1, "The game services are not available"};
  if (!isConnected_) return {2, "Not signed in"};
  return {};
}

std::string GameServicesStandIn::MakeProof() const { return fmt::format("stand-in:{}:{}", AccountId, RandomId()); }

}  // namespace game
