#include "client/menus/store/class_list.h"

#include "client/menus/store/buy_popups.h"
#include "client/menus/store/store_items.h"
#include "client/menus/store/store_screen.h"
#include "client/menus/store/store_widgets.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterStore(ClassRegistry& classes) {
  classes.Register<BuyHardCurrencyPopup>();
  classes.Register<BuySoftCurrencyPopup>();
  classes.Register<BuyUnitPopup>();
  classes.Register<CurrencyProductStyleLibrary>();
  classes.Register<HardCurrencyStoreItemCollectionDisplay>();
  classes.Register<HardCurrencyStoreItemDisplay>();
  classes.Register<InStockFilter>();
  classes.Register<InsufficientHardCurrencyPopup>();
  classes.Register<InsufficientSoftCurrencyPopup>();
  classes.Register<KeyStoreItemCollectionDisplay>("KeyStoreItemCollectionDisplay");
  classes.Register<KeyStoreItemDisplay>();
  classes.Register<OpenStoreButton>();
  classes.Register<PurchaseButton>();
  classes.Register<SoftCurrencyStoreItemCollectionDisplay>("SoftCurrencyStoreItemCollectionDisplay");
  classes.Register<SoftCurrencyStoreItemDisplay>();
  classes.Register<StoreScreen>();
  classes.Register<StoreUnitPortrait>();
  classes.Register<UnitOfferDisplay>();
  classes.Register<UnitStoreItemCollectionDisplay>("UnitStoreItemCollectionDisplay");
  classes.Register<UnitStoreItemDisplay>();
}

}  // namespace game
