#include <functional>
#include <random>
#include <set>

#include "engine/graphics/screen.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/client/menus/army/army_builder.h"
#include "tests/client/menus/matches/contender.h"

namespace game {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const ArmyBuilder::UnitIds STARTING_ARMY = {"berserker",     "pyromancer", "raiders", "leapers",
                                            "battering_ram", "fire_mine",  "bombard", "scorcher"};

class ArmyScreenTest : public testing::Test {
 protected:
  ArmyScreenTest() {
    user_.ReachMenu();
    user_.Edit([&](server::Account& account) { GiveUnits(account, game_.Server.Data(), {"wolves", "warden"}); });
    armies_.Open();
  }
  ~ArmyScreenTest() override { EXPECT_THAT(user_.Client.Use().TakeErrors(), IsEmpty()); }

  void Drag(const OnScreen& from, const ScriptedPlayer::Place& to) {
    user_.Player().Drag(from, to);
    user_.Player().Wait(0.3);
  }

  /// From the main menu, or from a unit's own screen.
  void GoBackToTheArmies() {
    if (user_.Player().Sees("MainMenu/Army")) return armies_.Open();
    user_.Player().PressBack();
    user_.Player().Wait(0.5);
  }

  OnlineGame game_;
  GameUser user_{game_, {.Drawing = Draws::Never}};
  ArmyBuilder armies_{user_};
};

TEST_F(ArmyScreenTest, EachKindOfUnitFollowsTheLastAndBeginsWithThePlayersOwn) {
  user_.Client.Use();
  std::vector<std::pair<dtos::inventory::UnitCategory, bool>> order;
  for (const Shared<Entity>& unit : CurrentScene().FindComponents<UnitLibraryDisplay>().at(0)->ProcessedData()) {
    order.emplace_back(GetUnitCategory(unit.get()), !user_.Data().Data().GetUnit(unit->UID()));
  }
  EXPECT_GE(order.size(), 32);
  EXPECT_TRUE(std::ranges::is_sorted(order));
}

TEST_F(ArmyScreenTest, CardsChangePlacesLeaveAndJoinWhereTheyFit) {
  ArmyBuilder::UnitIds army = STARTING_ARMY;
  const auto expect = [&](const char* what) {
    SCOPED_TRACE(what);
    EXPECT_EQ(armies_.Shown(), army);
  };
  Drag(armies_.Slot(0), armies_.Slot(1));
  std::swap(army[0], army[1]);
  expect("two heroes change places");
  Drag(armies_.Slot(0), armies_.Slot(3));
  expect("no place for a hero");
  user_.Player().Press(armies_.Slot(3));
  user_.Player().MoveTo("Library");
  EXPECT_TRUE(user_.Player().Sees(OnScreen("slot/Fits").At(2)));
  EXPECT_FALSE(user_.Player().Sees(OnScreen("slot/Fits").At(3))) << "the slot that it comes from doesn't light up";
  user_.Player().MoveTo(armies_.Slot(3));
  user_.Player().Release();
  user_.Player().Wait(0.3);
  expect("back where it was");

  Drag(armies_.Slot(3), "Library/Next");
  army[3] = "";
  expect("dragged out");
  Drag(armies_.Slot(5), armies_.Slot(3));
  std::swap(army[3], army[5]);
  expect("into an empty slot");
  Drag(armies_.Card("wolves"), armies_.Slot(0));
  army[5] = "wolves";
  expect("dropped on a hero, it goes to the free slot that it fits");
  Drag(armies_.Card("leapers"), armies_.Slot(2));
  army[2] = "leapers";
  expect("it takes the place of another");
  Drag(armies_.Slot(4), "Library/Next");
  army[4] = "";
  user_.Tap("Library/Next");
  user_.Player().Wait(1);
  Drag(armies_.Card("battering_ram"), armies_.Slot(5));
  army[5] = "battering_ram";
  expect("the way to a far slot is flat, but turns no page");

  EXPECT_EQ(armies_.OnServer(0), STARTING_ARMY);
  armies_.Leave();
  EXPECT_EQ(armies_.OnServer(0), army);
}

TEST_F(ArmyScreenTest, SaysWhyAUnitCannotJoin) {
  const std::pair<const char*, const char*> cases[] = {
      {"raiders", "Already in your army"}, {"oracle", "Locked"}, {"warden", "Opposing houses"}};
  for (const auto& [unit, reason] : cases) {
    user_.Player().Drag(armies_.Card(unit), armies_.Slot(2));
    user_.Expect(reason);
    EXPECT_EQ(user_.Player().Sees("slot/Opposes"), unit == std::string("warden"));
  }
  EXPECT_EQ(armies_.Shown(), STARTING_ARMY);
}

TEST_F(ArmyScreenTest, ATapInspectsAUnitAndTheLibraryStaysWhereItWas) {
  user_.Tap("Library/Next");
  user_.Player().Wait(1);
  EXPECT_TRUE(user_.Player().Sees(armies_.Card("bombard")));
  EXPECT_THROW(armies_.Card("oracle"), ScriptedPlayerError) << "its place keeps no card";
  for (const OnScreen& unit : {armies_.Card("bombard"), armies_.Slot(6)}) {
    user_.Tap(unit);
    user_.Expect("Bombard");
    user_.Player().PressBack();
    user_.Player().WaitUntilUsable("Library");
    EXPECT_TRUE(user_.Player().Sees(armies_.Card("bombard")));
  }
}

TEST_F(ArmyScreenTest, ArmiesAreSavedBeforeThePhoneSleepsAndBeforeABattle) {
  Drag(armies_.Slot(0), "Library/Next");
  ArmyBuilder::UnitIds army = STARTING_ARMY;
  army[0] = "";
  user_.Client.Use()->SetPaused(true);
  game_.Server.Step();
  EXPECT_EQ(armies_.OnServer(0), army);
  user_.Client.Use()->SetPaused(false);

  Drag(armies_.Slot(1), armies_.Slot(0));
  std::swap(army[0], army[1]);
  game_.Server.Network().Faults = {.MinDelay = std::chrono::seconds(5), .MaxDelay = std::chrono::seconds(5)};
  armies_.Leave();
  user_.Tap("MainMenu/Campaign");
  SiegePlayer(*user_.Client.Use(), user_.Player()).WaitForCards();
  EXPECT_EQ(armies_.OnServer(0), army);
}

TEST(ArmyScreen, WithoutAHeroTheMenuShowsTheWardenAtThePlayersLevel) {
  OnlineGame game;
  GameUser user(game, {.Drawing = Draws::ForPictures});
  user.ReachMenu();
  user.Edit([](server::Account& account) {
    for (dtos::inventory::ArmySlot& slot : *account.mutable_armies(0)->mutable_slots()) slot.clear_unitid();
    account.add_units()->set_id("lost");  // a unit that new game data lacks
  });
  user.Expect("Warden");
  EXPECT_FALSE(user.Player().Sees("Hero/Level"));
  user.TakePicture("menu_foreign_warden");
  user.Edit([&](server::Account& account) {
    GiveUnits(account, game.Server.Data(), {"warden"});
    account.mutable_units()->rbegin()->set_level(3);
  });
  user.Expect("Level 3");
}

/// Touches the army screen without a plan, and likes cards.
class RandomFingers {
 public:
  RandomFingers(GameUser& user, uint32_t seed) : user_(user), random_(seed) {}

