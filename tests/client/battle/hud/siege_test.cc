/*
 * Plays whole sieges through the client's own HUD: touches go in, and the tests read back the
 * fired events, the commands of the cards, the texts on screen and the server's verdict. A
 * PlayedSiege boots the client into the main menu, and Enter loads a battle and waits until its
 * cards can be played. The fixed tests then drag cards and use the pause menu in a set order. The
 * random one leaves that to RandomFingers, which keeps acting until a battle time or an outcome is
 * reached. Most end with IsConfirmed, which waits for the server to validate the record that the
 * client made.
 */
#include <gmock/gmock.h>

#include <random>

#include "client/battle/hud/cards/power_decorator.h"
#include "client/platform/analytics_service.h"
#include "client/units/portrait_atlas.h"
#include "engine/graphics/screen.h"
#include "engine/input/input.h"
#include "schemas/protocol/analytics.pb.h"
#include "tests/client/battle/hud/played_siege.h"
#include "tests/seeds.h"

namespace game {

namespace {

using testing::Contains;
using testing::IsSupersetOf;
using testing::Pair;

// Needs a battle without an open menu, as it starts at the Pause button. It returns once the
// chosen button is gone, so that the next touch can't land on a menu that is still closing.
void ChooseInPauseMenu(PlayedSiege& siege, const char* button) {
  siege.Player.Tap("Pause");
  siege.Player.WaitUntilUsable(button);
  siege.Player.Wait(0.3);
  siege.Player.Tap(button);
  siege.Player.WaitUntilGone(button);
}

TEST(PlayedSiegeTest, TheFirstSiegeIsWonWithTouchesAlone) {
  PlayedSiege siege;
  siege.Enter();

  siege.Siege.PlayToTheEnd();

  EXPECT_TRUE(siege.IsConfirmed());
  EXPECT_THAT(siege.Events, Contains("Game-Ended-Win"));
}

TEST(PlayedSiegeTest, TheFirstSiegeIsLostByDoingNothing) {
  PlayedSiege siege;
  siege.Enter();
  EXPECT_EQ(siege.TextOf("Timer/Time"), "10:00");
  const Ref<Label> timer = siege.Player.Find("Timer/Time")->GetComponent<Label>();
  // The card that is taken back gets the clock going without a unit on the field, so nothing but
  // the time can decide this siege.
  siege.Start();
  siege.Player.SetFrameTime(1.0 / 16);

  siege.Player.WaitUntil(
      "half a minute is left", [&] { return timer->Text() == "0:30"; }, 600);
  // The colour changes after 0:30, not at it, so the label is still white here and no longer two
  // seconds later. Those 2 seconds and the next 29 make 31, one more than the clock has left.
  EXPECT_EQ(timer->GetColor(), WHITE);
  siege.Player.Wait(2);
  EXPECT_NE(timer->GetColor(), WHITE);
  siege.Player.Wait(29);

  EXPECT_TRUE(siege.IsConfirmed());
  EXPECT_THAT(siege.Events, Contains("Game-Ended-Lose"));
  siege.Player.WaitFor(OnScreen::Text("Time ran out before every gate had fallen."));
}

TEST(PlayedSiegeTest, ThePauseMenuStopsRestartsAndForfeitsASiege) {
  PlayedSiege siege;
  siege.Enter();
  ChooseInPauseMenu(siege, "Leave");
  WaitForMainMenu(siege.Player);
  // Leaving isn't a result: no Game-Ended event has come, unlike after the forfeit below.
  EXPECT_FALSE(siege.Outcome);
  EXPECT_FALSE(UnitPortraitManager::Find());

  siege.Enter();
  siege.Deploy("berserker");
  siege.Player.PressBack();
  siege.Player.Wait(0.5);
  const int32_t frame = siege.Game().Controller().CurrentFrame();
  siege.Player.Wait(2);
  // The same frame after two seconds shows that the simulation stands still behind the menu, and a
  // higher one after Resume that it goes on from there.
  EXPECT_EQ(siege.Game().Controller().CurrentFrame(), frame);
  EXPECT_FALSE(siege.Player.Sees("Timer"));
  siege.Player.Tap("Resume");
  siege.Player.Wait(1);
  EXPECT_GT(siege.Game().Controller().CurrentFrame(), frame);

  ChooseInPauseMenu(siege, "Restart");
  siege.Siege.WaitForCards();
  // A restarted match has simulated no frame until a card starts it. The berserker that was
  // deployed before is back in the hand.
  EXPECT_EQ(siege.Game().Controller().CurrentFrame(), -1);
  EXPECT_EQ(siege.CardsLeft("berserker"), 1);

  siege.Deploy("bombard");
  siege.Player.Wait(1);
  // The view is read again after the forfeit, which works because the match stays behind its
  // result. A restart would destroy it.
  const GameView& view = siege.Game().View();
  EXPECT_TRUE(view.SelectedItem());
  ChooseInPauseMenu(siege, "Forfeit");
  EXPECT_TRUE(siege.IsConfirmed());
  EXPECT_THAT(siege.Events, Contains("Game-Ended-Lose"));
  EXPECT_FALSE(view.SelectedItem()) << "its range shows behind the result";
}

TEST(PlayedSiegeTest, ARestartEndsTheMatchAtOnceAndKeepsItsPictureForTheFade) {
  // These options replace the fixture's default of Draws::Never, since the test reads pixels from
  // the screen.
  PlayedSiege siege(ClientAppOptions{});
  siege.Enter();
  siege.Deploy("berserker");
  siege.Player.PressBack();
  siege.Player.WaitUntilUsable("Restart");
  siege.Player.Wait(0.5);
  // This Ref doesn't keep the match alive. It turns false when the match is destroyed, which is
  // how the test sees that the restart didn't wait for the fade.
  const Ref<GameFacade> match = &siege.Game();
  const Color32 sea = siege.Client.Use().TakePicture().At(20, 20);
  // Without some blue to begin with, a black screen would pass the comparison after the restart
  // too.
  ASSERT_GT(sea.b, 50);

  siege.Player.Tap("Restart");
  EXPECT_FALSE(match);
  EXPECT_NEAR(siege.Client.Use().TakePicture().At(20, 20).b, sea.b, 10);
}

TEST(PlayedSiegeTest, TheChosenArmyFights) {
  PlayedSiege siege;
  // Only slot 1 keeps its unit in the army at index 2. The one at index 1, shown as "Army 02",
  // stays empty and is made the active one.
  siege.FillArmy(2, "<b>Solo", {1});
  PlayerDataService& account = siege.Client.Get<PlayerDataService>();
  account.SetActiveArmy(account.Data().Armies()[1].get());
  siege.Enter();
  EXPECT_TRUE(siege.Card("raiders")) << "the fullest army in place of an empty one";

  siege.Player.Tap(OnScreen::Text("Army 02"));
  EXPECT_TRUE(siege.Player.Sees("EmptyArmy"));
  EXPECT_FALSE(siege.Player.Sees("Hand") || siege.Player.Sees("Begin/Hint")) << "it has no card to drag";
  siege.Player.Tap(OnScreen::Text("<b>Solo"));
  EXPECT_FALSE(siege.Player.Sees("EmptyArmy"));
  EXPECT_TRUE(siege.Player.Sees("Hand"));
  // The single slot that was kept brings two cards, pyromancer and firestorm, but counts as one
  // unit in the record below.
  EXPECT_FALSE(siege.Card("raiders"));
  EXPECT_FALSE(siege.Card("fury"));
  EXPECT_TRUE(siege.Card("firestorm"));

  siege.Deploy("pyromancer");
  siege.Player.Wait(3);
  EXPECT_FALSE(siege.Player.Sees("Tray") || siege.Player.Sees("Recharge")) << "that was the last card";
  EXPECT_EQ(siege.Game().HumanPlayer().PlayerData().army().units_size(), 1);

  ChooseInPauseMenu(siege, "Forfeit");
  EXPECT_TRUE(siege.IsConfirmed());
}

TEST(PlayedSiegeTest, ABattleIsReportedAtOnceInTheFirstCampaignAndElseAtItsEnd) {
  for (const auto& [battle, isBatched] : {std::pair("start_2", false), {"embers_1", true}}) {
    SCOPED_TRACE(battle);
    // The events and the callback are declared before the siege, so they are destroyed after it.
    // The client still holds references to them while it quits.
    std::vector<dtos::analytics::Event> sent;
    const auto record = [&](const dtos::analytics::Events& batch) {
      for (const auto& event : batch.events()) {
        if (event.eventproperties().contains("zoziz")) sent.push_back(event);
      }
      return true;
    };
    PlayedSiege siege({.Drawing = Draws::Never, .Setup = [&](AppOptions& options) {
                         options.Factories.Add<AnalyticsService>([&] { return MakeOwned<AnalyticsService>(record); });
                       }});
    siege.Enter(battle);
    siege.Player.Tap("Tip");
    siege.Player.WaitUntilUsable("Understood");
    siege.Player.PressBack();
    siege.Player.WaitUntilGone("Understood");
    siege.Deploy("bombard");
    siege.Player.Wait(1);
    siege.Siege.PlayOneMove();  // aims it
    siege.WaitForRecharge();
    // Both bombards go to the same point of the field, so the second one joins the first and is
    // reported as paired.
    siege.Deploy("bombard");
    // The five are the start, the opened tip, the first bombard, its aiming and the second
    // bombard. In a batched battle just the start has gone out by now, and the others follow when
    // the restart ends the battle.
    EXPECT_EQ(sent.size(), isBatched ? 1U : 5U);

    ChooseInPauseMenu(siege, "Restart");
    ASSERT_GE(sent.size(), 5U);
    EXPECT_EQ(sent[0].name(), "zoziz_started");
    EXPECT_THAT(sent[0].userproperties(), Contains(Pair("user_current_level", isBatched ? "1-0-0" : "0-1-0")));
    EXPECT_EQ(sent[1].name(), "zoziz_tip_opened");
    EXPECT_THAT(sent[2].eventproperties(), IsSupersetOf({Pair("zoziz_type", isBatched ? "pve" : "tutorial"),
                                                         Pair("deploy_index", "0"), Pair("paired", "false")}));
    EXPECT_EQ(sent[3].name(), "zoziz_engine_aimed");
    EXPECT_THAT(sent[3].eventproperties(), IsSupersetOf({Pair("entity_id", "bombard"), Pair("entity_level", "1")}));
    EXPECT_THAT(sent[4].eventproperties(), IsSupersetOf({Pair("deploy_index", "1"), Pair("paired", "true")}));
  }
}

/// Up to three fingers that land, move and lift at random, often on the cards. They keep off the buttons of the pause
/// menu, which would end the battle.
class RandomFingers {
 public:
  RandomFingers(PlayedSiege& siege, uint32_t seed) : siege_(siege), random_(seed) {}

