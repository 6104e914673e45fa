/*
 * Plays the game as a bot through a client of a test server, whose clock it moves from session to
 * session, and notes the player's state after each day. PlayCareer owns the server, sets up the
 * rivals and then the player, and calls PlaySession four times a day. Within a session, opening
 * forges and spending alternate with battles, which are simulated locally and then submitted for
 * the server to check. Decisions come from fresh copies of the server's account, while the player
 * object remembers what it needs beyond that, such as attempts and totals.
 */
#include "balance/played_career.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <list>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "balance/bot_match.h"
#include "balance/career.h"
#include "master_data/store_prices.h"
#include "master_data/unit_prices.h"
#include "protocol/relayed_match.h"
#include "server/event_progress.h"
#include "server/inventory.h"
#include "server/player_keys.h"
#include "server/story_progress.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "tests/server/test_client.h"
#include "tests/server/test_server.h"

namespace game {
namespace {

using server::Account;
using server::TestClient;
using server::TestServer;
using std::chrono::hours;
using std::chrono::seconds;

// Hours of the day in rising order, because PlayCareer steps the clock from one entry to the next.
// The number of entries also sets the sessions per day.
constexpr std::array SESSION_HOURS = {7, 12, 18, 21};  // UTC
constexpr int BATTLES_PER_SESSION = 4;
constexpr seconds PAUSE_AFTER_BATTLE(30);

// Whenever a client waits, this runs the server until the condition holds, for up to an hour. It
// keeps a reference, so the server has to outlive the clients.
TestClient::Wait WaitFor(TestServer& server) {
  return [&server](const auto& isDone) { return server.RunUntil(isDone, hours(1)); };
}

/// Others in the player's leagues. Their ratings cover all arenas, and never change.
class Rivals {
 public:
  explicit Rivals(TestServer& server) : server_(server) {
    constexpr int32_t COUNT = 45;
    constexpr int32_t RATING_STEP = 30;
    for (int32_t i = 1; i <= COUNT; ++i) {
      TestClient& client = clients_.emplace_back(WaitFor(server));
      Visit(client, i);
      server.Game().EditAccount(client.PlayerId, [&](Account& account) {
        account.set_rating(i * RATING_STEP);
        account.clear_arena();
      });
    }
  }

  void JoinLeagues() {
    int32_t number = 0;
    for (TestClient& client : clients_) Visit(client, ++number);
  }

 private:
  void Visit(TestClient& client, int32_t number) {
    client.Connect(server_.Connect(DEFAULT_PORT, fmt::format("rival {}", number)));
    client.LogIn();
    client.Ask(msgtypes::LeagueAssign, dtos::league::AssignLeague());
    client.Disconnect();
  }

  TestServer& server_;
  std::list<TestClient> clients_;
};

class CareerPlayer {
 public:
  CareerPlayer(TestServer& server, const CareerOptions& options)
      : server_(server), options_(options), client_(WaitFor(server)), random_(options.Seed) {}

  // Sets the next session before the first TakeAndSpend, since StartCharging picks keys by the
  // time left until then.
  void PlaySession(UtcTime nextSession) {
    nextSession_ = nextSession;
    client_.Connect(server_.Connect());
    client_.LogIn();
    Ask(msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward());
    Ask(msgtypes::LeagueAssign, dtos::league::AssignLeague());
    const auto standing = client_.Last<dtos::league::Player>();
    for (const std::string& league : standing.claimableleagues()) {
      dtos::league::ClaimLeagueReward claim;
      claim.set_leagueid(league);
      Ask(msgtypes::LeagueClaimReward, claim);
    }
    TakeAndSpend();
    for (int battle = 1; battle <= BATTLES_PER_SESSION; ++battle) {
      PlayBattle(battle == BATTLES_PER_SESSION);
      server_.Step(PAUSE_AFTER_BATTLE);
      TakeAndSpend();
    }
    client_.Disconnect();
  }

  void BuyPack(const std::string& id) {
    client_.Connect(server_.Connect());
    client_.LogIn();
    dtos::store::Purchase purchase;
    purchase.set_id(id);
    purchase.set_receipt(fmt::format("stand-in:{}:{}", id, ++receipts_));
    Ask(msgtypes::Purchase, purchase);
    client_.Disconnect();
  }

