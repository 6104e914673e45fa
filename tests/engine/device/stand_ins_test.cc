#include <fmt/format.h>
#include <gmock/gmock.h>

#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "base/log.h"
#include "engine/device/device.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class StandIns : public testing::Test {
 protected:
  StandIns() { Restart(); }

  // Replaces the device by a new one on the same folder; emplace destroys the old one first, so
  // two devices don't use the folder at once. The subscriptions went with the old device and have
  // to be made again.
  void Restart() {
    device_.emplace(DeviceOptions::InFolder(folder_.Path(), {}));
    device_->GameServices().ConnectionFinished.Add<&StandIns::OnConnection>(this);
    device_->GameServices().AuthCodeReceived.Add<&StandIns::OnAuthCode>(this);
    device_->Purchases().InitializeFailed.Add<&StandIns::OnNoStore>(this);
    device_->Purchases().PurchasePending.Add<&StandIns::OnPending>(this);
    device_->Purchases().PurchaseFailed.Add<&StandIns::OnPurchaseFailed>(this);
    device_->Notifications().Opened.Add<&StandIns::OnOpened>(this);
    device_->Support().CalledBack.Add<&StandIns::OnSupport>(this);
  }

  /// The answers of one update.
  std::vector<std::string> Update() {
    // The previous update emptied the list, so a text in it now means that a call answered at once
    // instead of waiting.
    EXPECT_THAT(answers_, IsEmpty()) << "answered outside an update";
    device_->Update();
    return std::exchange(answers_, {});
  }

  // Both products are in the catalogue but only "gems" has a price, so "withdrawn" can't be
  // bought. The answers of this first update are dropped; a purchase that is still pending arrives
  // in the update after it.
  void RestartAndOpenStore() {
    Restart();
    device_->StandIns().ActAsPhone();
    device_->StandIns().Purchases.Prices = {{"gems", 1.99}};
    device_->Purchases().Initialize({{"gems", "", ""}, {"withdrawn", "", ""}});
    Update();
  }

  TemporaryFolder folder_;
  std::optional<Device> device_;

 private:
  void OnConnection(const GameServicesError& error) { answers_.push_back(error ? "not signed in" : "signed in"); }
  void OnAuthCode(const GameServicesError& error, const std::string& code) {
    // The code is appended even on an error, so a code that came along with one would spoil the
    // expected "no code".
    answers_.push_back(error ? "no code" + code : code);
  }
  void OnNoStore(const std::string&) { answers_.push_back("no store"); }
  void OnPending(const StoreProduct& product) { answers_.push_back(product.Receipt); }
  void OnPurchaseFailed(const std::string&, const std::string& reason) { answers_.push_back(reason); }
  void OnOpened(int id) { answers_.push_back(fmt::format("opened {}", id)); }
  void OnSupport(SupportCallback, const std::string& text) { answers_.push_back("support " + text); }

  std::vector<std::string> answers_;
};

TEST_F(StandIns, ClaimNothingOnADesktop) {
  EXPECT_FALSE(device_->System().OpenLink("link"));
  EXPECT_FALSE(device_->System().Share("caption", "message"));
  EXPECT_FALSE(device_->Support().ShowFaq());
  EXPECT_EQ(device_->Notifications().Schedule("title", "body", 10), INotifications::NO_ID);
  device_->Purchases().Initialize({{"gems", "", ""}});
  device_->Purchases().Purchase("gems");
  device_->GameServices().Connect();
  device_->GameServices().RequestAuthCode("client");
  device_->Social().Initialize();
  device_->Support().RequestNotificationCount();

  EXPECT_THAT(Update(), ElementsAre("no store", "PurchasingUnavailable", "not signed in", "no code"));
  EXPECT_EQ(device_->GameServices().PlayerId(), "");
  EXPECT_FALSE(device_->Social().IsInitialized());
  EXPECT_THAT(device_->StandIns().System.Calls(), ElementsAre("OpenLink(link)", "Share(caption, message)"));
}

