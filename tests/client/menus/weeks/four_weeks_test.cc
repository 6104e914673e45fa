// Two players live through four weeks on one server, while links break, games crash and the server restarts.
#include <random>

#include "client/menus/campaign/difficulty_selector.h"
#include "server/inventory.h"
#include "tests/client/menus/army/army_builder.h"
#include "tests/client/menus/matches/contender.h"
#include "tests/client/menus/weeks/agreement.h"
#include "tests/client/menus/weeks/ledger.h"
#include "tests/seeds.h"

namespace game {
namespace {

using namespace std::chrono_literals;

/// Ends whatever a player is doing, because their game has crashed.
struct GameCrashed {};

/// Somebody who has won two campaigns, and can do all that there is.
class Settler : public Contender {
 public:
  using Contender::Contender;

  // Writes the account that the player begins with and leaves the client closed. Start has to
  // follow before the player can act.
  void Settle(OnlineGame& game, const std::string& name) {
    Edit([&](server::Account& account) {
      account.set_name(name);
      // Day 0 is long past, so a login reward waits from the first morning on.
      account.set_lastloginrewardday(0);
      account.set_rating(RATING);
      AddWins(account, 0, 0, 2);
      AddWins(account, 1, 0, 4);
      server::AddCurrency(account, {.Gold = 2000});
      for (dtos::inventory::Unit& unit : *account.mutable_units()) unit.set_level(4);
    });
    Data().SetClientData(LocalPlayerData::CLIENT_DATA_ONGOING_CAMPAIGN, std::optional<client::OnGoingCampaign>());
    // Lets the change above reach the server before the client quits.
    game.RunFor(1);
    Client.Quit();
  }
  // Also brings a player back after quitting or crashing. What it sets belongs to the running
  // application, so it is set again after each restart.
  void Start() {
    Restart();
    Application.Global<GameControllerOptions>().HasThread = false;
    PurchasesStandIn& platform = Application.GetDevice().StandIns().Purchases;
    platform.Works = true;
    // Shop looks for this price on the screen, as "0.99 XTS".
    platform.Prices = {{"gems_handful", 0.99}};
    Player().SetFrameTime(0.05);
  }

  /// A tap for which the server carries out at most one request of that kind.
  void Order(const std::string& request, const OnScreen& button) {
    // Waits before counting, so a button that never becomes usable isn't counted. The count comes
    // before the tap, because trouble can interrupt the tap after the request has left.
    Player().WaitUntilUsable(button);
    ++Orders[request];
    Player().Tap(button);
  }
  std::map<std::string, int> Orders;

  // Unlike Quit, this gives the client no chance to finish anything.
  void Crash() {
    Application.LogReceived.UnsubscribeAll(&Client.Use());  // nobody cares what it says of its broken links
    Client.Kill();
  }

  // Doesn't wait: the exception of the scripted player is turned into a no.
  bool CanTap(const OnScreen& thing) {
    try {
      Player().WaitUntilUsable(thing, 0);
      return true;
    } catch (const ScriptedPlayerError&) {
      return false;
    }
  }
  // More than seeing the menu: a request without an answer or a reward not yet seen could still
  // change the state that ExpectAgreement compares.
  bool IsHome() {
    Client.Use();
    return CanTap("MainMenu/Settings") && ServerConnection().AuthDone &&
           ServerConnection().UnacknowledgedRequests().empty() && !Data().GetUnseenReward();
  }
  /// One step on the way back to the main menu. It takes what waits there.
  void GoHome() {
    ScriptedPlayer& player = Player();
    const char* const exits[] = {"Claim", "Body/Forfeit", "Frame/Close", "Continue"};
    // The first exit in the list that can be tapped wins, so a claim comes before closing or
    // continuing.
    const auto exit = std::ranges::find_if(exits, [this](const char* each) { return CanTap(each); });
    if (exit != std::end(exits)) {
      player.Tap(*exit);
    } else if (++turns_ % 2 == 0) {
      player.PressBack();
    } else {
      player.Tap(Vector2(640, 30));
    }
    player.Wait(0.5);
  }

