#include <gmock/gmock.h>

#include <limits>

#include "client/menus/store/store_screen.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "engine/scene/instantiate.h"
#include "server/inventory.h"
#include "tests/client/menus/game_user.h"

namespace game {
namespace {

/// Somebody in the store, who has reached the first arena. The first unit on offer is the raiders.
class Customer : public GameUser {
 public:
  explicit Customer(OnlineGame& game, bool canPay = true) : GameUser(game), game_(game), canPay_(canPay) {
    SwitchOnPurchases();
    ReachMenu();
    Edit([&](server::Account& account) {
      account.add_progress()->set_siegeswon(2);
      account.set_lastloginrewardday(std::numeric_limits<int64_t>::max());  // no calendar comes in the way
      account.clear_wallet();
      dtos::store::UnitOffer& offer = *account.mutable_unitoffer();
      offer.clear_unitslisting();
      for (const char* id : {"raiders", "berserker", "windwalker", "wolves", "bombard", "lantern"}) {
        offer.add_unitslisting()->set_id(id);
      }
    });
  }

  void Restart() {
    Relaunch();
    SwitchOnPurchases();
    ReachMenu();
  }

  PurchasesStandIn& Platform() { return Client.Use()->GetDevice().StandIns().Purchases; }
  Wealth Wallet() { return GetWealth(Account().wallet()); }
  void SetWallet(const Wealth& wealth) {
    Edit([&](server::Account& account) { SetWealth(account.mutable_wallet(), wealth); });
  }
  int32_t CountRaiders() { return server::FindUnit(Account(), "raiders")->xp(); }

  void OpenRaiders() {
    Tap("MainMenu/Store");
    Tap(OnScreen("Units/Price").At(0));
    Expect("Raiders");
  }
  bool IsInStore() { return Player().Sees("Shelf") && !Player().Sees("Ribbon"); }

 private:
  /// Before the game asks for them.
  void SwitchOnPurchases() {
    Platform().Works = canPay_;
    for (const auto& [id, price] : {std::pair("gems_handful", 0.99),
                                    {"gems_pile", 4.99},
                                    {"gems_sack", 9.99},
                                    {"gems_chest", 19.99},
                                    {"gems_wagon", 49.99}}) {
      Platform().Prices[id] = price;
    }
  }