  // One random step. A HUD that takes no input means that the pause menu is open or the battle is
  // over, and Stop deals with both. A free finger lands, half of the time on a card. One that is
  // down moves in two of three cases and otherwise lifts or, one time in ten, is cancelled.
  void Act() {
    if (!siege_.Hud().IsInteractive) return Stop();
    const int finger = Below(3);
    if (Below(150) == 0) {
      siege_.Player.PressBack();
    } else if (Below(200) == 0) {
      // Between 900 by 500 and 1599 by 999, changed while fingers may be down.
      CurrentScreen().SetNativeSize({900 + Below(700), 500 + Below(500)});
    } else if (!fingers_.contains(finger)) {
      Post(finger, TouchPhase::Began, Below(2) == 0 ? PointOfACard() : AnyPoint());
    } else if (Below(3) > 0) {
      Post(finger, TouchPhase::Moved, Below(8) == 0 ? PointOfACard() : AnyPoint(60));
    } else {
      Post(finger, Below(10) == 0 ? TouchPhase::Cancelled : TouchPhase::Ended, fingers_[finger]);
    }
    siege_.Player.Wait(0.025 * Below(8));
  }

  // Cancels the fingers that are down, then closes the pause menu if it is open. Post takes its
  // arguments by value and erases the finger, so the loop may read them from the map and still
  // comes to an end.
  void Stop() {
    while (!fingers_.empty()) Post(fingers_.begin()->first, TouchPhase::Cancelled, fingers_.begin()->second);
    siege_.Player.Wait(0.5);
    if (!siege_.Outcome && !siege_.Hud().IsInteractive) siege_.Player.PressBack();
    siege_.Player.Wait(0.5);
  }

