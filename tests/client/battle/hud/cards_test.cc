#include <gmock/gmock.h>

#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/power_decorator.h"
#include "client/battle/input/position_validators.h"
#include "client/battle/input/world_input_submodule.h"
#include "client/battle/scene/game_camera.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/canvas/image.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/screen_utils.h"
#include "engine/input/input.h"
#include "simulation/abilities/cooldown_modifiers.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"
#include "tests/client/battle/hud/played_siege.h"

namespace game {

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

const Vector2 MID_FIELD{700, 420};

class CardsTest : public testing::Test, public PlayedSiege {
 protected:
  CardsTest() : PlayedSiege({.Drawing = Draws::Never}, {{"marker.yaml", "CardMarker: {entityUID: raiders}"}}) {
    Enter();
  }

  /// Where the last command of that kind puts its entity.
  template <class Command>
  Vector3 LastPosition() const {
    for (auto command = Commands.rbegin(); command != Commands.rend(); ++command) {
      if (const auto* found = std::get_if<Command>(&*command)) return ToVector3(ToFixed(found->sposition()));
    }
    throw std::runtime_error("There was no such command");
  }
  static float Miss(Vector3 point, Vector2 screen) { return glm::distance(point, GetGroundPoint(screen).value()); }
};

TEST_F(CardsTest, ACardThatLeavesItsPlaceStartsTheMatchAndDeploysUnderTheFinger) {
  const Vector2 home = CardPoint("raiders");
  Player.Press(home);
  Player.MoveTo(home + Vector2(0, 48));
  Player.Wait(1);
  EXPECT_EQ(Game().Controller().CurrentFrame(), -1);
  EXPECT_EQ(CardsLeft("raiders"), 3);

  Player.MoveTo(home + Vector2(0, 53));
  EXPECT_THAT(Events, Contains("Start"));
  EXPECT_FALSE(Player.Sees("ArmyChoice"));

  const Vector2 target = Siege.ZonePoint(0.5f);
  Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Moved, .Position = target});
  Online.Step();
  EXPECT_LT(Miss(LastPosition<core::PreviewDeployCommand>(), target), 0.05f) << "in the same frame";

  Player.MoveTo(target, 0);
  Player.Release();
  EXPECT_LT(Miss(LastPosition<core::DeployCommand>(), target), 0.05f);
  EXPECT_EQ(TakeCommands(), "PD");
  EXPECT_EQ(CardsLeft("raiders"), 3);
}

TEST_F(CardsTest, ADragThatFitsIntoOneSlowFrameDeploysToo) {
  for (const char* card : {"raiders", "leapers"}) {  // the first also starts the match
    const Vector2 target = Siege.ZonePoint(0.5f);
    Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Began, .Position = CardPoint(card)});
    Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Moved, .Position = target});
    Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Ended, .Position = target});
    Player.Wait(10);
    EXPECT_EQ(TakeCommands(), "PD") << card;
  }
}

TEST_F(CardsTest, ADragFromBetweenTwoCardsTakesOneOfThem) {
  Player.Drag((CardPoint("raiders") + CardPoint("leapers")) / 2.0f, MID_FIELD);
  EXPECT_EQ(TakeCommands(), "PD");
}

TEST_F(CardsTest, AUnitOnTheMouseStaysInTheZoneAndTurnsTheCameraAtTheEdge) {
  Hold("berserker", MID_FIELD, MOUSE_FINGER);
  Player.Wait(0.2);
  EXPECT_TRUE(
      Game().HumanPlayer().DeployArea().IsInDeployArea(ToFixed3(LastPosition<core::PreviewDeployCommand>()).XZ()));
  const float angle = Hud().Rig()->Angle();

  Player.MoveTo(Vector2(100, 300), 0.3, MOUSE_FINGER);
  Player.Wait(0.5);
  EXPECT_GT(Hud().Rig()->Angle(), angle + 1);

  Player.Release(MOUSE_FINGER);
  EXPECT_FALSE(Card("berserker")) << "its only card is used";
  EXPECT_TRUE(Card("fury"));
}

TEST_F(CardsTest, ATapExplainsACardAndGivesNoCommand) {
  for (const auto& [card, text] : {std::pair("raiders", "Raiders"), {"firestorm", "Hero: Pyromancer"}}) {
    Player.Tap(CardPoint(card));
    Player.WaitFor(OnScreen::Text(text));
  }
  EXPECT_EQ(TakeCommands(), "");
  EXPECT_THAT(Events, Not(Contains("Start")));
}