  int Roll(int sides) { return static_cast<int>(random_() % static_cast<uint32_t>(sides)); }
  Vector2 AnyPoint() { return Vector2(PixelSize{Roll(CurrentScreen().Size().x), Roll(CurrentScreen().Size().y)}); }

  template <class Component>
  Vector2 Any() {
    const std::vector<Ref<Component>> all = CurrentScene().FindComponents<Component>();
    while (true) {
      const OnScreen thing(&all[random_() % all.size()]->Owner());
      if (user_.Player().Sees(thing)) return user_.Player().Locate(thing);  // others are being scrolled out of view
    }
  }

  void Act() {
    ScriptedPlayer& player = user_.Player();
    user_.Client.Use();
    switch (Roll(8)) {
      case 0:
        return player.Tap(Roll(2) == 0 ? AnyPoint()
                                       : player.Locate(OnScreen::Text(fmt::format("Army 0{}", 1 + Roll(3)))));
      case 1:
        return player.Drag({{AnyPoint(), AnyPoint()}, {AnyPoint(), AnyPoint()}});
      case 2:
        return AbortDrag([this] {
          user_.Client.Use()->SetFocus(false);  // somebody calls
          user_.Player().Wait(0.1);
          user_.Client.Use()->SetFocus(true);
        });
      case 3:
        return AbortDrag([this] {
          const PixelSize sizes[] = {{1280, 720}, {1600, 720}, {1024, 768}};
          CurrentScreen().SetNativeSize(sizes[Roll(3)]);
        });
      default:
        return player.Drag(Any<DragHandler>(), Roll(3) == 0 ? AnyPoint() : Any<ArmySlotDisplay>(), 0.1 * Roll(4));
    }
  }
  void AbortDrag(const std::function<void()>& interrupt) {
    user_.Player().Press(Any<DragHandler>());
    user_.Player().MoveTo(AnyPoint());
    interrupt();
    user_.Player().Release();
  }