  // Begins with the totals that only this object keeps and fills in the rest from the account.
  // Units go before catalysts, because the first loop finds out how many catalysts all units still
  // need.
  CareerDay Describe() {
    const Account account = GetAccount();
    CareerDay day = totals_;
    for (const server::DifficultyProgress& progress : account.progress()) day.Sieges += progress.siegeswon();
    std::map<std::string, int32_t> neededCatalysts;
    for (dtos::inventory::Unit unit : account.units()) {
      if (unit.category() == dtos::inventory::CATALYST) continue;
      ++day.Units;
      day.Level += unit.level();
      int32_t neededCopies = 0;
      // Walks through all remaining upgrades on a copy of the unit, so the account stays as it is.
      // If they take 10, 20 and 50 copies, the unit needs 80, and 15 of 95 are spare. A unit with
      // too few counts 0.
      for (; const auto upgrade = GetNextUpgradeOf(unit); unit.set_level(unit.level() + 1)) {
        neededCopies += upgrade->Xp;
        if (upgrade->RankUp) neededCatalysts[upgrade->RankUp->scatalysttype()] += upgrade->RankUp->scatalystcount();
      }
      day.Copies += unit.xp();
      day.SpareCopies += std::max(0, unit.xp() - neededCopies);
    }
    day.Level /= day.Units;
    for (const dtos::inventory::Unit& unit : account.units()) {
      if (unit.category() != dtos::inventory::CATALYST) continue;
      day.Catalysts += unit.xp();
      // A type that no unit needs is missing in the map, and operator[] gives 0 for it, so all its
      // catalysts are spare.
      day.SpareCatalysts += std::max(0, unit.xp() - neededCatalysts[unit.id()]);
    }
    day.Owned = GetWealth(account.wallet());
    for (const server::Forge& forge : account.forges()) day.Keys += !forge.keyid().empty();
    day.Rating = account.rating();
    day.Army = server::GetPlayableArmies(account, true).at(0);
    day.ArmyLevel = GetLevelSum(day.Army) / static_cast<double>(day.Army.units_size());
    return day;
  }

 private:
  const BattleData& Data() const { return server_.Data(); }
  // Returns a snapshot. After a request that changes the account, callers have to fetch it again.
  Account GetAccount() { return server_.GetAccount(client_.PlayerId); }
  int64_t GetNow() const { return ToEpochSeconds(server_.Now()); }

  // A refusal ends the whole career with an exception, so callers have to check the conditions for
  // a request beforehand.
  void Ask(msgtypes::MsgType type, const google::protobuf::Message& body) {
    client_.Ask(type, body);
    if (!client_.Has(msgtypes::ServiceError)) return;
    throw std::runtime_error("The server refused: " + client_.Last<dtos::listener::ServiceError>().msg());
  }
  template <class Body>
  void AskAbout(msgtypes::MsgType type, const std::string& forgeId) {
    Body body;
    body.set_forgeid(forgeId);
    Ask(type, body);
  }

  static int32_t GetLevelSum(const core::PlayableArmy& army) {
    int32_t sum = 0;
    for (const core::PlayableUnit& unit : army.units()) sum += unit.level();
    return sum;
  }

  // ---- Between battles

  void TakeAndSpend() {
    for (const auto type : {dtos::inventory::PvE, dtos::inventory::PvP, dtos::inventory::Free}) TendForges(type);
    for (const auto type : {dtos::inventory::Progress_PvE, dtos::inventory::Progress_PvP}) {
      dtos::inventory::ProgressClaim claim;
      claim.set_type(type);
      Ask(msgtypes::ProgressKeyClaim, claim);
    }
    // Each success starts again with Upgrade, so a purchase can pay for an upgrade before the next
    // purchase is considered. Upgrade also has to come first because it sets isSaving_, which
    // BuyCopies reads. The loop ends when none of the three finds anything to do.
    while (Upgrade() || BuyKey() || BuyCopies()) {
    }
  }