TEST_F(CardsTest, APowerLandsAboveTheFingerAndThenRecharges) {
  Start();
  Player.Drag(CardPoint("firestorm"), MID_FIELD);
  EXPECT_LT(Miss(LastPosition<core::DeployCommand>(), MID_FIELD + Vector2(0, ScreenUtils::CentimeterToPixels(0.6f))),
            0.05f);
  EXPECT_EQ(TakeCommands(), "PD");
  EXPECT_EQ(TextOf("firestorm/Seconds"), "25");
  EXPECT_FALSE(Hud().IsRecharging());

  Player.Wait(24);
  Player.Drag(CardPoint("firestorm"), MID_FIELD);
  EXPECT_EQ(TakeCommands(), "");

  // A nudge must not use it again at the old point.
  Player.WaitUntilGone("firestorm/Seconds", 1);
  Player.Drag(CardPoint("firestorm"), CardPoint("firestorm") - Vector2(50, 20));
  EXPECT_EQ(TakeCommands(), "");
  Player.Drag(CardPoint("firestorm"), MID_FIELD);
  EXPECT_EQ(TakeCommands(), "PD");
}

TEST_F(CardsTest, APowerThatArrivesLateRechargesUntilTheMatchAcceptsItAgain) {
  Start();
  Player.Wait(0.02);  // the release has to fall between two frames of the match
  Hold("firestorm", MID_FIELD);
  Player.Release();
  const core::PlayerInputFrame heldUp = Game().HumanPlayer().FlushInputs();  // as by a broken link
  Player.Wait(5);
  for (const auto& command : heldUp.scommands()) Game().HumanPlayer().RecordCommand(*ReadCommand(command));

  Player.Wait(21.5);
  ASSERT_TRUE(Player.Sees("firestorm/Seconds"));
  EXPECT_EQ(TextOf("firestorm/Seconds"), "4");
  Player.WaitUntilGone("firestorm/Seconds", 4);
}

TEST_F(CardsTest, APowerThatPointsAtTheSkyKeepsItsLastPlace) {
  Start();
  Hold("fury", MID_FIELD);
  const Vector3 last = LastPosition<core::PreviewDeployCommand>();
  const Vector2 sky(640, 20000);
  ASSERT_FALSE(GetGroundPoint(sky));

  Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Moved, .Position = sky});
  Player.Wait(0.1);

  EXPECT_EQ(LastPosition<core::PreviewDeployCommand>(), last);
}

TEST_F(CardsTest, UnitsShareACooldownAndOneThatIsReleasedEarlyWaitsForItsEnd) {
  Deploy("raiders");
  std::set<std::string> seconds;
  for (int i = 0; i < 20; ++i) {
    Player.Wait(0.05);
    if (Player.Sees("Recharge/Seconds")) seconds.insert(TextOf("Recharge/Seconds"));
  }
  EXPECT_THAT(seconds, ElementsAre("6"));
  EXPECT_TRUE(Player.Sees("leapers/Grey"));
  TakeCommands();
  Deploy("leapers");
  EXPECT_EQ(TakeCommands(), "");

  Player.WaitUntil("two seconds are left", [&] { return TextOf("Recharge/Seconds") == "2"; });
  Deploy("leapers");
  EXPECT_EQ(TakeCommands(), "P");
  Deploy("raiders");
  EXPECT_EQ(TakeCommands(), "") << "while another waits";
  Player.Wait(2);
  EXPECT_EQ(TakeCommands(), "D");
  EXPECT_TRUE(Hud().IsRecharging());

  WaitForRecharge();
  Player.Wait(0.1);
  EXPECT_FALSE(Player.Sees("leapers/Grey"));
  EXPECT_EQ(Player.Find("Recharge/Charge")->GetComponent<Image>()->FillAmount(), 1) << "the orb is lit";
  Deploy("leapers");
  EXPECT_EQ(TakeCommands(), "PD");
  Player.Wait(1);
  EXPECT_NEAR(static_cast<float>(Game().HumanPlayer().NextUnitDeploymentTime - Game().View().Time()), 5.2, 0.3)
      << "the match has accepted it";
}

