#include "protocol/countdowns.h"
#include "schemas/protocol/store.pb.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::store::InAppPurchases;
using dtos::store::Purchase;
using dtos::store::UnitOffer;

class StoreTest : public ServerTest {
 protected:
  static constexpr auto MIDNIGHT = 16h;  // after the start

  static Purchase Buy(const std::string& yaml) { return FromYaml<Purchase>(yaml); }
  static Purchase Redeem(const std::string& product, const std::string& receipt) {
    return Buy("{id: " + product + ", receipt: '" + receipt + "'}");
  }

  static std::vector<std::string> GetOfferedUnits(const TestClient& client) {
    std::vector<std::string> ids;
    const auto offer = client.Last<UnitOffer>();
    for (const auto& unit : offer.unitslisting()) ids.push_back(unit.id());
    return ids;
  }
  static std::vector<std::string> GetKeys(const TestClient& client) {
    std::vector<std::string> ids;
    const auto catalogue = client.Last<InAppPurchases>();
    for (const auto& key : catalogue.keysstorelisting()) ids.push_back(key.id());
    return ids;
  }
  static Wealth GetWallet(const TestClient& client) { return GetWealth(client.Last<dtos::inventory::WalletBalance>()); }

  TestClient& NewCustomer(const Wealth& wealth = {.Gold = 1000, .Gems = 100}) {
    TestClient& client = NewPlayer();
    Edit(client, [&](Account& account) { SetWealth(account.mutable_wallet(), wealth); });
    return client;
  }
};

TEST_F(StoreTest, OffersWhatThePlayerKnows) {
  TestClient& client = NewPlayer();
  EXPECT_THAT(GetKeys(client), ElementsAre("bronze"));
  EXPECT_THAT(GetOfferedUnits(client), testing::UnorderedElementsAre("knight", "queen", "totem", "shrine"));
  EXPECT_EQ(client.Last<UnitOffer>().secondsremaining(), std::chrono::seconds(MIDNIGHT).count());

  WinSiege(client, "first");
  WinSiege(client, "second");  // the last of the campaign
  Server.RunFor(1s);
  EXPECT_THAT(GetKeys(client), ElementsAre("silver", "bronze"));
  EXPECT_EQ(GetOfferedUnits(client).size(), 4) << "an offer stays as it is until it ends";

  Edit(client, [](Account& account) { account.mutable_unitoffer()->mutable_unitslisting(0)->set_id("lost"); });
  EXPECT_EQ(GetOfferedUnits(client).size(), 3) << "unless new game data lacks a unit, which no client could show";
}

/// Nothing in the store would present the house.
TEST_F(StoreTest, LeavesTheFirstUnitOfAHouseToTheKeys) {
  TestClient& client = NewRankedPlayer(500);
  const auto renewOffer = [&] { Edit(client, [](Account& account) { account.clear_unitoffer(); }); };
  renewOffer();
  EXPECT_THAT(GetOfferedUnits(client), testing::UnorderedElementsAre("knight", "queen", "totem", "shrine", "mortar"));
  Give(client, "witch", 1);
  renewOffer();
  EXPECT_THAT(GetOfferedUnits(client), testing::Contains("witch"));
}

TEST_F(StoreTest, SellsUnitsAtARisingPrice) {
  TestClient& client = NewCustomer({.Gold = 100, .Gems = 100});
  EXPECT_THAT(client.Ask(msgtypes::Purchase, Buy("{id: totem, amount: 1, expectedPrice: 10}")),
              ElementsAre(msgtypes::WalletBalance, msgtypes::Units));
  client.Ask(msgtypes::Purchase, Buy("{id: totem, amount: 2, expectedPrice: 50}"));
  EXPECT_EQ(GetWallet(client), (Wealth{.Gold = 40, .Gems = 100}));
  EXPECT_EQ(client.GetUnit("totem").xp(), 4);
  Reconnect(client);
  const auto offer = client.Last<UnitOffer>();
  EXPECT_EQ(std::ranges::find(offer.unitslisting(), "totem", &dtos::store::UnitInAppPurchase::id)->purchasedamount(),
            3);
}

TEST_F(StoreTest, SellsKeysAndGold) {
  TestClient& client = NewCustomer({.Gems = 47});
  EXPECT_THAT(client.Ask(msgtypes::Purchase, Buy("{id: bronze, expectedPrice: 2}")),
              ElementsAre(msgtypes::WalletBalance, msgtypes::Units, msgtypes::GachaReward));
  EXPECT_EQ(client.Last<dtos::inventory::GachaReward>().keyid(), "bronze");
  EXPECT_THAT(client.Ask(msgtypes::Purchase, Buy("{id: more_gold, expectedPrice: 40}")),
              ElementsAre(msgtypes::WalletBalance));
  EXPECT_EQ(GetWallet(client), (Wealth{.Gold = 1000, .Gems = 5}));
  client.Ask(msgtypes::Purchase, Buy("{id: custom_sc, amount: 17, expectedPrice: 2}"));
  EXPECT_EQ(GetWallet(client), (Wealth{.Gold = 1017, .Gems = 3}));
}