  void TendForges(dtos::inventory::ForgeType type) {
    const Account account = GetAccount();
    bool isFull = true;
    std::string charging;
    for (const server::Forge& forge : account.forges()) {
      if (forge.type() != type) continue;
      const bool isCharging = server::GetSecondsLeft(forge, GetNow()) > 0;
      if (isCharging) charging = forge.id();
      const bool isReady = !server::IsWaiting(forge) && !isCharging;
      if (isReady) AskAbout<dtos::inventory::ForgeOpen>(msgtypes::ForgeOpen, forge.id());
      // The snapshot still shows the key of a forge that was just opened, so isReady has to count
      // as room as well.
      if (isReady || forge.keyid().empty()) isFull = false;
    }
    if (type == dtos::inventory::Free) return;
    // With all forges full, the next key would be lost.
    if (isFull && !charging.empty()) {
      AskAbout<dtos::inventory::ForgeFinish>(msgtypes::ForgeFinish, charging);
      AskAbout<dtos::inventory::ForgeOpen>(msgtypes::ForgeOpen, charging);
    }
    StartCharging(type);
  }

  /// The longest key that is ready by the next session, or else the shortest.
  void StartCharging(dtos::inventory::ForgeType type) {
    const Account account = GetAccount();
    if (server::IsAnyCharging(account, type, GetNow())) return;
    const int64_t available = ToEpochSeconds(nextSession_) - GetNow();
    std::string chosen;
    int64_t chosenTime = 0;
    for (const server::Forge& forge : account.forges()) {
      const core::GachaKey* key = server::GetForgeKey(forge, account, Data().Data());
      if (forge.type() != type || !key || !server::IsWaiting(forge)) continue;
      const int64_t time = key->forgetime();
      // With 10800 seconds left, keys of 14400, 3600 and 7200 are chosen in turn: the first for
      // lack of another, the second because it is ready in time, the third because it is longer
      // and still in time. A key that takes too long never replaces one that fits.
      const bool isBetter = time <= available ? chosenTime > available || time > chosenTime : time < chosenTime;
      if (!chosen.empty() && !isBetter) continue;
      chosen = forge.id();
      chosenTime = time;
    }
    if (!chosen.empty()) AskAbout<dtos::inventory::ForgeStart>(msgtypes::ForgeStart, chosen);
  }

  std::optional<UnitUpgrade> GetNextUpgradeOf(const dtos::inventory::Unit& unit) const {
    return GetNextUpgrade(Data().Blueprints().Get(unit.id()), unit.level(), Data().Data().game.unitupgrades());
  }

  /// The cheapest upgrade of the army comes first. Other units only get the gold that the army can't use.
  bool Upgrade() {
    const Account account = GetAccount();
    isSaving_ = false;
    // The pass for the army runs first and returns if only gold is missing. So the second pass is
    // reached just when no unit of the army has the copies and catalysts for an upgrade.
    for (const bool isForArmy : {true, false}) {
      const dtos::inventory::Unit* chosen = nullptr;
      std::optional<UnitUpgrade> cheapest;
      for (const dtos::inventory::Unit& unit : account.units()) {
        if (IsInArmy(account, unit.id()) != isForArmy) continue;
        const auto upgrade = GetNextUpgradeOf(unit);
        if (!upgrade || (cheapest && cheapest->SoftCurrency <= upgrade->SoftCurrency)) continue;
        if (!HasCatalysts(account, *upgrade)) continue;
        if (unit.xp() < upgrade->Xp) continue;
        chosen = &unit;
        cheapest = upgrade;
      }
      if (!chosen) continue;
      const int32_t missingGold = cheapest->SoftCurrency - GetAccount().wallet().soft_currency();
      // An upgrade for 500 with 320 in the wallet lacks 180, and BuyGold buys just these. If it
      // can't, isSaving_ keeps BuyCopies from spending the gold meanwhile. For other units nothing
      // is bought and nothing saved.
      if (missingGold > 0 && (!isForArmy || !BuyGold(missingGold))) {
        isSaving_ = isForArmy;
        return false;
      }
      if (cheapest->RankUp) {
        dtos::inventory::UnitRankUp request;
        request.set_unit_id(chosen->id());
        Ask(msgtypes::UnitRankUp, request);
      } else {
        dtos::inventory::UnitLevelUp request;
        request.set_unit_id(chosen->id());
        Ask(msgtypes::UnitLevelUp, request);
      }
      return true;
    }
    return false;
  }

  static bool IsInArmy(const Account& account, const std::string& unit) {
    return std::ranges::count(account.armies(0).slots(), unit, &dtos::inventory::ArmySlot::unitid) > 0;
  }