 private:
  int turns_ = 0;
};

// Drives one server and two players through days and nights. Whenever a player's script lets time
// pass, its callback leads to Step, which moves the whole world on and may cause trouble. Do runs
// a deed, judges how it ended and brings both players home. The days end with a comparison, the
// nights skip hours, and the counts are judged at the end of the life.
class FourWeeks {
 public:
  FourWeeks(unsigned seed, int deedsADay) : random_(seed), game_(seed), deedsADay_(deedsADay) {
    // Set before the restart, so that the server begins with it.
    game_.Server.Settings.BotDelay = 3s;
    game_.Server.Restart();
    first_.Settle(game_, "Ashkeeper");
    second_.Settle(game_, "Mossback");
    for (Settler* each : players_) each->Start();
    GoHome();
    // Only now, because the token exists once the player has logged in.
    for (Settler* each : players_) ledger_.Watch(each->Id, each->Data().Data().AuthToken());
  }
  // The players' callbacks use members that are declared after them and so are destroyed before
  // them. Quitting here happens while all of those still exist.
  ~FourWeeks() {
    for (Settler* each : players_) each->Client.Quit();
  }

  void LiveADay() {
    for (Settler* each : players_) {
      if (!each->Client.IsRunning()) each->Start();
    }
    // Trouble comes only between here and the end of the deeds, so the comparison starts from a
    // calm state.
    isStormy_ = true;
    GoHome();
    for (Settler* each : players_) {
      for (int i = 0; i < deedsADay_; ++i) DoSomething(*each);
    }
    // Days 3, 6, 9 and so on.
    if (++day_ % 3 == 0) Do("a ranked match", [this] { Duel(); });
    // No new trouble from here on. What is left of the old has to run out: GoHome waits for the
    // players, the loop after it for a stalled link.
    isStormy_ = false;
    GoHome();
    while (stalled_) Run(1);
    for (Settler* each : players_) {  // as the alliance's screen does, because the members' ratings aren't pushed
      AllianceService& alliances = each->Client.Get<AllianceService>();
      if (alliances.HasPlayerAlliance()) alliances.RequestFullAllianceInfo(alliances.PlayerAllianceID());
    }
    // Time for the answers to the requests above.
    Run(2);
    for (Settler* each : players_) {
      SCOPED_TRACE(fmt::format("{} on day {}", each->Data().Data().UserName, day_));
      ExpectAgreement(game_, *each);
    }
    // Takes the lines away, so each day answers only for its own.
    for (const auto& [type, line] : std::exchange(game_.Server.LogLines, {})) {
      EXPECT_THAT(
          line, testing::Not(testing::AnyOf(testing::HasSubstr("[GameServer] Refused"), testing::HasSubstr("failed"))));
    }
  }

  /// Until the next morning.
  void Sleep() {
    for (Settler* each : players_) {
      CheckErrors(*each);
      // Of six nights, one begins with quitting and one with a crash on average. In the others the
      // client stays open past midnight, which has to work as well.
      const int choice = Roll(6);
      if (choice == 0) each->Client.Quit();
      if (choice == 1) each->Crash();
    }
    // At midnight itself this gives the present moment, so the time left is 0 and the step below
    // is kept from becoming -5.
    const UtcTime midnight = std::chrono::ceil<std::chrono::days>(game_.Server.Now());
    const double untilMidnight = std::chrono::duration<double>(midnight - game_.Server.Now()).count();
    // From 20:00 this leaps 14,395 s to 23:59:55. The ten seconds around midnight then pass in
    // small steps, so that the change of day happens as in play, and the last leap of 7 to 12
    // hours ends in the morning.
    Step(nullptr, std::max(0.0, untilMidnight - 5));
    Run(10);
    Step(nullptr, 3600 * (7 + Roll(6)));
  }