 private:
  // From 0 to limit - 1, so the limit must be above 0. Everything random comes from the one seeded
  // generator, so a seed repeats its touches.
  int Below(int limit) { return static_cast<int>(random_() % static_cast<uint32_t>(limit)); }

  // The margin lets a finger leave the screen: with 60 and a width of 1000, x runs from -60 to
  // 1059.
  Vector2 AnyPoint(int margin = 0) {
    const int x = Below(CurrentScreen().Size().x + 2 * margin);
    const int y = Below(CurrentScreen().Size().y + 2 * margin);
    return Vector2(x - margin, y - margin);
  }

  Vector2 PointOfACard() {
    const auto cards = siege_.Hud().GetComponent<HudArmyDisplayer>()->Cards();
    return cards[random_() % cards.size()]->GetTransform().Position();
  }

  // Keeps in fingers_ just those that are down, each with its last point, where Act lifts them and
  // Stop cancels them.
  void Post(int finger, TouchPhase phase, Vector2 point) {
    Input::Current().Post(TouchEvent{.FingerId = finger, .Phase = phase, .Position = point});
    fingers_[finger] = point;
    if (phase == TouchPhase::Ended || phase == TouchPhase::Cancelled) fingers_.erase(finger);
  }

  PlayedSiege& siege_;
  std::mt19937 random_;
  std::map<int, Vector2> fingers_;
};

// HUD_SEEDS=100-199 plays those. Even ones are duels.
TEST(PlayedSiegeTest, AfterRandomTouchesTheCardsStillWorkAndTheServerConfirmsTheRecord) {
  for (const unsigned seed : GetSeeds("HUD_SEEDS", 2)) {
    SCOPED_TRACE(seed);
    PlayedSiege siege;
    const bool isDuel = seed % 2 == 0;
    // Has to come before the battle, or the server wouldn't accept its record.
    if (isDuel) siege.UnlockFirstDuel();
    siege.Enter(isDuel ? "embers_3" : "start_1");
    RandomFingers fingers(siege, seed);
    const auto play = [&](Fixed until) {
      while (!siege.Outcome && siege.Game().View().Time() < until) fingers.Act();
      fingers.Stop();
    };

    // Long enough for some card to be deployed, which the D proves, and too short for the siege to
    // be decided.
    play(14);
    ASSERT_FALSE(siege.Outcome);
    EXPECT_THAT(siege.TakeCommands(), testing::HasSubstr("D"));
    siege.Player.Wait(2);
    siege.WaitForRecharge();
    const auto& deployable = siege.Game().HumanPlayer().DeployableUnits;
    for (const char* unit : {"berserker", "pyromancer", "raiders", "leapers", "fire_mine", "bombard", "scorcher"}) {
      EXPECT_EQ(siege.CardsLeft(unit) > 0, std::ranges::count(deployable, unit) > 0) << unit;
    }
    // Drops what the random touches left, so that the next check sees one drag alone: its previews
    // fold into a single P, and the D follows.
    siege.TakeCommands();
    siege.Deploy(siege.CardsLeft("raiders") > 0 ? "raiders" : "leapers");
    EXPECT_EQ(siege.TakeCommands(), "PD");

    // One second more than the 10:00 on the clock of start_1, so the battle reaches its outcome.
    play(601);
    EXPECT_TRUE(siege.IsConfirmed());
  }
}

}  // namespace

}  // namespace game