TEST_F(CardsTest, ARushThatBeginsWhileAUnitIsOnItsWayHidesNoRecharge) {
  const StaticCooldownMultiplier rush(Fixed::Half);
  Deploy("raiders");
  WaitForRecharge();
  Player.Wait(1);
  Deploy("leapers");
  Game().Controller().ExecuteOnModel([&](GameModel& model) {
    model.GetPlayerFaction(Game().HumanPlayer().FactionIdentifier())->RegisterCooldownModifier(&rush);
  });
  Player.Wait(1);
  EXPECT_TRUE(Hud().IsRecharging());
}

TEST_F(CardsTest, TheSecondsShakeWhenACardIsDraggedTooEarly) {
  Start();
  Player.Drag(CardPoint("fury"), MID_FIELD);
  Deploy("raiders");
  Player.Wait(0.5);
  TakeCommands();
  for (const auto& [card, seconds] : {std::pair("leapers", "Recharge/Seconds"), {"fury", "fury/Seconds"}}) {
    const Transform& label = Player.Find(seconds)->GetTransform();
    EXPECT_EQ(label.LocalScale(), Vector3(1)) << card;
    Hold(card, MID_FIELD);
    EXPECT_GT(label.LocalScale().x, 1) << card;
    Player.Release();
    Player.Wait(0.5);
    EXPECT_EQ(label.LocalScale(), Vector3(1)) << card;
  }
  EXPECT_EQ(TakeCommands(), "");
}

TEST_F(CardsTest, ACardThatIsPulledALittleTooEarlyComesAlongLater) {
  Start();
  Deploy("raiders");
  Player.Wait(1);
  Player.WaitUntil("three seconds are left", [&] { return TextOf("Recharge/Seconds") == "3"; });
  TakeCommands();
  Hold("leapers", MID_FIELD);
  EXPECT_EQ(TakeCommands(), "");
  Player.Wait(1.2);
  Player.MoveTo(Siege.ZonePoint());
  EXPECT_EQ(TakeCommands(), "P");
  Player.Release();
  Player.Wait(2);
  EXPECT_EQ(TakeCommands(), "PD");
}

TEST_F(CardsTest, TheCardsComeBackAfterARefusedDeploymentAndAfterADisabledSender) {
  Start();
  Hold("raiders", Siege.ZonePoint());
  Player.Release();
  Game().HumanPlayer().FlushInputs();  // so the match never starts a cooldown
  WaitForRecharge();
  TakeCommands();
  Deploy("raiders");
  EXPECT_EQ(TakeCommands(), "PD");

  Player.Wait(4.6);
  Deploy("leapers");
  Hud().SetEnabled(false);
  Hud().SetEnabled(true);
  WaitForRecharge();
  EXPECT_EQ(TakeCommands(), "PC");
  EXPECT_EQ(CardsLeft("leapers"), 3);
  Deploy("leapers");
  EXPECT_EQ(TakeCommands(), "PD");
}

TEST_F(CardsTest, ADragThatIsCutShortOnlyCancelsItsPreview) {
  const auto resume = [&] {
    Player.WaitUntilUsable("Resume");
    Player.Tap("Resume");
    Player.WaitUntilGone("Resume");
  };
  const auto moveTo = [](Vector2 point) {
    Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Moved, .Position = point});
  };
  Vector2 home;
  const std::pair<const char*, std::function<void()>> interruptions[] = {
      {"back to its place", [&] { Player.MoveTo(home); }},
      {"out of the window",
       [&] {
         moveTo({-40, 400});
         Input::Current().Post(TouchEvent{.FingerId = 0, .Phase = TouchPhase::Ended, .Position = {-40, 400}});
       }},
      {"the back key", [&] { Player.PressBack(), resume(); }},
      {"the pause button, with another finger", [&] { Player.Tap("Pause"), resume(); }},
      {"a lost focus",
       [&] { Client.Use()->SetFocus(false), Player.Wait(0.2), Client.Use()->SetFocus(true), resume(); }},
      {"a resized window",
       [&] {
         CurrentScreen().SetNativeSize({1280, CurrentScreen().Size().y == 720 ? 960 : 720});
       }},
  };
  Start();
  for (const char* card : {"raiders", "fury"}) {
    for (const auto& [name, interrupt] : interruptions) {
      SCOPED_TRACE(fmt::format("{}: {}", card, name));
      home = CardPoint(card);
      Hold(card, MID_FIELD);
      interrupt();
      Player.Wait(0.2);
      Player.Release();
      Player.Wait(0.2);

      EXPECT_EQ(TakeCommands(), "PC");
      EXPECT_EQ(CardsLeft("raiders"), 4);
      EXPECT_LT(
          glm::distance(Vector2(Card(card)->GetComponentInChildren<CardDeployer>()->GetTransform().Position()), home),
          0.1f);
      EXPECT_FALSE(Game().View().GetViewItem(card)) << "its preview is gone";
    }
  }
  Deploy("raiders");
  EXPECT_EQ(TakeCommands(), "PD");
}