  // Catalysts are stored as units, with their number in xp. One that the account doesn't have at
  // all counts as too few.
  static bool HasCatalysts(const Account& account, const UnitUpgrade& upgrade) {
    if (!upgrade.RankUp) return true;
    const dtos::inventory::Unit* catalyst = server::FindUnit(account, upgrade.RankUp->scatalysttype());
    return catalyst && catalyst->xp() >= upgrade.RankUp->scatalystcount();
  }

  /// Spends up to half of the gold that no upgrade needs on copies for the army, as far as they are on offer.
  bool BuyCopies() {
    const Account account = GetAccount();
    if (isSaving_) return false;
    for (const dtos::store::UnitInAppPurchase& offered : account.unitoffer().unitslisting()) {
      const Entity* unit = Data().Blueprints().Get(offered.id());
      const core::UnitPurchaseCategory* category = GetCategory(Data().Data().game.unitpurchases(), GetRarityType(unit));
      if (!category || !IsInArmy(account, offered.id())) continue;
      int32_t amount = std::min(GetRemainingCopies(*category, offered.purchasedamount()),
                                server::CountMissingCopies(account, *unit, Data()));
      // Captures amount by reference, so the price follows as the loop lowers it. With 1000 gold,
      // a price of 600 for three copies and 400 for two, the loop stops at two.
      const auto getPrice = [&] { return *CalculateStorePrice(*category, amount, offered.purchasedamount()); };
      while (amount > 0 && getPrice() > account.wallet().soft_currency() / 2) --amount;
      if (amount == 0) continue;
      Buy(offered.id(), getPrice(), amount);
      return true;
    }
    return false;
  }

  // The amount is in gold, the price in hard currency. On false, nothing has been bought.
  bool BuyGold(int32_t amount) {
    const auto price = GetHardCurrencyPrice(Data().Data().store.softcurrencypacks(), amount);
    if (!price || *price > GetAccount().wallet().hard_currency()) return false;
    Buy(CONVERSION_PRODUCT_ID, *price, amount);
    return true;
  }

  /// The best key that the player can pay, but none of the small ones.
  bool BuyKey() {
    constexpr int32_t MIN_PRICE = 80;
    const int32_t balance = GetAccount().wallet().hard_currency();
    const dtos::store::KeyInAppPurchase* best = nullptr;
    // A copy, because best points into it until the end, even after Buy has exchanged new
    // messages.
    const auto catalogue = client_.Last<dtos::store::InAppPurchases>();
    for (const dtos::store::KeyInAppPurchase& key : catalogue.keysstorelisting()) {
      if (key.hccost() < MIN_PRICE || key.hccost() > balance) continue;
      if (!best || key.hccost() > best->hccost()) best = &key;
    }
    if (best) Buy(best->id(), best->hccost(), 0);
    return best != nullptr;
  }

  void Buy(const std::string& id, int32_t price, int32_t amount) {
    dtos::store::Purchase purchase;
    purchase.set_id(id);
    purchase.set_expectedprice(price);
    purchase.set_amount(amount);
    Ask(msgtypes::Purchase, purchase);
  }

  // ---- Battles

  void PlayBattle(bool prefersRanked) {
    // The last battle of a session is ranked once the player has an arena. Otherwise sieges come
    // first, and a ranked match fills in when ChooseSiege finds none.
    const Account account = GetAccount();
    const bool hasArena = server::GetNewestArena(account, Data().Data()) >= 0;
    if (prefersRanked && hasArena) return PlayRankedMatch();
    if (const std::optional<std::string> siege = ChooseSiege(account)) return PlaySiege(*siege);
    PlayRankedMatch();
  }

