#include <cstdlib>
#include <random>

#include "base/text.h"
#include "client/app/siege_player.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/runner/game_controller.h"
#include "engine/graphics/screen.h"
#include "engine/widgets/selectable.h"
#include "tests/client/menus/game_user.h"
#include "tests/client/menus/matches/contender.h"

namespace game {
namespace {

/// Works the whole client without a plan, and now and then loses the network or puts the phone away. It is drawn to
/// battles, and makes some sensible moves there, or it would hardly ever see one through.
class RandomPlayer {
 public:
  RandomPlayer(OnlineGame& game, OnlineClient& client, uint32_t seed) : game_(game), client_(client), random_(seed) {}

  double PlayedSeconds() const { return seconds_; }

  bool IsOnMainMenu() {
    ScriptedPlayer player = Player();
    try {
      player.WaitUntilUsable("MainMenu/Settings", 0);
      return true;
    } catch (const ScriptedPlayerError&) {
      return false;
    }
  }

  void Act() {
    ScriptedPlayer player = Player();
    try {
      DoSomething(player);
      player.Wait(Roll(10) == 0 ? 2 : 0.1 * Roll(4));
    } catch (const ScriptedPlayerError&) {
      game_.Step();  // it was covered or disabled, or the client has quit
    }
    if (client_.Use()->IsRunning()) return;
    client_.Quit();
    client_.Start();
  }

 private:
  ScriptedPlayer Player() {
    ScriptedPlayer player(*client_.Use(), [this](double seconds) {
      seconds_ += seconds;
      client_.Network->IsOffline = seconds_ < offlineUntil_;
      game_.Step(seconds);
    });
    player.SetFrameTime(0.05);
    return player;
  }

  int Roll(int sides) { return static_cast<int>(random_() % static_cast<uint32_t>(sides)); }
  Vector2 AnyPoint() { return Vector2(PixelSize{Roll(CurrentScreen().Size().x), Roll(CurrentScreen().Size().y)}); }

  void DoSomething(ScriptedPlayer& player) {
    SiegePlayer siege(*client_.Use(), player);
    if (siege.Hud() && siege.Hud()->AcceptsInput() && Roll(10) == 0) {
      for (int moves = Roll(4) == 0 ? 150 : 5; moves > 0 && siege.PlayOneMove();) --moves;
    } else if (IsOnMainMenu() && Roll(4) == 0) {
      RebuildArmy();
      const bool isStory = ++battlesBegun_ % 2 == 0;
      player.Tap(isStory ? "MainMenu/Campaign" : "MainMenu/Versus");
      if (!isStory) player.WaitUntilUsable("Details/Play", 5);
      if (!isStory) player.Tap("Details/Play");
      player.Wait(Roll(30));  // a bot only comes to those who wait
    } else {
      DoAnything(player);
    }
  }

  /// It takes armies apart faster than it builds them, and nobody fights with half of one.
  void RebuildArmy() {
    PlayerDataService& player = client_.Get<PlayerDataService>();
    const std::shared_ptr<PlayerArmy> army = player.Data().Armies().front();
    player.SetActiveArmy(army.get());
    if (army->IsComplete()) return;
    for (ArmySlot& slot : army->Slots()) slot.Equip(nullptr);
    for (const auto& unit : player.Data().Units()) {  // the first ones fit together
      const Entity* blueprint = player.Blueprints()->Get(unit->id());
      if (blueprint) army->TryEquip(blueprint);
    }
    player.SaveDirtyArmies();
  }

