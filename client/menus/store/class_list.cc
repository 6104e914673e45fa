#include "client/menus/store/class_list.h"

#include "client/menus/store/buy_popups.h"
#include "client/menus/store/store_items.h"
#include "client/menus/store/store_screen.h"
#include "client/menus/store/store_widgets.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterStore(ClassRegistry& classes) {
  classes.Register<BuyHardCurrencyPopup>("BuyHardCurrencyPopup");
  classes.Register<BuySoftCurrencyPopup>("BuySoftCurrencyPopup");
  classes.Register<BuyUnitPopup>("BuyUnitPopup");
  classes.Register<CurrencyProductStyleLibrary>("CurrencyProductStyleLibrary");
  classes.Register<HardCurrencyStoreItemCollectionDisplay>("HardCurrencyStoreItemCollectionDisplay");
  classes.Register<HardCurrencyStoreItemDisplay>("HardCurrencyStoreItemDisplay");
  classes.Register<InsufficientHardCurrencyPopup>("InsufficientHardCurrencyPopup");
  classes.Register<InsufficientSoftCurrencyPopup>("InsufficientSoftCurrencyPopup");
  classes.Register<KeyStoreItemCollectionDisplay>("KeyStoreItemCollectionDisplay");
  classes.Register<KeyStoreItemDisplay>("KeyStoreItemDisplay");
  classes.Register<OpenStoreButton>("OpenStoreButton");
  classes.Register<PurchaseButton>("PurchaseButton");
  classes.Register<SoftCurrencyStoreItemCollectionDisplay>("SoftCurrencyStoreItemCollectionDisplay");
  classes.Register<SoftCurrencyStoreItemDisplay>("SoftCurrencyStoreItemDisplay");
  classes.Register<StoreScreen>("StoreScreen");
  classes.Register<StoreUnitPortrait>("StoreUnitPortrait");
  classes.Register<UnitOfferDisplay>("UnitOfferDisplay");
  classes.Register<UnitStoreItemCollectionDisplay>("UnitStoreItemCollectionDisplay");
  classes.Register<UnitStoreItemDisplay>("UnitStoreItemDisplay");
}

}  // namespace game
