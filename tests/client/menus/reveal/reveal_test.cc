#include <optional>

#include "client/flow/flow_runtime.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/tutorial/tutorial_step.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/scene/scene_graph.h"
#include "tests/client/client_app.h"
#include "tests/client/menus/matches/contender.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using Reward = dtos::inventory::GachaReward;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

void GiveUnits(const std::string& units) { Push<dtos::inventory::Units>(msgtypes::Units, "units: " + units); }

Reward MakeReward(const std::string& units) { return server::FromYaml<Reward>("{units: " + units + "}"); }

/// The reveal over an empty screen. The player has all that the key gave.
class RevealTest : public testing::Test {
 protected:
  void SetUp() override {
    Push<dtos::inventory::EventProgress>(msgtypes::EventProgress);
    Push<dtos::inventory::CampaignProgress>(msgtypes::CampaignProgress);
    Push<dtos::inventory::WalletBalance>(msgtypes::WalletBalance);
    Push<dtos::inventory::Armies>(
        msgtypes::Armies,
        "armies: [{id: a, slots: [{slotRule: HERO}, {slotRule: HERO}, {slotRule: BASICUNIT}, {slotRule: BASICUNIT},"
        " {slotRule: BASICUNIT}, {slotRule: BASICUNIT}, {slotRule: SIEGEENGINE}, {slotRule: SIEGEENGINE}]}]");
    Push<dtos::inventory::Forges>(msgtypes::Forges);
    Push<dtos::account::ClientData>(msgtypes::ClientData);
    Push<dtos::inventory::ProgressKeys>(msgtypes::ProgressKeys);
  }
  void Open(const std::string& reward) {
    const auto key = std::make_shared<Reward>(server::FromYaml<Reward>(reward));
    SendOpen({{GachaRewardScreen::GACHA_REWARD_PARAMETER, key}});
  }
  void SendOpen(std::initializer_list<DataChannelEntry> data) {
    layer_.GetEventChannel()->SendEvent("Open", std::make_shared<DataChannel>(data));
  }
  bool IsOpen() const { return app_.Flow().Layers().size() > 1; }
  void TapOn() { player_.Tap(Vector2(640, 700)); }
  /// Past the gate and each card that has nothing but a name.
  void SkipTo(const OnScreen& thing) {
    player_.WaitFor(HINT);
    for (int taps = 0; taps < 20 && !player_.Sees(thing); ++taps) {
      TapOn();
      player_.Wait(1.5);
    }
    player_.WaitFor(thing);
  }
  void TakePicture(const std::string& name) {
    player_.Wait(3);
    app_.TakePicture("reveal_" + name);
  }

  static inline const OnScreen HINT = OnScreen::Text("Tap to continue");

  ClientApp app_{{}, {.Register = OfflineConnection::Register}};
  FlowLayer& layer_ = app_.StartFlow("test: {Start: {on: {Open: Key}}, Key: {push: reveal}}");
  ScriptedPlayer player_{*app_};
};

TEST_F(RevealTest, BringsRichesThenNewUnitsAndCatalystsLast) {
  GiveUnits(
      "[{id: berserker, level: 1, xp: 1}, {id: raiders, level: 2, xp: 51}, {id: warden, level: 1, xp: 1},"
      " {id: shieldmen, level: 1, xp: 4}, {id: ember, level: 1, xp: 3}]");
  Open(
      "{keyId: embers_omega, softCurrency: 1480, hardCurrency: 12, units: [{unitId: ember, count: 3},"
      " {unitId: raiders, count: 30}, {unitId: shieldmen, count: 4}, {unitId: warden, count: 1}]}");
  player_.WaitFor(HINT);
  TakePicture("gate");
  TapOn();
  TakePicture("gold");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("1,480")));
  TapOn();
  TakePicture("gems");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("12")));

  TapOn();
  player_.WaitFor(OnScreen::Text("New unit!"));
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Shieldmen")));
  TapOn();
  player_.WaitFor(OnScreen::Text("The House of Will"));
  TakePicture("house");
  player_.Tap(OnScreen::Text("OK"));
  player_.WaitFor(OnScreen::Text("New hero!"));
  TakePicture("hero");
  TapOn();
  player_.WaitFor(OnScreen::Text("The First Shield"));
  TakePicture("help");
  player_.Tap("Frame/Close");
  player_.WaitFor(OnScreen::Text("Raiders").Inside("unit_card"));
  EXPECT_TRUE(player_.Sees(OnScreen::Text("21/50"))) << "the copies before the key";
  TakePicture("card");
  EXPECT_TRUE(player_.Sees(OnScreen::Text("51/50")));
  TapOn();
  TakePicture("catalyst");
  TapOn();
  player_.WaitFor(OnScreen::Text("First catalyst!"));
  TakePicture("first_catalyst");
  player_.Tap("Frame/Close");
  player_.WaitUntil("the reveal is over", [&] { return !IsOpen(); });
}