  std::optional<std::string> ChooseSiege(const Account& account) {
    const core::CampaignLibrary& library = Data().Data().campaigns;
    const dtos::inventory::CampaignProgress story = server::GetCampaignProgress(account, library);
    std::vector<std::string> sieges;
    std::vector<std::string> replays;
    const auto add = [&](const dtos::inventory::Campaign& progress, const Campaign& campaign) {
      for (int32_t i = 0; i < campaign.Difficulties().size(); ++i) {
        const dtos::inventory::Progress& difficulty = progress.difficulties().at(i);
        if (difficulty.state() != dtos::inventory::PLAYABLE) continue;
        // A siege beyond the highest one played is progress, any other a replay. The story is
        // added before the events, so the front of the list is a siege of the story if there is
        // one.
        const std::string& id = campaign.Difficulties()[i].sieges(difficulty.zoziz()).gamedata().uid();
        (difficulty.zoziz() > difficulty.highestplayedzoziz() ? sieges : replays).push_back(id);
      }
    };
    for (int i = 0; i < story.unlockedcampaigns_size(); ++i) {
      add(story.unlockedcampaigns(i), Campaign(library.pvecampaigns(i)));
    }
    if (server::HasUnlockedEvents(account, library)) {
      for (const EventRun& run : server_.Game().Events()->GetRunning(server_.Now())) {
        add(server::GetEventProgress(account, library, run), GetEventCampaign(library, run.EventId).value());
      }
    }
    // After two defeats, the player does other things for that day.
    const auto today = std::chrono::floor<std::chrono::days>(server_.Now());
    // Defeats of an earlier day don't count, so a siege lost twice is tried again after midnight
    // UTC. One that was never lost or won has no entry and passes.
    const auto isHopeless = [&](const std::string& id) {
      const auto found = attempts_.find(id);
      return found != attempts_.end() && found->second.Defeats >= 2 && found->second.Day == today;
    };
    std::erase_if(sieges, isHopeless);
    std::erase_if(replays, isHopeless);
    if (!sieges.empty()) return sieges.front();
    // A replay is chosen only while a PvE forge is free to take a key.
    const bool hasRoom = std::ranges::any_of(account.forges(), [](const server::Forge& forge) {
      return forge.type() == dtos::inventory::PvE && forge.keyid().empty();
    });
    if (hasRoom && !replays.empty()) return replays.back();
    return std::nullopt;
  }

  void PlaySiege(const std::string& id) {
    const core::ZozizPlayer player = client_.AsPlayer();
    // The shift leaves 31 of the 64 random bits, so the seed is never negative as an int32_t.
    dtos::validation::ValidateGame played = Play(id, static_cast<int32_t>(random_() >> 33), player);
    // The simulation takes no time on the server's clock, so the clock is moved by the length of
    // the battle before the result goes in. It is rounded up to full seconds: 61.2 becomes 62.
    server_.Step(std::chrono::ceil<seconds>(std::chrono::duration<double>(GetSeconds(Data(), played.clientresult()))));
    Submit(std::move(played));
    Attempts& attempts = attempts_[id];
    if (client_.Last<dtos::validation::GameValidated>().haswon()) {
      attempts.Defeats = 0;
      attempts.WasWon = true;
    } else {
      const auto today = std::chrono::floor<std::chrono::days>(server_.Now());
      attempts.Defeats = attempts.Day == today ? attempts.Defeats + 1 : 1;
      attempts.Day = today;
      // Only defeats in the story before the first win go on to the totals. Count runs on over the
      // days, and the career keeps the highest of all sieges: 3 defeats in one and 5 in another
      // give 5.
      if (attempts.WasWon || !IsPve(Data().Data().campaigns, id)) return;
      totals_.Defeats = std::max(totals_.Defeats, ++attempts.Count);
    }
  }