TEST_F(CardsTest, TheEndOfTheMatchTakesTheCardOutOfTheHand) {
  Hold("raiders", Siege.ZonePoint());
  Game().HumanPlayer().RecordCommand(core::ForfeitCommand());
  Player.WaitUntil("the match has ended", [&] { return Outcome != nullptr; });
  Player.Release();

  EXPECT_THAT(TakeCommands(), testing::AnyOf("P", "PC"));
  EXPECT_TRUE(IsConfirmed());
}

TEST_F(CardsTest, TwoFingersHoldOneUnitAndOnePowerAtMost) {
  Start();
  Hold("raiders", Siege.ZonePoint(), 0);
  Hold("leapers", Siege.ZonePoint(1), 1);
  Hold("raiders", Siege.ZonePoint(-1), 2);
  Hold("fury", MID_FIELD, 3);
  for (const int finger : {1, 2, 3, 0}) Player.Release(finger);

  std::vector<std::string> deployed;
  for (const GameCommand& command : Commands) {
    if (const auto* deploy = std::get_if<core::DeployCommand>(&command)) deployed.push_back(deploy->sentity());
  }
  EXPECT_THAT(deployed, testing::ElementsAre("fury", "raiders"));
  EXPECT_LT(Miss(LastPosition<core::DeployCommand>(), Siege.ZonePoint()), 0.05f);
  EXPECT_EQ(CardsLeft("raiders"), 3);
  EXPECT_EQ(CardsLeft("leapers"), 3);
}

TEST_F(CardsTest, TheOthersKeepTheirPlacesWhenOneRunsOut) {
  const Vector2 before = CardPoint("raiders");
  Deploy("berserker");
  Player.Wait(1);
  EXPECT_FALSE(Card("berserker"));
  EXPECT_LT(glm::distance(CardPoint("raiders"), before), 0.1f);
}

TEST_F(CardsTest, AMarkerFollowsItsCardWhenTheScreenChanges) {
  const Ref<SceneObject> marker = Client.Use().Spawn("marker.yaml", &Hud().Owner());
  const Vector2 before = CardPoint("raiders");

  CurrentScreen().SetNativeSize({1024, 768});
  Player.Wait(0.1);

  EXPECT_NE(CardPoint("raiders"), before);
  EXPECT_LT(glm::distance(Vector2(marker->GetTransform().Position()), CardPoint("raiders")), 0.1f);
}

class FixedAnswer final : public Object, public IDeployValidator {
 public:
  bool ValidateDeploy(Fixed3* point) override {
    *point = {1, 0, -30};
    return Accepts;
  }

  bool Accepts = false;
};

TEST_F(CardsTest, ACardCanBeForbiddenAndItsReleaseRefusedOrMoved) {
  Start();
  const Owned<FixedAnswer> validator = MakeOwned<FixedAnswer>();
  for (const char* card : {"fury", "raiders"}) {
    SCOPED_TRACE(card);
    const Ref<ICardDecorator> decorator = Card(card)->GetComponent<ICardDecorator>();
    decorator->SetAllowUsage(false);
    Player.Drag(CardPoint(card), MID_FIELD);
    EXPECT_EQ(TakeCommands(), "");

    decorator->SetAllowUsage(true);
    decorator->RegisterDeployValidator(validator.get());
    validator->Accepts = false;
    Player.Drag(CardPoint(card), MID_FIELD);
    EXPECT_EQ(TakeCommands(), "PC");

    validator->Accepts = true;
    Player.Drag(CardPoint(card), MID_FIELD);
    EXPECT_EQ(LastPosition<core::DeployCommand>(), Vector3(1, 0, -30));
    EXPECT_EQ(TakeCommands(), "PD");
  }
}

}  // namespace

}  // namespace game
