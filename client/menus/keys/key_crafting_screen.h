#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/menus/keys/forge_display.h"

namespace game {

/// Shows what a key holds, and offers what can be done with it. That depends on the data of the event that opens it:
///
///     "key" with "forge"      charges the key, or finishes it at once for hard currency
///     "key" with "hcCost"     buys the key for hard currency
///     "key" of the type Bonus leads to the next battle that counts for it, with "NextZoziz" or "NextBattle"
///     "key"                   nothing
///
/// The displays of a key below it get the key. menus/keys/key_dialog.yaml shows its fields.
class KeyCraftingScreen final : public SceneComponent, public IEventSender, public IInputReceiver, public IUpdatable {
 public:
  /// The back key and the cross ask the screen, which stays open while the server is at work.
  static constexpr char CANCEL_INPUT[] = "Cancel";
  static constexpr char CONTINUE_INPUT[] = "Continue";
  /// The player is back from the store, with "PurchaseResult".
  static constexpr char CONTINUE_TRANSACTION_INPUT[] = "ContinueTransaction";

  static constexpr char CLOSE_EVENT[] = "Close";
  /// With "reward", or right after the request that opens the key.
  static constexpr char GACHA_EVENT[] = "Gacha";
  /// The player has too few gems. It carries the pack that would suffice, as the "Product".
  static constexpr char PURCHASE_CURRENCY_EVENT[] = "BuyTradeInProduct";
  /// The key isn't sold at that price any more.
  static constexpr char PURCHASE_FAILED_EVENT[] = "Failed";

  static constexpr DataKey<Shared<core::GachaKey>> KEY_PARAMETER{"key"};
  static constexpr DataKey<Shared<Forge>> FORGE_PARAMETER{"forge"};
  static constexpr DataKey<int> BUY_COST_PARAMETER{"hcCost"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void FlowUpdate(bool active) override;

 private:
  void Fill(const EventData& eventData);
  void RefreshForge();
  void ShowButtons();
  void ShowTimeAndPrice();
  bool IsWaitingForServer() const;

  void Craft();
  void RushOrBuy();
  void Rush();
  void Buy();
  void Close();
  Routine AwaitCharge();
  Routine AwaitRush();
  Routine AwaitPurchase();
  /// Whether the player has that much. If not, the player is told, and the action is carried out after a purchase.
  bool HasHardCurrency(int32_t price, void (KeyCraftingScreen::*action)());

  Ref<SceneObject> keyBackgroundNormal_;
  Ref<SceneObject> keyBackgroundCharging_;
  Ref<DynamicLocalize> keyOriginLabel_;
  Ref<SceneObject> craftButton_;
  Ref<DynamicLocalize> craftTimeLabel_;  // on the button, and also below the key while it charges
  Ref<SceneObject> timeLeft_;
  Ref<SceneObject> rushBuyButton_;
  Ref<DynamicLocalize> rushBuyLabel_;
  Ref<PriceDisplay> rushBuyPrice_;
  Term rushKeyTerm_, buyKeyTerm_;
  Ref<SceneObject> nextZozizButton_, nextBattleButton_;  // for the keys that come from winning
  Ref<SceneObject> loadingIndicator_;
  Ref<SceneObject> anotherKeyCraftingIndicator_;
  Ref<TimeLocalizations> timeLocalizations_;
  Ref<KeyStyleLibrary> keyStyles_;

  Shared<core::GachaKey> key_;
  Shared<Forge> forge_;  // null if the key is in none
  int32_t storeHcCost_ = -1;
  RoutineHandle work_;  // runs while the server is asked for something
  void (KeyCraftingScreen::*currentTransaction_)() = nullptr;
  int32_t shownSeconds_ = -1;
};

}  // namespace game
