#include "client/developer/utilities/account_elements.h"

#include <fmt/format.h>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/content/documents.h"
#include "client/menus/boot/scenes.h"
#include "client/player/data/player_data_service.h"
#include "client/player/store/iap_service.h"
#include "schemas/store_config.pb.h"

namespace game {

void DebugScreenResetUser::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  input_ = CreateInput(DEFAULT_PLAYER_NAME);
  CreateButton("Reset", [this] { ResetUser(); });
}

void DebugScreenResetUser::ResetUser() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const std::string& token = input_->Text();
  token.empty() || token == DEFAULT_PLAYER_NAME ? player.ResetPlayerData() : player.ResetPlayerTo(token);
  LoadBootScene();
}

void DebugScreenIAPTester::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  const auto store = GetDocument<core::StoreConfig>();
  for (const core::PlatformProduct& product : store->products()) {
    const auto logResult = [](PurchaseResult result) {
      Log::Info("[DebugScreenIAPTester] Succeeded IAP: {}", result == PurchaseResult::Success ? "True" : "False");
    };
    const auto purchase = [this, logResult, id = product.id()] {
      Services::Get<IAPService>().Purchase(id, {this, logResult});
    };
    CreateButton(fmt::format("Product: {} - iOS: {} - Android: {}", product.id(), product.iosid(), product.androidid()),
                 purchase);
  }
}

std::string DebugScreenPrintServerName::ElementName() const {
  return "Server: " + Services::Get<NetworkManagerService>().CurrentServer();
}

}  // namespace game
