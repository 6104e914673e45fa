#include <functional>

#include "client/player/data/player_data_service.h"
#include "protocol/countdowns.h"
#include "tests/client/menus/keys/smith.h"

namespace game {
namespace {

using dtos::inventory::PvE;
using dtos::inventory::PvP;

class KeyMakerTest : public testing::Test {
 protected:
  void GiveKeys(dtos::inventory::ForgeType type, std::vector<std::string> keys, int32_t gems = 50) {
    smith_.Edit([&](server::Account& account) {
      Smith::Advance(account);
      Smith::FillForges(account, type, std::move(keys));
      account.mutable_wallet()->set_hard_currency(gems);
    });
    smith_.OpenKeyMaker();
  }

  OnlineGame game_;
  Smith smith_{game_};
};

TEST_F(KeyMakerTest, AKeyIsChargedAndOpened) {
  GiveKeys(PvP, {"arena_1_alpha", "arena_1_omega"});
  smith_.Tap(OnScreen::Text("5m"));
  smith_.Expect("30–45");
  smith_.Tap("Body/Charge");
  smith_.Player().WaitUntilGone("Body");
  smith_.Player().WaitFor("Busy");
  smith_.Tap("Busy");
  smith_.Expect("Only one key in each row can charge at a time.");
  EXPECT_FALSE(smith_.Player().Sees("Body/Charge"));
  smith_.Player().PressBack();

  smith_.Sleep(300);
  EXPECT_FALSE(smith_.Player().Sees("Busy"));
  const int copies = smith_.CountCopies();
  smith_.Tap("Ready/Open");
  smith_.RevealUntil(OnScreen::Text("The House of Entropy"));
  smith_.TakePicture("keys_entropy");
  smith_.Player().PressBack();
  smith_.SkipReveal();
  EXPECT_EQ(smith_.CountCopies(), copies + 12);
  EXPECT_FALSE(smith_.Player().Sees("Ready/Open"));
}

TEST_F(KeyMakerTest, ARushOpensTheKeyAtOnce) {
  GiveKeys(PvE, {"embers_omega"}, 119);
  smith_.Tap("Waiting/Charge");
  smith_.Tap("Body/Rush");
  smith_.Expect("Not enough gems");
  smith_.TakePicture("keys_missing_gems");
  smith_.Tap(OnScreen::Text("OK"));
  smith_.Player().WaitUntilUsable("Body/Rush");

  smith_.Edit([](server::Account& account) { account.mutable_wallet()->set_hard_currency(120); });
  smith_.Tap("Body/Rush");
  smith_.SkipReveal();
  EXPECT_LT(smith_.Gems(), 120);
  EXPECT_FALSE(smith_.Player().Sees("Waiting/Charge"));
  EXPECT_FALSE(smith_.Player().Sees("Body"));
}

TEST_F(KeyMakerTest, TheDialogClosesWhenItsKeyIsReady) {
  GiveKeys(PvE, {"embers_alpha"});
  smith_.Tap("Waiting/Charge");
  smith_.Tap("Body/Charge");
  smith_.Player().WaitUntilGone("Body");
  smith_.Sleep(120);
  smith_.Player().WaitFor(OnScreen::Text("3").Inside("Charging"));  // gems, for as many minutes
  smith_.Tap("Charging/Bar");
  smith_.Player().WaitFor("Body/TimeLeft");
  smith_.Sleep(180);
  smith_.Player().WaitUntilGone("Body");
  smith_.Player().WaitFor("Ready/Open");
}

TEST_F(KeyMakerTest, TheDialogWaitsForThePurchaseAboveIt) {
  GiveKeys(PvE, {"embers_alpha"}, 0);
  smith_.Tap("Waiting/Charge");
  smith_.Tap("Body/Charge");
  smith_.Player().WaitUntilGone("Body");
  smith_.Tap("Charging/Bar");
  smith_.Tap("Body/Rush");
  smith_.Expect("Not enough gems");
  smith_.Sleep(300);
  smith_.Expect("Not enough gems");
  smith_.Tap(OnScreen::Text("OK"));
  smith_.Player().WaitUntilGone("Body");
  smith_.Player().WaitFor("Ready/Open");
}

TEST_F(KeyMakerTest, AKeyThatIsOpenedTooEarlyStaysInItsForge) {
  GiveKeys(PvE, {"embers_alpha"});
  smith_.Tap("Waiting/Charge");
  smith_.Tap("Body/Charge");
  smith_.Player().WaitUntilGone("Body");
  // The client's clock goes ahead of the server's.
  const int copies = smith_.CountCopies();
  smith_.Client.Use()->Frame(301);
  smith_.Tap("Ready/Open");
  smith_.Player().WaitFor("Charging/Bar", 20);
  smith_.Player().WaitUntilGone("reveal/Screen");
  EXPECT_EQ(smith_.CountCopies(), copies);
}

TEST_F(KeyMakerTest, WinsFillTheMeterOfABonusKey) {
  smith_.Edit([](server::Account& account) {
    Smith::Advance(account);
    account.mutable_bonuskeys(0)->set_wins(9);
  });
  smith_.OpenKeyMaker();
  smith_.Tap(OnScreen::Text("Win 10 sieges"));
  smith_.Player().WaitFor("Body/NextSiege");
  smith_.TakePicture("keys_bonus_dialog");
  smith_.Player().PressBack();

  smith_.Edit([](server::Account& account) { account.mutable_bonuskeys(0)->set_wins(10); });
  const int copies = smith_.CountCopies();
  smith_.Tap("Full/Open");
  smith_.SkipReveal();
  EXPECT_GT(smith_.CountCopies(), copies);
  smith_.Expect("Next in 7h 59m");
  EXPECT_TRUE(smith_.Player().Sees(OnScreen::Text("0/10")));
}

TEST_F(KeyMakerTest, TheFreeKeyComesBack) {
  for (int i = 0; i < 2; ++i) {
    const int copies = smith_.CountCopies();
    smith_.Tap("MainMenu/FreeKey");
    smith_.SkipReveal();
    EXPECT_GT(smith_.CountCopies(), copies);
    smith_.Expect("3h 59m");
    smith_.Player().Tap(smith_.Player().Locate("MainMenu/FreeKey"));
    smith_.Expect("A free key takes 4h to charge.");
    if (i == 0) smith_.TakePicture("keys_free_key_help");
    smith_.Sleep(4 * 3600);
  }
}

TEST_F(KeyMakerTest, WhatAKeyGaveIsRevealedAfterARestartIfTheGameEndedBefore) {
  smith_.Tap("MainMenu/FreeKey");
  smith_.Player().WaitFor("reveal/Screen");
  smith_.Player().Wait(1);
  smith_.Client.Kill();
  smith_.Restart();
  smith_.Player().WaitFor("reveal/Screen", 30);
  smith_.SkipReveal();
  smith_.Relaunch();
  smith_.ReachMenu();
  smith_.Player().Wait(1);
  EXPECT_FALSE(smith_.Player().Sees("reveal/Screen"));
}

TEST_F(KeyMakerTest, ACutLinkLosesNothingAndPaysNothingTwice) {
  for (int frames = 0; frames < 4; ++frames) {
    SCOPED_TRACE(frames);
    OnlineGame game;
    Smith smith(game);
    smith.Edit([](server::Account& account) {
      Smith::Advance(account);
      Smith::FillForges(account, PvE, {"embers_alpha"});
      account.mutable_bonuskeys(0)->set_wins(10);
    });
    smith.OpenKeyMaker();
    const auto tapAndLoseTheLink = [&](const OnScreen& button) {
      smith.Tap(button);
      for (int i = 0; i < frames; ++i) game.Step();
      smith.Client.Network->IsOffline = true;
      smith.Client.CutLinks();
      game.RunFor(3);
      EXPECT_FALSE(smith.Player().Sees("Body/Loading"));
      smith.Client.Network->IsOffline = false;
      game.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
    };
    int copies = smith.CountCopies();
    tapAndLoseTheLink("Full/Open");
    smith.SkipReveal();
    EXPECT_EQ(smith.Account().bonuskeys(0).wins(), 0);
    EXPECT_GT(smith.CountCopies(), copies);

    copies = smith.CountCopies();
    smith.Tap(OnScreen("Waiting/Charge"));
    tapAndLoseTheLink("Body/Charge");
    smith.Player().WaitUntilGone("Body");
    smith.Tap("Charging/Bar");
    tapAndLoseTheLink("Body/Rush");
    smith.SkipReveal();
    EXPECT_EQ(smith.CountCopies(), copies + 12);
    EXPECT_FALSE(smith.Player().Sees("Body"));
  }
}

TEST(KeyMakerPictures, EveryStateOfAForgeFitsInAllLanguagesAndShapes) {
  for (const auto& [size, language, name] : {std::tuple(PixelSize(1280, 720), "English", "keys_en"),
                                             {{1024, 768}, "German", "keys_4_3_de"},
                                             {{2340, 1080}, "German", "keys_wide_de"}}) {
    OnlineGame game;
    Smith smith(game, {.Size = size});
    const auto takePicture = [&, name = name](const std::string& screen) { smith.TakePicture(name + ("_" + screen)); };
    smith.Client.Use()->GetTranslations().SetCurrentLanguage(language);
    smith.Edit([&](server::Account& account) {
      Smith::Advance(account);
      Smith::FillForges(account, PvE, {"blight_gamma", "blight_delta", "embers_beta"});
      Smith::FillForges(account, PvP, {"arena_1_omega"});
      account.mutable_forges(0)->set_readyat(1);
      account.mutable_forges(1)->set_readyat(ToEpochSeconds(game.Server.Now()) + 3 * 3600);
      account.mutable_bonuskeys(0)->set_wins(10);
      account.mutable_bonuskeys(1)->set_restsuntil(ToEpochSeconds(game.Server.Now()) + 5 * 3600);
    });
    takePicture("menu");
    smith.OpenKeyMaker();
    takePicture("maker");
    for (const auto& [forge, dialog] :
         {std::pair("Waiting/Charge", "dialog"), {"Busy", "dialog_busy"}, {"Charging/Bar", "dialog_charging"}}) {
      smith.Tap(forge);
      takePicture(dialog);
      smith.Player().PressBack();
      smith.Player().WaitUntilGone("Body");
    }
    smith.Tap("Campaign/Heading");
    takePicture("info");
  }
}

}  // namespace
}  // namespace game