  void DoAnything(ScriptedPlayer& player) {
    const std::vector<Ref<Selectable>> widgets = CurrentScene().FindComponents<Selectable>();
    const int choice = Roll(100);
    if (choice < 40 && !widgets.empty()) {
      player.Tap(OnScreen(&widgets[random_() % widgets.size()]->Owner()));
    } else if (choice < 55) {
      player.Tap(AnyPoint());
    } else if (choice < 80) {
      const Vector2 from = AnyPoint() * Vector2(1, Roll(2) == 0 ? 0.2f : 1);  // cards are at the bottom
      player.Drag(from, AnyPoint());
    } else if (choice < 85) {
      player.Drag({{AnyPoint(), AnyPoint()}, {AnyPoint(), AnyPoint()}});
    } else if (choice < 93) {
      player.PressBack();
    } else if (choice < 97) {
      player.Type("Abc123é");
    } else if (choice < 99) {
      client_.Use()->SetPaused(true);
      client_.Use()->SetPaused(false);
      game_.Step(Roll(2) == 0 ? 1 : 3 * 3600);  // a phone tells of that time only in the first frame after it
    } else {
      client_.CutLinks();
      offlineUntil_ = seconds_ + Roll(3) * 4;
    }
  }

  OnlineGame& game_;
  OnlineClient& client_;
  std::mt19937 random_;
  double seconds_ = 0;
  double offlineUntil_ = 0;
  int battlesBegun_ = 0;
};

int ReadSetting(const char* name, int usual) {
  const char* text = std::getenv(name);
  return text ? ParseNumber<int>(text).value() : usual;
}

/// Whether it has played a story siege and a ranked match, and the server has confirmed two battles.
bool HasSeenBothKindsOfBattle(const OnlineClient& client) {
  const auto count = [&](const char* text) {
    return std::ranges::count_if(client.LogLines, [&](const auto& line) { return line.find(text) != line.npos; });
  };
  const auto ranked = count("All opponents ready");
  return ranked > 0 && count("Game started") > ranked && count("validated succesfully") >= 2;
}

void UnlockVersus(OnlineGame& game, OnlineClient& client) {
  ScriptedPlayer player = PlayerOf(game, client);
  WaitForMainMenu(player);
  game.Server.Game().EditAccount(client.Get<PlayerDataService>().PlayerID(),
                                 [](server::Account& account) { Contender::AddWins(account, 0, 0, 2); });
  client.CutLinks();  // the next login tells the client
  game.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
}

// For a longer or another run: RANDOM_PLAYER_MINUTES=60 RANDOM_PLAYER_SEED=7. Even seeds start as a new player.
TEST(RandomPlayerTest, LeavesNoErrorInTheLogAndAlwaysFindsBackToTheMenu) {
  const auto seed = static_cast<uint32_t>(ReadSetting("RANDOM_PLAYER_SEED", 1));
  const double duration = 60.0 * ReadSetting("RANDOM_PLAYER_MINUTES", 3);
  constexpr double LONGEST_ABSENCE = 15 * 60;  // more than any match takes
  OnlineGame game(seed, Newcomers::AreGuided);
  OnlineClient& client = game.AddClient(WithBootScene({.Drawing = Draws::Never}));
  if (seed % 2 == 1) UnlockVersus(game, client);
  RandomPlayer player(game, client, seed);

  double lastSeen = 0;
  for (bool isDone = false; !isDone;) {
    client.Use()->Global<GameControllerOptions>().HasThread = false;  // so that a seed repeats
    player.Act();
    if (player.IsOnMainMenu()) {
      lastSeen = player.PlayedSeconds();
      isDone = lastSeen >= duration && HasSeenBothKindsOfBattle(client);
    }
    // Matchmaking logs every broken link to the relay as an error, and so does loading if the device sleeps meanwhile.
    ASSERT_THAT(client.Use().TakeErrors(),
                testing::Each(testing::AnyOf(testing::HasSubstr("PvPMatchmake"), testing::HasSubstr("timed out"))))
        << "after " << player.PlayedSeconds() << " s";
    ASSERT_LT(player.PlayedSeconds() - lastSeen, LONGEST_ABSENCE) << client.LogLines.back();
    ASSERT_LT(player.PlayedSeconds(), duration + 2 * 3600) << "It doesn't get into both kinds of battle";
  }
}

}  // namespace
}  // namespace game