TEST_F(RevealTest, NeitherADoubleTapNorTheBackKeySkipsAnything) {
  Open("{softCurrency: 100, hardCurrency: 5}");
  player_.WaitFor(HINT);
  TapOn();
  TapOn();
  player_.PressBack();
  player_.Wait(0.5);
  EXPECT_TRUE(player_.Sees("Gold/Amount"));
}

TEST_F(RevealTest, LeavesNoErrorsWhenTheSessionEndsInTheMiddle) {
  for (int frames = 0; frames < 80; frames += 4) {
    Open("{softCurrency: 100}");
    player_.Wait(frames / 60.0);
    app_.Flow().Layers().front()->Close("Close", std::make_shared<DataChannel>());
    player_.Wait(0.5);
  }
}

TEST_F(RevealTest, ShowsNothingOfAnEarlierVisitWhenNoKeyWasOpened) {
  Open("{softCurrency: 100}");
  player_.WaitFor(HINT);
  TapOn();
  player_.Wait(1);
  TapOn();
  player_.WaitUntil("the reveal is over", [&] { return !IsOpen(); });
  SendOpen({});
  player_.WaitUntil(
      "the reveal is over", [&] { return !IsOpen(); }, 3);
}

TEST_F(RevealTest, ExplainsAnotherArmyAndCatalystsOnce) {
  for (const bool isNew : {true, false}) {
    GiveUnits(
        "[{id: berserker, level: 1, xp: 1}, {id: pyromancer, level: 1, xp: 1}, {id: raiders, level: 1, xp: 9},"
        " {id: leapers, level: 1, xp: 9}, {id: fire_mine, level: 1, xp: 9}, {id: bombard, level: 1, xp: 9},"
        " {id: scorcher, level: 1, xp: 9}, {id: shieldmen, level: 1, xp: 4}, {id: wolves, level: 1, xp: 4},"
        " {id: ember, level: 1, xp: 3}]");
    Open("{units: [{unitId: shieldmen, count: 4}, {unitId: wolves, count: 4}, {unitId: ember, count: 1}]}");
    std::vector<std::string> popups;
    player_.WaitFor(HINT);
    while (IsOpen()) {
      if (player_.Sees("Frame/Ribbon/Title")) {
        popups.push_back(ReadLabel(*player_.Find("Frame/Ribbon/Title")->GetComponent<Label>()));
        if (popups.back() == "Another army!") TakePicture("another_army");
        player_.Tap(OnScreen::Text("OK"));
      } else {
        TapOn();
      }
      player_.Wait(1);
    }
    const std::vector<std::string> known = {"The House of Will", "The House of Spirit"};
    const std::vector<std::string> all = {"The House of Will", "The House of Spirit", "Another army!",
                                          "First catalyst!"};
    EXPECT_EQ(popups, isNew ? all : known);
  }
}

TEST_F(RevealTest, LeavesOutWhatThePlayerOrTheGameLacks) {
  GiveUnits("[{id: warden, level: 1, xp: 1}, {id: retired, level: 1, xp: 1}]");
  Open("{units: [{unitId: judge, count: 1}, {unitId: retired, count: 1}, {unitId: warden, count: 1}]}");
  SkipTo(OnScreen::Text("New hero!"));
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Warden")));
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("'judge'"), HasSubstr("'retired'")));
}