  OnlineGame& game_;
  bool canPay_;
};

TEST(Store, LeadsFromAUnitToTheGemsAndBack) {
  OnlineGame game;
  Customer customer(game);
  customer.SetWallet({.Gold = 750, .Gems = 200});
  const int32_t before = customer.CountRaiders();
  customer.OpenRaiders();
  customer.Expect("Each copy costs more than the last.");
  customer.TakePictures("store_buy_unit");
  customer.Tap("All/Buy");
  customer.Expect("Not enough gold");
  customer.TakePicture("store_missing_gold");
  customer.Tap(OnScreen::Text("600"));  // for the 12,000 that are missing
  customer.Expect("Not enough gems");
  customer.TakePicture("store_missing_gems");
  customer.Tap(OnScreen::Text("4.99 XTS"));
  customer.Expect("Sold out");
  EXPECT_EQ(customer.CountRaiders(), before + 50);
  EXPECT_EQ(customer.Wallet(), Wealth{.Gems = 200 + 500 - 600});
  customer.Player().WaitUntilGone("Busy");
  customer.TakePicture("store_sold_out");
  customer.Player().PressBack();
  customer.Player().Wait(0.5);
  EXPECT_TRUE(customer.IsInStore());
}

TEST(Store, LeadsFromAKeyToTheGemsAndToItsContents) {
  OnlineGame game;
  Customer customer(game);
  customer.SetWallet({.Gems = 140});
  const int32_t before = customer.CountRaiders();
  customer.Tap("MainMenu/Store");
  customer.Player().WaitUntilUsable(OnScreen("Keys/Price").At(0));
  const OnScreen price = OnScreen::Text("150").Inside("Keys").At(0);
  customer.Player().ScrollTo(price);
  customer.Tap(price);
  customer.Tap("Body/Rush");
  customer.Expect("Not enough gems");
  customer.Tap(OnScreen::Text("0.99 XTS"));  // for the 10 that are missing
  customer.Player().WaitFor("reveal/Screen");
  EXPECT_LT(customer.Wallet().Gems, 140);  // the key holds some itself
  EXPECT_GT(customer.CountRaiders(), before);
  customer.SkipReveal();
  EXPECT_TRUE(customer.IsInStore());
}

TEST(Store, AKeyIsPaidOnceThoughTheLinkBreaksMeanwhile) {
  OnlineGame game;
  Customer customer(game);
  customer.SetWallet({.Gems = 100});
  customer.Tap("MainMenu/Store");
  customer.Tap(OnScreen("Keys/Price").At(0));
  customer.Client.Network->Wires.back()->Stall(server::Wire::CLIENT);
  customer.Tap("Body/Rush");
  customer.Player().PressBack();
  customer.Player().Wait(1);
  EXPECT_TRUE(customer.Player().Sees("Body")) << "nobody can leave in the middle of a purchase";
  EXPECT_EQ(customer.Wallet().Gems, 100 - 10);
  customer.Client.CutLinks();
  customer.Player().WaitFor("reveal/Screen");
  game.RunFor(1);
  EXPECT_EQ(customer.Wallet().Gems, 100 - 10);
}

TEST(Store, ACancelAtAnyStepBuysNothing) {
  OnlineGame game;
  Customer customer(game);
  customer.Platform().Choice = PurchasesStandIn::PlayerChoice::Cancel;
  const std::vector<std::string> steps = {"10", "1", "0.99 XTS"};
  for (size_t depth = 0; depth <= steps.size(); ++depth) {
    customer.OpenRaiders();
    for (size_t i = 0; i < depth; ++i) customer.Tap(OnScreen::Text(steps[i]).Inside("Buy"));
    if (depth < steps.size()) {
      customer.Player().Wait(0.5);
      customer.Player().PressBack();
    }
    customer.Player().WaitUntilGone("Ribbon");
    EXPECT_TRUE(customer.IsInStore()) << depth;
    EXPECT_EQ(customer.Wallet(), Wealth());
    customer.Player().PressBack();
    customer.ReachMenu();
  }
}

TEST(Store, PaidGemsSurviveAKilledGame) {
  OnlineGame game;
  Customer customer(game);
  int32_t gems = 0;
  // From before the receipt is sent to after the verdict has come.
  for (const int steps : {2, 3, 4, 6}) {
    customer.Tap("Gems");
    customer.Player().WaitUntilUsable(OnScreen::Text("0.99 XTS"));
    customer.Player().Wait(1);
    customer.Player().Tap(OnScreen::Text("0.99 XTS"));
    for (int i = 0; i < steps; ++i) game.Step();
    customer.Client.Kill();
    customer.Restart();
    game.RunFor(2);
    EXPECT_EQ(customer.Wallet().Gems, gems += 80) << "killed after " << steps << " steps";
    for (const StoreProduct& product : customer.Platform().Products()) EXPECT_EQ(product.TransactionId, "");
  }
}

TEST(Store, StaysOpenWhenAnOfferEnds) {
  OnlineGame game;
  const auto getTimeToMidnight = [&] {
    return std::chrono::ceil<std::chrono::days>(game.Server.Now()) - game.Server.Now();
  };
  const auto waitUntilMidnight = [&](std::chrono::milliseconds before) {
    game.RunFor(std::chrono::duration<double>(getTimeToMidnight() - before).count());
  };
  game.Server.Step(getTimeToMidnight() - std::chrono::minutes(2));
  Customer customer(game);
  customer.SetWallet({.Gold = 100});
  customer.OpenRaiders();
  customer.Client.Network->Wires.back()->Stall(server::Wire::CLIENT);
  waitUntilMidnight(std::chrono::seconds(-2));
  EXPECT_TRUE(customer.IsInStore()) << "the popup closes with its offer";
  EXPECT_FALSE(customer.Player().Sees(OnScreen::Text("Sold out"))) << "while the next offer is on its way";
  customer.Client.Network->Wires.back()->Stall(server::Wire::CLIENT, false);
  EXPECT_GT(customer.Account().unitoffer().endsutc(), ToEpochSeconds(game.Server.Now()));

  // The same again, with a purchase that comes too late. The next offer can't hold a unit of a house that is still new.
  game.Server.Game().EditAccount(customer.Data().PlayerID(), [](server::Account& account) {
    account.mutable_unitoffer()->mutable_unitslisting()->rbegin()->set_id("wolves");
  });
  game.Server.Step(std::chrono::hours(24) - std::chrono::seconds(60));
  game.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 5);
  customer.Tap(OnScreen("Units/Price").At(5));  // the cheapest
  customer.Player().WaitUntilUsable("One/Buy");
  waitUntilMidnight(std::chrono::milliseconds(500));
  customer.Client.Network->Wires.back()->Stall(server::Wire::SERVER);
  customer.Tap("One/Buy");
  waitUntilMidnight(std::chrono::seconds(-1));
  customer.Client.Network->Wires.back()->Stall(server::Wire::SERVER, false);
  customer.Expect("Nothing bought");
  customer.TakePicture("store_not_bought");
  EXPECT_EQ(customer.Wallet().Gold, 100);
  customer.Tap("Confirm");
  customer.Player().WaitUntilGone("Ribbon");
  customer.Tap(OnScreen("Units/Price").At(5));
  customer.Tap("One/Buy");
  game.RunFor(1);
  EXPECT_LT(customer.Wallet().Gold, 100);
}

TEST(Store, AdvertisesOnlyWhatIsNotSoldOut) {
  OnlineGame game;
  Customer customer(game);
  customer.Edit(
      [](server::Account& account) { account.mutable_unitoffer()->mutable_unitslisting(0)->set_purchasedamount(50); });
  const Ref<SceneObject> banner =
      Instantiate(*customer.Client.Use()->GetAssets().Load<SceneObject>("menus/versus/news/store.yaml"));
  customer.Player().Wait(0.1);
  std::vector<std::string> units;
  for (const auto& unit : banner->GetComponentInChildren<UnitStoreItemCollectionDisplay>()->ProcessedData()) {
    units.push_back(unit->Stored().id());
  }
  EXPECT_THAT(units, testing::ElementsAre("berserker", "windwalker"));
}

TEST(Store, LooksFinishedWhateverItLacks) {
  OnlineGame game;
  Customer customer(game, false);
  customer.SetWallet({.Gold = 12480, .Gems = 365});
  Translations& translations = customer.Client.Use()->GetTranslations();
  for (const std::string language : {"en", "de"}) {
    translations.SetCurrentLanguage(language);
    const auto takePicture = [&](const std::string& name) {
      customer.Player().Wait(1.2);
      customer.TakePicture("store_" + name + "_" + language);
    };
    customer.Tap("MainMenu/Store");
    takePicture("units");
    customer.Tap("Gems");
    takePicture("without_purchases");
    EXPECT_FALSE(customer.Player().Sees(OnScreen::Text("0.99 XTS")));
    customer.Tap(OnScreen::Text("750"));
    customer.Tap("Buttons/Buy");
    customer.Player().WaitFor("NotAvailable");
    takePicture("missing_gems_without_purchases");
    customer.Tap("NotAvailable/Ok");
    customer.Player().WaitUntilGone("Ribbon");
    EXPECT_TRUE(customer.IsInStore());
    customer.Player().PressBack();

    dtos::store::UnitOffer offer = customer.Account().unitoffer();
    offer.set_secondsremaining(3600);
    for (dtos::store::UnitInAppPurchase& unit : *offer.mutable_unitslisting()) unit.set_purchasedamount(50);
    ServerConnection().Publish(msgtypes::UnitOffer, offer);
    customer.Tap("MainMenu/Store");
    takePicture("all_sold_out");
    ServerConnection().Publish(msgtypes::InAppPurchases, dtos::store::InAppPurchases());
    ServerConnection().Publish(msgtypes::UnitOffer, dtos::store::UnitOffer());
    takePicture("without_catalogue");
    customer.Player().PressBack();
    customer.SetWallet({.Gold = 12480, .Gems = 365});  // which brings the goods back
  }
}

}  // namespace
}  // namespace game