  /// Each kind of deed that was tried often has succeeded, and no purchase was carried out that nobody wanted.
  void ExpectAFullLife() const {
    for (const auto& [what, count] : done_) {
      if (count.Attempts < 6) continue;  // in a short life, all of so few can meet with trouble
      EXPECT_GT(count.Successes, 0) << what << ", tried " << count.Attempts;
    }
    for (const Settler* each : players_) {
      // Fewer is fine, since an order can get lost on a broken link. More would mean that a
      // request sent again was carried out twice.
      for (const auto& [request, count] : each->Orders) EXPECT_LE(ledger_.Count(each->Id, request), count) << request;
    }
  }
  void Print() const {
    for (const auto& [what, count] : done_) fmt::print("{} {}/{}, ", what, count.Successes, count.Attempts);
    fmt::print("\n");
  }

 private:
  struct Count {
    int Attempts = 0;
    int Successes = 0;
  };

  // From 0 to sides - 1. The choices in this class all come from this one generator, so another
  // call anywhere changes the rest of the life for a given seed.
  int Roll(int sides) { return static_cast<int>(random_() % static_cast<unsigned>(sides)); }

  // ---- Time, and what it brings

  void Step(Settler* acting, double seconds) {
    const UtcTime now = game_.Server.Now();
    // A player without an entry gets the epoch, which is past, and so is online.
    for (Settler* each : players_) each->Client.Network->IsOffline = now < offlineUntil_[each];
    if (stalled_ && now >= stallEnd_) std::exchange(stalled_, nullptr)->Stall(stalledSide_, false);
    game_.Step(seconds);
    // Before any trouble, because Disturb may throw and what the server has just done has to be
    // counted.
    ledger_.Update();
    // A step of 0.05 s brings trouble in 50 of 30,000 cases, so about once in 30 s. The chance
    // grows with the length of the step, so the frame time doesn't change the rate.
    if (acting && isStormy_ && Roll(30'000) < seconds * 1000) Disturb(*acting);
  }
  void Run(double seconds) {
    for (double time = 0; time < seconds; time += OnlineGame::STEP) Step(nullptr, OnlineGame::STEP);
  }

  void Disturb(Settler& acting) {
    // Set before the choice, so even trouble that comes to nothing excuses a deed that fails.
    hadTrouble_ = true;
    Settler& unlucky = *players_[Roll(2)];
    const int choice = Roll(10);
    if (choice < 4) {
      unlucky.Client.CutLinks();
      // Between 0 and 5 seconds without a network, during which new links fail too.
      offlineUntil_[&unlucky] = game_.Server.Now() + Roll(6) * 1s;
    } else if (choice < 7) {
      // One stall at a time, because there is one place to remember it and its end.
      if (stalled_) return;
      stalled_ = unlucky.Client.Network->Wires.back();
      stalledSide_ = Roll(2) == 0 ? server::Wire::CLIENT : server::Wire::SERVER;
      stalled_->Stall(stalledSide_);
      stallEnd_ = game_.Server.Now() + Roll(15) * 1s;
    } else if (choice < 9) {
      // It is the acting player who crashes, not the unlucky one: the exception has to unwind the
      // script that is running. It carries no data, so the player is kept here for Revive.
      crashed_ = &acting;
      throw GameCrashed();
    } else {
      game_.Server.Restart();
    }
  }

  // ---- What players do

  /// What fails without any trouble is a fault.
  void Do(const char* what, const std::function<void()>& activity) {
    // A link that is still stalled can spoil this deed as well.
    hadTrouble_ = stalled_ != nullptr;  // since the deed before
    // Attempts count crashes and failures. A deed that finds nothing to do returns normally and
    // counts as a success.
    ++done_[what].Attempts;
    try {
      activity();
      ++done_[what].Successes;
    } catch (const GameCrashed&) {
      Revive();
    } catch (const ScriptedPlayerError& error) {
      EXPECT_TRUE(hadTrouble_) << what << " on day " << day_ << ": " << error.what()
                               << "\nSeen by the two: " << testing::PrintToString(first_.Player().ReadScreen()) << "\n"
                               << testing::PrintToString(second_.Player().ReadScreen());
    }
    GoHome();
  }
  void Revive() {
    // The errors have to be taken before the crash, which ends the listening to the log.
    CheckErrors(*crashed_);
    crashed_->Crash();
    crashed_->Start();
  }

  /// Everybody comes back to the main menu, whatever has happened.
  void GoHome() {
    // Looks at both players again after each step, since one can be drawn away while the other is
    // on the way. The time is the game's, so the limit of 20 minutes is soon reached in a test.
    for (const UtcTime start = game_.Server.Now();;) {
      const auto stray = std::ranges::find_if(players_, [](Settler* each) { return !each->IsHome(); });
      if (stray == std::end(players_)) return;
      if (game_.Server.Now() > start + 20min) {
        throw std::runtime_error("No way back from " + testing::PrintToString((*stray)->Player().ReadScreen()));
      }
      try {
        (*stray)->GoHome();
      } catch (const GameCrashed&) {
        Revive();
      } catch (const ScriptedPlayerError&) {  // something else has just come up
        // Passes time without an acting player, so nothing new goes wrong meanwhile.
        Run(0.5);
      }
    }
  }

  void DoSomething(Settler& player) {
    // The key maker and the store get two of the nine numbers, the other deeds one each.
    switch (Roll(9)) {
      case 0:
        return Do("a free key", [&] { OpenFreeKey(player); });
      case 1:
      case 2:
        return Do("the key maker", [&] { WorkOnKeys(player); });
      case 3:
        return Do("an upgrade", [&] { Upgrade(player); });
      case 4:
      case 5:
        return Do("the store", [&] { Shop(player); });
      case 6:
        return Do("the alliance", [&] { MeetAlliance(player); });
      case 7:
        return Do("a siege", [&] { Besiege(player, "Campaign"); });
      default:
        return Do("an event", [&] { Besiege(player, "Event"); });
    }
  }

  void OpenFreeKey(Settler& player) {
    // The free key isn't ready yet, so there is nothing to do.
    if (TimeRemaining(*player.Data().Data().GetFreeKeyForge(), game_.Server.Now()) > 0) return;
    player.Tap("MainMenu/FreeKey");
    player.SkipReveal();
  }

  void WorkOnKeys(Settler& player) {
    player.Tap("MainMenu/Keys");
    player.Player().WaitFor("Forges");
    player.Player().Wait(1);
    // Opens at most one of each. The reveal covers the forges, so it waits for them before it
    // looks for the next.
    for (const char* key : {"Ready/Open", "Full/Open"}) {
      if (!player.Player().Sees(key)) continue;
      player.Tap(OnScreen(key).At(0));
      player.SkipReveal();
      player.Player().WaitFor("Forges");
    }
    if (!player.Player().Sees("Waiting/Charge")) return;
    player.Tap(OnScreen("Waiting/Charge").At(0));
    player.Tap("Body/Charge");
    player.Player().WaitUntilGone("Body");
  }

  void Upgrade(Settler& player) {
    // Taken before the upgrade, so that the old level is known for the comparison at the end.
    const server::Account account = player.Account();
    ArmyBuilder armies(player);
    armies.Open();
    for (const dtos::inventory::Unit& unit : account.units()) {
      // Asks by the server's rules, so a button that the client wrongly refuses makes the deed
      // fail.
      if (!server::GetAffordableUpgrade(account, unit, game_.Server.Data())) continue;
      try {
        player.Player().Tap(armies.Card(unit.id()));
      } catch (const ScriptedPlayerError&) {
        continue;  // it is on another page
      }
      // The ledger counts these two requests apart, so the order has to go under the name that the
      // server will see.
      player.Order(GetRankUpRequirementAt(game_.Server.Data().Blueprints().Get(unit.id()), unit.level())
                       ? "UnitRankUp"
                       : "UnitLevelUp",
                   "Upgrade/Text");
      // One upgrade is enough for a deed. If no unit can be upgraded, the loop ends without any.
      return player.Player().WaitUntil("the level is there",
                                       [&] { return player.Data().Data().GetUnit(unit.id())->level() > unit.level(); });
    }
  }

  void Shop(Settler& player) {
    player.Tap(Roll(3) == 0 ? "MainMenu/Gems" : "MainMenu/Store");
    player.Player().WaitFor("Shelf");
    player.Player().Wait(1);
    // The offer for money is taken whenever it can be reached. Otherwise it is a unit or a key,
    // with even chances, from the first few on the shelf.
    if (player.CanTap(OnScreen::Text("0.99 XTS"))) {
      player.Order("Purchase", OnScreen::Text("0.99 XTS"));
      return player.Player().Wait(2);
    }
    if (Roll(2) == 0) {
      player.Tap(OnScreen("Units/Price").At(static_cast<size_t>(Roll(4))));
      player.Order("Purchase", "One/Buy");
    } else {
      player.Tap(OnScreen("Keys/Price").At(static_cast<size_t>(Roll(3))));
      player.Order("Purchase", "Body/Rush");
    }
    player.Player().Wait(2);
  }

  void MeetAlliance(Settler& player) {
    AllianceService& alliances = player.Client.Get<AllianceService>();
    if (!alliances.HasPlayerAlliance()) {
      if (player.Account().wallet().soft_currency() < 300) return;
      player.Tap("MainMenu/Alliance");
      player.Player().Wait(2);
      // The first time, an invitation to join leads to the alliance that is recommended.
      player.Player().WaitUntil("the way is free",
                                [&] { return player.CanTap("Buttons/Ok") || player.CanTap("CreateTab"); });
      if (player.CanTap("Buttons/Ok")) player.Tap("Buttons/Ok");
      player.Player().Wait(2);
      // Joins if an alliance is on offer and founds one otherwise, so the two players can end up
      // together. Only founding is counted as an order.
      if (player.CanTap("About/Join")) {
        player.Tap("About/Join");
      } else {
        player.Tap("CreateTab");
        player.Enter("Form/Name/Field", "Ford Keepers");
        player.Order("AllianceCreate", "Form/Create");
      }
      return player.Player().WaitUntilUsable("Chat/Send", 20);
    }
    player.Tap("MainMenu/Alliance");
    player.Player().WaitUntilUsable("Chat/Send");
    // Leaves only an alliance of one, so once both are members it lasts.
    if (Roll(4) == 0 && alliances.GetPlayerAllianceInfo()->members_size() == 1) {
      player.Tap(OnScreen::Text("Profile"));
      player.Tap("Buttons/Leave");
      player.Tap("Buttons/Confirm");
      return player.Player().WaitFor("JoinTab", 20);
    }
    player.Tap("Chat/Write");
    player.Player().Type(fmt::format("Day {}!", day_));
    player.Tap("Chat/Send");
    player.Expect(fmt::format("Day {}!", day_));
  }

  void Besiege(Settler& player, const std::string& where) {
    player.Tap("MainMenu/" + where);
    const auto canGoOn = [&] { return player.CanTap("TellOn") || player.CanTap("Siege/Attack"); };
    // A siege from before may open at once instead of the list of campaigns, and then there is no
    // difficulty to choose.
    player.Player().WaitUntil("the campaigns or a map are there", [&] { return canGoOn() || FindDifficulty(player); });
    player.Player().Wait(1);
    if (!canGoOn()) player.Tap(*FindDifficulty(player));
    player.Siege.WaitForCards();
    // One siege in three gets ten minutes and may be played to its end. The others are given up
    // after about ten seconds.
    Fight(player, Roll(3) == 0 ? 600s : 10s);
    player.WaitForRewards();
  }
  std::optional<OnScreen> FindDifficulty(Settler& player) {
    for (const auto& button : player.Application.GetScene().FindComponents<CampaignDifficultySelector>()) {
      const OnScreen play(button->Owner().FindChild("Play"));
      // The state alone isn't enough, since a button can be playable and yet out of reach on the
      // screen.
      if (button->Data().State == dtos::inventory::PLAYABLE && player.CanTap(play)) return play;
    }
    return std::nullopt;
  }

  void Duel() {
    // Both are searching before anybody is waited for, so that they can find each other.
    for (Settler* each : players_) {
      each->Tap("MainMenu/Versus");
      each->Player().Wait(2);
      if (each->CanTap("Continue")) each->Tap("Continue");  // past the introduction of a new season
      each->SearchMatch();
    }
    for (Settler* each : players_) each->WaitUntilAt("RankedMatch");
    for (Settler* each : players_) each->Siege.WaitForCards();
    for (int i = 0; i < 3; ++i) players_[Roll(2)]->Siege.PlayOneMove();
    // Either may give up, and both get to their rewards because of it.
    players_[Roll(2)]->GiveUp();
    for (Settler* each : players_) each->WaitForRewards();
  }

  void Fight(Settler& player, std::chrono::seconds limit) {
    // Longer frames make a long fight cheaper. The old value has to come back, as the menus are
    // played with it.
    player.Player().SetFrameTime(0.1);
    const UtcTime end = game_.Server.Now() + limit;
    while (player.Siege.PlayOneMove() && game_.Server.Now() < end) {
    }
    player.Player().SetFrameTime(0.05);
    // If the fight is already over, there is nothing left to give up.
    if (player.IsAt("Siege")) player.GiveUp();
  }

  static void CheckErrors(Settler& player) {
    // Matchmaking logs every broken link to the relay as an error.
    EXPECT_THAT(player.Client.Use().TakeErrors(),
                testing::Each(testing::AnyOf(testing::StartsWith("[PvPMatchmake]"),
                                             testing::HasSubstr("MultiplayerServerConnection"))));
  }

  std::mt19937_64 random_;
  // Declared before the ledger and the players, which are built from it.
  OnlineGame game_;
  Ledger ledger_{game_.Server};
  Settler first_{game_, Draws::Never, [this](double seconds) { Step(&first_, seconds); }};
  Settler second_{game_, Draws::Never, [this](double seconds) { Step(&second_, seconds); }};
  Settler* const players_[2] = {&first_, &second_};
  const int deedsADay_;  // of each player
  int day_ = 0;
  std::map<std::string, Count> done_;

  bool isStormy_ = false;
  bool hadTrouble_ = false;
  Settler* crashed_ = nullptr;
  std::map<Settler*, UtcTime> offlineUntil_;
  // Shared, so that the link can still be released after the client has dropped it for a new one.
  std::shared_ptr<server::Wire> stalled_;
  server::Wire::Side stalledSide_ = server::Wire::CLIENT;
  UtcTime stallEnd_;
};

// The address sanitizer makes a day take five times as long.
#ifdef __SANITIZE_ADDRESS__
constexpr int DAYS = 8;
#else
constexpr int DAYS = 28;
#endif

/// WEEKS_SEEDS=100-199 lives those lives, with more to do each day, and prints what was done.
TEST(FourWeeksTest, ClientsAndServerAgreeEveryNightAndNothingIsGivenTwice) {
  // With the variable set, a life has four deeds a day for each player and lasts 28 days whatever
  // DAYS says.
  const bool isLong = std::getenv("WEEKS_SEEDS") != nullptr;
  for (const unsigned seed : GetSeeds("WEEKS_SEEDS", 1)) {
    SCOPED_TRACE(seed);
    FourWeeks life(seed, isLong ? 4 : 2);
    for (int day = 0; day < (isLong ? 28 : DAYS); ++day) {
      // GoHome throws when a player can't get back, and a life can't go on from there.
      ASSERT_NO_THROW(life.LiveADay());
      life.Sleep();
    }
    life.ExpectAFullLife();
    if (isLong) life.Print();
  }
}

}  // namespace
}  // namespace game