TEST_F(RevealTest, TellsKeysApartThatWereOpenedTogether) {
  GiveUnits(
      "[{id: berserker, level: 1, xp: 1}, {id: warden, level: 1, xp: 5}, {id: shieldmen, level: 1, xp: 2},"
      " {id: ember, level: 1, xp: 0}, {id: raiders, level: 4, xp: 350}, {id: leapers, level: 4, xp: 350}]");
  // Most copies of the raiders and all of the leapers have become gold.
  const Reward first = MakeReward(
      "[{unitId: warden, count: 2}, {unitId: ember, count: 1}, {unitId: raiders, count: 30, overflow: 28},"
      " {unitId: leapers, count: 30, overflow: 30}]");
  const Reward second =
      MakeReward("[{unitId: warden, count: 3}, {unitId: shieldmen, count: 2}, {unitId: ember, count: 1}]");
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();

  const KeyContents before(player, first, {second});
  EXPECT_TRUE(before.Units.at(0).IsNew);
  EXPECT_EQ(before.Units.at(0).Owned.xp(), 2);
  EXPECT_EQ(before.Units.size(), 3);
  EXPECT_EQ(before.Units.at(1).Blueprint->UID(), "raiders");
  EXPECT_EQ(before.Units.at(1).Count, 2);
  EXPECT_EQ(before.Units.at(2).Owned.xp(), 0) << "the catalysts were used since on another device";
  EXPECT_THAT(before.HousesBefore, ElementsAre(core::Rage));

  const KeyContents after(player, second, {});
  EXPECT_EQ(after.Units.at(0).Blueprint->UID(), "shieldmen");
  EXPECT_FALSE(after.Units.at(1).IsNew);
  EXPECT_THAT(after.HousesBefore, ElementsAre(core::Rage, core::Will));
}

TEST_F(RevealTest, AUnitIsNewOnceThoughAnotherKeyWasLeftUnseen) {
  GiveUnits("[{id: berserker, level: 1, xp: 1}, {id: shieldmen, level: 1, xp: 14}]");
  Push<Reward>(msgtypes::GachaReward, "units: [{unitId: shieldmen, count: 10}]");
  Open("{units: [{unitId: shieldmen, count: 4}]}");
  SkipTo(OnScreen::Text("New unit!"));
  SkipTo(OnScreen::Text("The House of Will"));
}

/// Somebody who opens their free key in the main menu, while the link breaks or the client dies.
class OpenedKeyTest : public testing::Test {
 protected:
  void OpenFreeKey() {
    hero_.Edit([](server::Account& account) {
      for (server::Forge& forge : *account.mutable_forges()) forge.set_readyat(1);
    });
    hero_.Client.Use();
    PlayerDataService& player = hero_.Data();
    goldBefore_ = player.Data().Wallet()->soft_currency();
    player.Open(player.Data().GetFreeKeyForge()->Message.id());
    FlowRuntime& flow = hero_.MainLayer().Runtime();
    flow.PushLayer(flow.CreateLayer("reveal"))->Activate("Input");
  }
  bool IsRevealing() const { return hero_.MainLayer().Runtime().Layers().size() > 1; }
  /// One tap, on whatever is there.
  void GoOn() {
    ScriptedPlayer& player = hero_.Player();
    player.Sees("Frame/Close") ? player.Tap("Frame/Close") : player.Tap(Vector2(640, 30));
    player.Wait(1);
  }
  void ExpectOpened() {
    const int32_t gold = hero_.Data().Data().Wallet()->soft_currency();
    EXPECT_GT(gold, goldBefore_);
    EXPECT_EQ(gold, hero_.Account().wallet().soft_currency());
  }

  OnlineGame game_;
  Contender hero_{game_};
  int32_t goldBefore_ = 0;
};

TEST_F(OpenedKeyTest, TheRevealOutlivesABrokenLinkAtEachStep) {
  for (int step = 0; step < 6; ++step) {
    OpenFreeKey();
    for (int taps = 0; taps < step; ++taps) GoOn();
    EXPECT_TRUE(IsRevealing());
    hero_.Client.CutLinks();
    for (int taps = 0; taps < 60 && IsRevealing(); ++taps) GoOn();
    hero_.Player().WaitUntilUsable("MainMenu/Versus");
    ExpectOpened();
  }
}

TEST_F(OpenedKeyTest, AClientThatDiesComesBackToTheMenu) {
  for (const int step : {0, 1, 3}) {
    OpenFreeKey();
    for (int taps = 0; taps < step; ++taps) GoOn();
    hero_.Client.Kill();
    hero_.Relaunch();
    hero_.ReachMenu();
    // At first the request may not even have left the device. Then the key is still in its forge.
    if (step > 0) ExpectOpened();
  }
}

}  // namespace
}  // namespace game