TEST_F(StandIns, RecordOnlyTheLatestCallsAndNoSecrets) {
  // The loop makes one call more than fits: with a limit of 3 it would log 0 to 3 and keep 1 to 3.
  for (size_t i = 0; i <= StandIn::MAX_CALLS; ++i) device_->CrashReporter().Log(std::to_string(i));
  EXPECT_EQ(device_->StandIns().CrashReporter.Calls().size(), StandIn::MAX_CALLS);
  EXPECT_EQ(device_->StandIns().CrashReporter.Calls().front(), "Log(1)");

  device_->Attribution().Initialize("developer key", "app");
  device_->Attribution().TrackEvent("purchase", {{"price", "2"}, {"currency", "EUR"}});
  // The developer key is left out of the record, and the parameters stand in the order of their
  // keys, not as they were passed.
  EXPECT_THAT(device_->StandIns().Attribution.Calls(),
              ElementsAre("Initialize(app)", "TrackEvent(purchase, {currency=EUR, price=2})"));
}

TEST_F(StandIns, GoOnAfterAHandlerThrowsAndAnswerItsRequestsInTheNextUpdate) {
  struct Faulty {
    void OnConnection(const GameServicesError&) {
      device.Support().RequestNotificationCount();
      throw std::runtime_error("fault");
    }
    Device& device;
  } faulty{*device_};
  std::vector<std::string> log;
  const LogRedirect redirect([&](LogType, const std::string& text) { log.push_back(text); });
  device_->StandIns().ActAsPhone();
  device_->StandIns().Support.UnreadNotifications = 2;
  // Added after the fixture's own handler, so "signed in" is in the list before this one throws.
  device_->GameServices().ConnectionFinished.Add<&Faulty::OnConnection>(&faulty);
  device_->GameServices().Connect();
  device_->GameServices().RequestAuthCode("client");

  // The throw doesn't cost the auth code its place in this update, while the count that the
  // handler asks for during the update waits for the next.
  EXPECT_THAT(Update(), ElementsAre("signed in", StartsWith("stand-in:")));
  EXPECT_THAT(Update(), ElementsAre("support 2"));
  EXPECT_THAT(log, ElementsAre(testing::HasSubstr("fault")));
}

TEST_F(StandIns, IssueFreshAuthCodesOnlyWhileSignedIn) {
  IGameServices& services = device_->GameServices();
  device_->StandIns().ActAsPhone();
  device_->StandIns().GameServices.AccountId = "ann";
  services.Connect();
  services.RequestAuthCode("client");
  services.RequestAuthCode("client");
  const std::vector<std::string> answers = Update();
  ASSERT_THAT(answers, ElementsAre("signed in", StartsWith("stand-in:ann:"), StartsWith("stand-in:ann:")));
  EXPECT_NE(answers[1], answers[2]);
  EXPECT_EQ(services.PlayerId(), "ann");

  services.Disconnect();
  services.RequestAuthCode("client");
  EXPECT_THAT(Update(), ElementsAre("no code"));
}

TEST_F(StandIns, DeliverAPurchaseAtEveryStartUntilItIsConfirmed) {
  RestartAndOpenStore();
  for (const char* product : {"gems", "gems", "withdrawn", "unknown"}) device_->Purchases().Purchase(product);
  const std::vector<std::string> answers = Update();
  ASSERT_THAT(answers, ElementsAre(StartsWith("stand-in:gems:"), "PurchaseAlreadyPending", "ProductUnavailable",
                                   "ProductUnavailable"));

  RestartAndOpenStore();
  // The unconfirmed purchase comes back with the same receipt, although nothing was bought on this
  // new device.
  EXPECT_THAT(Update(), ElementsAre(answers[0]));
  device_->Purchases().Confirm("gems");
  device_->StandIns().Purchases.Choice = PurchasesStandIn::PlayerChoice::Cancel;
  // Without the confirmation the answer would be "PurchaseAlreadyPending", as above.
  device_->Purchases().Purchase("gems");
  EXPECT_THAT(Update(), ElementsAre("Cancelled"));

  RestartAndOpenStore();
  EXPECT_THAT(Update(), IsEmpty());
}

TEST_F(StandIns, OpenOnlyNotificationsThatAreScheduled) {
  NotificationsStandIn& notifications = device_->StandIns().Notifications;
  notifications.Works = true;
  const int cancelled = notifications.Schedule("Key", "is ready", 60);
  const int kept = notifications.Schedule("Season", "has ended", 90);
  notifications.Cancel(cancelled);
  notifications.Open(cancelled);
  // The opening waits for the update, but the CancelAll() that follows doesn't take it back.
  notifications.Open(kept);
  notifications.CancelAll();  // as the client does when it resumes
  EXPECT_THAT(Update(), ElementsAre(fmt::format("opened {}", kept)));
}

}  // namespace
}  // namespace game