/// None of these is a cheat for certain, and none gets anything.
TEST_F(StoreTest, SellsNothingAtAnotherPrice) {
  TestClient& client = NewCustomer();
  for (const char* wish : {
           "{id: totem, amount: 1, expectedPrice: 9}",
           "{id: totem, amount: 1}",
           "{id: totem, expectedPrice: 10}",
           "{id: totem, amount: 6, expectedPrice: 210}",           // more than there are
           "{id: totem, amount: 2147483647, expectedPrice: -10}",  // where a sum in 32 bits would end
           "{id: pikemen, amount: 1, expectedPrice: 10}",          // not on offer
           "{id: bronze, expectedPrice: 1}",
           "{id: silver, expectedPrice: 4}",  // from an arena that the player hasn't reached
           "{id: lesson}",                    // not for sale
           "{id: gold, expectedPrice: 2}",
           "{id: custom_sc, amount: 17, expectedPrice: 1}",
           "{id: custom_sc}",
           "{id: custom_sc, amount: 2147483647, expectedPrice: 85899346}",
           "{id: gems}",  // without a receipt
           "{id: nothing}",
       }) {
    SCOPED_TRACE(wish);
    ExpectUnchanged(client, msgtypes::Purchase, Buy(wish), {msgtypes::InAppPurchases, msgtypes::UnitOffer});
  }
  ExpectRefused(client, msgtypes::Purchase, Buy("{id: totem, amount: -1, expectedPrice: 0}"), "amount is negative");

  TestClient& poor = NewCustomer({.Gold = 9, .Gems = 1});
  for (const char* wish : {"{id: totem, amount: 1, expectedPrice: 10}", "{id: bronze, expectedPrice: 2}",
                           "{id: gold, expectedPrice: 3}", "{id: custom_sc, amount: 17, expectedPrice: 2}"}) {
    ExpectUnchanged(poor, msgtypes::Purchase, Buy(wish), {msgtypes::InAppPurchases, msgtypes::UnitOffer});
  }
}

TEST_F(StoreTest, AReceiptPaysOnce) {
  TestClient& buyer = NewCustomer({});
  TestClient& thief = NewCustomer({});
  const Purchase purchase = Redeem("gems", "stand-in:gems:4711");
  for (TestClient* client : {&buyer, &buyer, &thief}) {
    EXPECT_THAT(client->Ask(msgtypes::Purchase, purchase),
                ElementsAre(msgtypes::WalletBalance, msgtypes::PurchaseBundleValidated));
    EXPECT_TRUE(client->Last<dtos::store::PurchaseBundleValidated>().success());
  }
  EXPECT_EQ(GetWallet(buyer), Wealth{.Gems = 50});
  EXPECT_EQ(GetWallet(thief), Wealth());

  const auto expectNoGoods = [&](const Purchase& forged) {
    ExpectUnchanged(buyer, msgtypes::Purchase, forged, {msgtypes::PurchaseBundleValidated});
    EXPECT_FALSE(buyer.Last<dtos::store::PurchaseBundleValidated>().success()) << forged.receipt();
  };
  expectNoGoods(Redeem("more_gems", "stand-in:gems:4712"));
  expectNoGoods(Redeem("gold", "stand-in:gold:4712"));
  expectNoGoods(Redeem("gems", "stand-in:gems:"));
  expectNoGoods(Redeem("gems", "gems"));
  Server.Settings.TrustStandIns = false;
  Server.Restart();
  Reconnect(buyer);
  expectNoGoods(Redeem("gems", "stand-in:gems:4712"));
}

TEST_F(StoreTest, TheOfferEndsAtMidnight) {
  Server.Step(MIDNIGHT - 10s);
  TestClient& client = NewCustomer();
  TestClient& idle = NewPlayer();
  client.Ask(msgtypes::Purchase, Buy("{id: totem, amount: 5, expectedPrice: 150}"));
  const UnitOffer yesterday = idle.Last<UnitOffer>();
  idle.Received.clear();
  idle.Await(msgtypes::UnitOffer);
  EXPECT_NEAR(idle.Last<UnitOffer>().secondsremaining(), 24 * 3600, 2);
  EXPECT_GT(idle.Last<UnitOffer>().endsutc(), yesterday.endsutc());

  // The price of a sixth copy, on its way when the day ended.
  ExpectUnchanged(client, msgtypes::Purchase, Buy("{id: totem, amount: 1, expectedPrice: 60}"),
                  {msgtypes::InAppPurchases, msgtypes::UnitOffer});
  EXPECT_EQ(client.Ask(msgtypes::Purchase, Buy("{id: totem, amount: 1, expectedPrice: 10}")).front(),
            msgtypes::WalletBalance);
}

}  // namespace
}  // namespace game::server