  // Needs two connections: client_ asks for the match and submits the result, while relay
  // exchanges the inputs. Arena, seed and player data come from the server's messages, so the
  // local match starts from what the server has set.
  void PlayRankedMatch() {
    Ask(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake());
    client_.Await(msgtypes::PvPMatchData);
    const auto found = client_.Last<dtos::matchmake::PvPMatchData>();
    TestClient relay(WaitFor(server_));
    relay.Connect(server_.Connect(TestServer::RELAY_PORT));
    relay.Send(msgtypes::MultiplayerLogin, client_.MakeRelayLogin(client_.AsPlayer()));
    relay.Await(msgtypes::MultiplayerPlayersConnected);
    core::MultiplayerRegister registration;
    ProtoUtils::Parse(relay.Last<dtos::multiplayer::PlayersConnected>().registerdata(0), &registration);
    // The relay sends what it gets for a frame with that frame, so the match can be played first.
    dtos::validation::ValidateGame played = Play(found.arenaid(), GetMatchSeed(found.matchid()), registration.player());
    relay.Send(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
    relay.Await(msgtypes::MultiplayerMatchStart);
    // A protobuf map has no defined order; this copy sorts the inputs by frame, as they have to be
    // sent.
    const std::map<int32_t, core::GameInputFrame> frames(played.match().input().inputframes().begin(),
                                                         played.match().input().inputframes().end());
    const auto awaitFrame = [&](int32_t frame) { relay.WaitFor([&] { return relay.Frames.contains(frame); }); };
    for (const auto& [number, frame] : frames) {
      // The input for frame 10 goes out once frame 8 has arrived, which leaves it two frames to
      // reach the relay. Inputs for frames 0 to 2 wait for frame 0.
      awaitFrame(std::max(0, number - 2));
      for (const core::PlayerInputFrame& input : frame.players()) {
        core::MultiplayerInput sent;
        sent.set_frame(number);
        *sent.mutable_input() = input;
        relay.Send(msgtypes::MultiplayerInput, sent);
      }
    }
    // The end is reported only when the relay has come as far as the simulated match. Waiting for
    // frames already runs the server, so there is no Step as in PlaySiege.
    awaitFrame(played.clientresult().frame());
    relay.Send(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());
    Submit(std::move(played));
    ++totals_.RankedMatches;
    totals_.RankedWins += client_.Last<dtos::validation::GameValidated>().haswon();
  }

  dtos::validation::ValidateGame Play(const std::string& battle, int32_t seed, const core::ZozizPlayer& player) const {
    return RecordBotMatch(Data(), battle, seed, {{player, options_.Skill, true}});
  }

  // Takes the record by value, as it adds the player and the version before sending. A battle of
  // 180 seconds adds 0.05 hours. If the server gets another result, the career stops.
  void Submit(dtos::validation::ValidateGame played) {
    totals_.Hours += GetSeconds(Data(), played.clientresult()) / 3600;
    played.set_player(client_.PlayerId);
    played.mutable_match()->set_version(client_.ConfigurationVersion());
    Ask(msgtypes::ValidateGame, played);
    if (client_.Last<dtos::validation::GameValidated>().clientandserverresultsequal()) return;
    throw std::runtime_error("The server came to another result in " + played.match().zozizdataid());
  }

  struct Attempts {
    bool WasWon = false;
    int32_t Count = 0;
    int32_t Defeats = 0;  // in a row, on that day
    std::chrono::sys_days Day;
  };

  TestServer& server_;
  CareerOptions options_;
  TestClient client_;
  std::mt19937_64 random_;
  UtcTime nextSession_;
  std::map<std::string, Attempts> attempts_;
  int32_t receipts_ = 0;
  bool isSaving_ = false;  // for an upgrade of the army
  // Only Defeats, RankedMatches, RankedWins and Hours grow here; Describe fills in the others on a
  // copy.
  CareerDay totals_;
};

}  // namespace

std::vector<CareerDay> PlayCareer(GameData data, const CareerOptions& options) {
  TestServer server(std::move(data), options.Seed);
  // These clients don't ping.
  server.Settings.Limits.IdleTimeout = server.SettingsOfRelay.Limits.IdleTimeout = hours(1000);
  server.Restart();
  // The rivals have their ratings before the player first logs in and asks for a league.
  Rivals rivals(server);
  CareerPlayer player(server, options);
  const UtcTime firstDay = std::chrono::ceil<std::chrono::days>(server.Now());
  // Session 6 is 6 / 4 = 1 day after the first and has entry 6 % 4 = 2 of the hours, so it starts
  // at 18:00 on the second day.
  const auto getSession = [&](size_t number) {
    return firstDay + std::chrono::days(number / SESSION_HOURS.size()) +
           hours(SESSION_HOURS[number % SESSION_HOURS.size()]);
  };
  std::vector<CareerDay> days;
  for (size_t session = 0; std::ssize(days) < options.Days; ++session) {
    // If the battles ran past the start of this session, the difference is negative, and the clock
    // stays where it is.
    server.Step(std::max<UtcTime::duration>(getSession(session) - server.Now(), seconds(0)));
    if (session % SESSION_HOURS.size() == 0) {
      rivals.JoinLeagues();
      // The list holds the finished days, so packs are bought on days 1, 8, 15 and so on, ahead of
      // the day's first session.
      if (options.Pays && days.size() % 7 == 0) player.BuyPack(days.empty() ? "gems_pile" : "gems_sack");
    }
    player.PlaySession(getSession(session + 1));
    if ((session + 1) % SESSION_HOURS.size() == 0) days.push_back(player.Describe());
  }
  return days;
}

}  // namespace game