 private:
  GameUser& user_;
  std::mt19937 random_;
};

// For another run: ARMY_SEED=7.
TEST_F(ArmyScreenTest, AfterAnyDragsTheServerHasTheArmiesThatWereShown) {
  const char* seed = std::getenv("ARMY_SEED");
  RandomFingers fingers(user_, seed ? static_cast<uint32_t>(std::stoul(seed)) : 1);
  user_.Edit([&](server::Account& account) { GiveUnits(account, game_.Server.Data()); });
  std::set<ArmyBuilder::UnitIds> seen;
  for (int visit = 0; visit < 12; ++visit) {
    for (int action = 0; action < 25; ++action) {
      fingers.Act();
      user_.Player().Wait(0.3);
      while (!user_.Player().Sees("Library")) GoBackToTheArmies();
    }
    std::vector<ArmyBuilder::UnitIds> shown;
    for (int army = 1; army <= 3; ++army) {
      user_.Tap(OnScreen::Text(fmt::format("Army 0{}", army)));
      user_.Player().Wait(0.3);
      shown.push_back(armies_.Shown());
    }
    fingers.AbortDrag([this] { user_.Player().PressBack(); });
    user_.Player().WaitUntilUsable("MainMenu/Army");
    for (int army = 0; army < 3; ++army) ASSERT_EQ(armies_.OnServer(army), shown[static_cast<size_t>(army)]);
    ASSERT_THAT(user_.Client.Use().TakeErrors(), IsEmpty()) << "in visit " << visit;
    seen.insert(shown.begin(), shown.end());
    armies_.Open();
  }
  EXPECT_GT(seen.size(), 10) << "hardly any drag did something";
}

TEST(ArmyScreen, LooksRightForEveryPlayerOnEveryScreen) {
  OnlineGame game;
  const std::pair<const char*, PixelSize> shapes[] = {
      {"16_9", {1280, 720}}, {"wide", {1600, 720}}, {"4_3", {1024, 768}}};
  for (const auto& [shape, size] : shapes) {
    GameUser user(game, {.Size = size});
    user.ReachMenu();
    ArmyBuilder armies(user);
    const auto takePictures = [&](const std::string& player) {
      armies.Open();
      user.Player().Wait(1);
      user.TakePicture(fmt::format("army_{}_{}", player, shape));
      armies.Leave();
    };
    takePictures("new");
    user.Edit([&](server::Account& account) {
      Contender::AddWins(account, 0, 0, 2);
      GameUser::TakeDailyReward(account);
      GiveUnits(account, game.Server.Data(),
                {"raiders", "wolves", "monks", "windwalker", "warden", "lantern", "sling"});
    });
    takePictures("middle");
    user.Edit([&](server::Account& account) { GiveUnits(account, game.Server.Data()); });
    takePictures("all");
    if (shape == std::string("4_3")) {
      armies.Open();
      EXPECT_TRUE(user.Player().Sees(armies.Card("bombard"))) << "there is room for all rows";
      armies.Leave();
    }

    user.Client.Use()->GetTranslations().SetCurrentLanguage("German");
    armies.Open();
    user.Tap(OnScreen::Text("Armee 02"));
    user.Player().Drag(armies.Card("wolves"), armies.Slot(2));
    user.Player().Press(armies.Card("windwalker"));
    user.Player().MoveTo(armies.Slot(1));
    user.TakePicture(fmt::format("army_drag_{}", shape));
    user.Player().Release();
    armies.Leave();
    user.TakePicture(fmt::format("army_menu_{}", shape));
  }
}

}  // namespace

}  // namespace game
