#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/device/platform_accounts.h"
#include "engine/device/settings_store.h"
#include "engine/device/stand_in.h"

namespace game {

/// A store in which no money moves. Its receipts read "stand-in:<product id>:<transaction id>".
class PurchasesStandIn final : public IPurchases, public StandIn {
 public:
  enum class PlayerChoice { Pay, Cancel, AskForApproval };

  /// Pending purchases are kept in the settings, so that they are delivered again after a restart.
  explicit PurchasesStandIn(SettingsStore& settings) : settings_(settings) {}

  void Initialize(const std::vector<ProductDefinition>& products) override;
  const std::vector<StoreProduct>& Products() const override { return products_; }
  void Purchase(const std::string& productId) override;
  void Confirm(const std::string& productId) override;

  /// By product id; read when the store initialises. A product without a price is not available.
  std::map<std::string, double> Prices;
  /// What the player does in the store's dialog.
  PlayerChoice Choice = PlayerChoice::Pay;

 private:
  void FinishInitialize(const std::vector<ProductDefinition>& definitions);
  void FinishPurchase(const std::string& productId);
  StoreProduct MakeProduct(const std::string& productId) const;

  SettingsStore& settings_;
  std::vector<StoreProduct> products_;
};

/// Game services with one account. Its auth codes and signatures read "stand-in:<account id>:<random id>".
class GameServicesStandIn final : public IGameServices, public StandIn {
 public:
  void Connect() override;
  void Disconnect() override;
  bool IsConnected() const override { return isConnected_; }
  std::string PlayerId() const override { return isConnected_ ? AccountId : ""; }
  std::string PlayerName() const override { return isConnected_ ? AccountName : ""; }
  void RequestAuthCode(const std::string& serverClientId) override;
  void RequestSignature() override;

  std::string AccountId = "test-account";
  std::string AccountName = "Test Player";

 private:
  /// Why the account can't be used now, if it can't.
  GameServicesError AccountError() const;
  std::string MakeProof() const;

  bool isConnected_ = false;
};

}  // namespace game
