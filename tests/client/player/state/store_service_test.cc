#include "client/player/store/store_service.h"

#include "protocol/countdowns.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The small game's store, and a platform on which all purchases are paid at once.
class StoreServiceTest : public OfflinePlayerTest {
 protected:
  void SetUp() override {
    Platform().Works = true;
    Platform().Prices = {{"gems", 0.99}, {"more_gems", 4.99}};
    LoadGameData();
    OpenConnection();
    Store();
    app_.Frames(3);
    PushWallet(100, 10);
    PushCatalogue();
    PushOffer(0);
    TakeSent();
  }

  static StoreService& Store() { return Services::Get<StoreService>(); }
  static IAPService& Purchases() { return Services::Get<IAPService>(); }
  PurchasesStandIn& Platform() { return app_->GetDevice().StandIns().Purchases; }

  static void PushWallet(int soft, int hard) {
    Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance,
                                         fmt::format("{{soft_currency: {}, hard_currency: {}}}", soft, hard));
  }
  static void PushCatalogue() {
    Push<dtos::store::InAppPurchases>(msgtypes::InAppPurchases, R"({
      hcStoreListing: [{id: gems, hcAmount: 50}, {id: more_gems, hcAmount: 300}],
      scPackStoreListing: {id: gold, hcCost: 3, scAmount: 50},
      keysStoreListing: [{id: unknown, hcCost: 1}, {id: bronze, hcCost: 2}]})");
  }
  static void PushOffer(int purchased, int ends = 1000) {
    Push<dtos::store::UnitOffer>(
        msgtypes::UnitOffer,
        fmt::format("{{secondsRemaining: 60, endsUTC: {}, unitsListing: {{id: totem, purchasedAmount: {}}}}}", ends,
                    purchased));
  }
  static void PushVerdict(const std::string& yaml) {
    Push<dtos::store::PurchaseBundleValidated>(msgtypes::PurchaseBundleValidated, yaml);
  }
  static const UnitInAppPurchase& Totem() { return *Store().UnitProducts()->at(0); }

  PurchaseResultHandler Note() {
    return {&app_, [this](PurchaseResult result) {
              results_ += result == PurchaseResult::Success    ? "bought "
                          : result == PurchaseResult::Canceled ? "cancelled "
                                                               : "failed ";
            }};
  }
  std::string TakeResults() { return std::exchange(results_, ""); }

  std::string results_;
};

TEST_F(StoreServiceTest, AWalletIsWhatSaysThatSomethingWasBought) {
  Store().PurchaseUnit(Totem(), 2, Note());
  EXPECT_THAT(TakeSent(), ElementsAre("Purchase id: totem expectedPrice: 30 amount: 2"));
  Store().PurchaseSoftCurrencyAmount(17, Note());
  EXPECT_EQ(TakeResults(), "failed ") << "one after the other";
  PushWallet(70, 10);
  EXPECT_EQ(TakeResults(), "") << "until the acknowledgement";
  Acknowledge();
  EXPECT_EQ(TakeResults(), "bought ");
  EXPECT_EQ(Store().GetUnitPrice(Totem(), 1), 30);

  Store().PurchaseUnit(Totem(), 1, Note());
  PushCatalogue();  // it came too late
  PushOffer(0, 2000);
  PushWallet(70, 10);  // after a break, with the rest of the player's state
  Acknowledge();
  EXPECT_EQ(TakeResults(), "failed ");
  EXPECT_EQ(Store().GetUnitPrice(Totem(), 1), 10);

  for (const int amount : {-1, 6}) Store().PurchaseUnit(Totem(), amount, Note());
  PushWallet(5, 1);
  Store().PurchaseUnit(Totem(), 1, Note());
  Store().PurchaseKey(*Store().KeyProducts()->at(0), Note());
  Store().PurchaseSoftCurrency(*Store().SoftCurrencyProducts()->at(0), Note());
  Store().PurchaseSoftCurrencyAmount(50, Note());
  EXPECT_EQ(TakeResults(), "failed failed failed failed failed failed ");
  TakeSent();
  app_.TakeErrors();
}

/// Whether the server had carried out the purchase before the login or only did so afterwards.
TEST_F(StoreServiceTest, CountsACopyOnceWhateverALoginSaysMeanwhile) {
  const Shared<UnitInAppPurchase> shown = Store().UnitProducts()->at(0);
  for (const int known : {0, 1}) {
    PushOffer(0);
    Store().PurchaseUnit(*shown, 1, Note());
    PushOffer(known);
    PushWallet(90, 10);
    Acknowledge();
    EXPECT_EQ(shown->Stored().purchasedamount(), 1) << known;
  }
}

TEST_F(StoreServiceTest, ConfirmsAPaymentOnlyAfterTheServerHas) {
  const auto getPending = [&] { return std::ranges::count(Platform().Calls(), "Confirm(gems)") == 0; };
  Store().PurchaseHardCurrency(*Store().GetCheapestHardCurrencyPack(50), Note());
  app_.Frames(3);
  EXPECT_THAT(TakeSent(), ElementsAre(testing::StartsWith("Purchase id: gems rType: Google receipt: stand-in:gems:")));

  // The server can't ask the platform now, so the receipt is sent again later.
  Acknowledge();
  EXPECT_EQ(TakeResults(), "failed ");
  app_.Frames(1, IAPService::RETRY_SECONDS - 1);
  EXPECT_THAT(TakeSent(), IsEmpty());
  app_.Frames(2, 1);
  EXPECT_THAT(TakeSent(), testing::SizeIs(1));
  EXPECT_TRUE(getPending());
  PushVerdict("{id: gems, success: true}");
  Acknowledge();
  EXPECT_FALSE(getPending());

  // A refusal is final, and a verdict about something else is one.
  for (const char* verdict : {"{id: more_gems}", "{success: true}", "{id: gems, success: true}"}) {
    Platform().Confirm("more_gems");
    Store().PurchaseHardCurrency(*Store().GetCheapestHardCurrencyPack(51), Note());
    app_.Frames(3);
    EXPECT_THAT(TakeSent(), testing::SizeIs(1));
    PushVerdict(verdict);
    Acknowledge();
    app_.Frames(1, IAPService::RETRY_SECONDS + 1);
    EXPECT_EQ(TakeResults(), "failed ") << verdict;
    EXPECT_THAT(TakeSent(), IsEmpty()) << verdict;
  }
}

TEST_F(StoreServiceTest, APlatformThatSellsNothingEndsThePurchase) {
  EXPECT_EQ(Purchases().GetLocalizedPrice("gems"), "0.99 XTS");
  EXPECT_EQ(Purchases().GetLocalizedPrice("gold"), "?");
  using Choice = PurchasesStandIn::PlayerChoice;
  for (const Choice choice : {Choice::Cancel, Choice::AskForApproval}) {
    Platform().Choice = choice;
    Store().PurchaseHardCurrency(*Store().GetCheapestHardCurrencyPack(50), Note());
    app_.Frames(3);
    EXPECT_EQ(TakeResults(), "cancelled ");
  }
  Platform().Works = false;
  Store().PurchaseHardCurrency(*Store().GetCheapestHardCurrencyPack(50), Note());
  app_.Frames(3);
  EXPECT_EQ(TakeResults(), "failed ");
  EXPECT_THAT(TakeSent(), IsEmpty());
}

}  // namespace
}  // namespace game
