// What testers can do to their account from their menu.
#include <algorithm>
#include <chrono>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "protocol/countdowns.h"
#include "schemas/protocol/debug.pb.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/player_keys.h"
#include "server/standings.h"
#include "server/store.h"
#include "server/story_progress.h"
#include "simulation/units/deployment_components.h"

namespace game::server {
namespace {

// Lets testers change their own account, and move events for everybody. Each message is registered
// through Add, which checks the tester's tag before it reads the body. Most handlers change the
// account and then answer with the part that changed. Moved events are kept in a table and laid
// over the scheduled ones, so they outlast a restart. Unit offers that end early are remembered in
// memory and renewed by the server's tick.
constexpr int32_t COPIES = 1000;
constexpr int32_t GOLD = 100'000;
constexpr int32_t GEMS = 10'000;
// Far more than anybody reaches by playing, and far below the largest number.
constexpr int32_t MAX_RATING = 100'000;
constexpr int32_t MAX_LOGIN_REWARDS = 1'000'000;
// Ten days in seconds, which is 864,000. Events take their delay in minutes and so divide this by
// 60, to 14,400.
constexpr int32_t MAX_DELAY = 10 * 24 * 60 * 60;

// ---- Units and currency

void GiveUnits(Request& request, const dtos::inventory::DebugUnitsGive&) {
  Account& account = request.Player();
  const EntityLibrary& library = request.Server().Battles().Blueprints();
  for (size_t position = 0; const Entity* unit = library.Next(&position);) {
    const auto* owned = unit->TryGetComponent<InventoryUnitComponent>();
    // Only units that are meant for the inventory, aren't hidden and aren't owned yet. Repeating
    // the cheat therefore adds nothing to those the account already has.
    if (owned && !owned->IsHidden() && !FindUnit(account, unit->UID())) AddCopies(account, *unit, 1);
  }
  AnswerUnits(request);
}

void LevelUpUnits(Request& request, const dtos::inventory::DebugUnitsLevelUp& wish) {
  const BattleData& battles = request.Server().Battles();
  for (dtos::inventory::Unit& unit : *request.Player().mutable_units()) {
    const Entity* blueprint = battles.Blueprints().Get(unit.id());
    // Looks at the unit's level anew on each call, so the loop below stops at the last upgrade. A
    // wish for 5 levels raises a unit with 2 upgrades left by 2. The blueprint is null for a unit
    // that the data no longer has, and the loop tests that first.
    const auto hasNext = [&] { return GetNextUpgrade(blueprint, unit.level(), battles.Data().game.unitupgrades()); };
    for (int32_t i = 0; i < wish.levels() && blueprint && hasNext(); ++i) unit.set_level(unit.level() + 1);
  }
  AnswerUnits(request);
}

void AddCopiesOfUnits(Request& request, const dtos::inventory::DebugUnitsAddExp&) {
  Account& account = request.Player();
  for (const dtos::inventory::Unit& unit : account.units()) {
    const Entity* blueprint = request.Server().Battles().Blueprints().Get(unit.id());
    if (blueprint) AddCopies(account, *blueprint, COPIES);
  }
  AnswerUnits(request);
}

void GiveSoftCurrency(Request& request, const dtos::inventory::DebugSoftCurrencyGive& wish) {
  // An amount that the client leaves out reads as zero, and gives the default instead of nothing.
  AddCurrency(request.Player(), {.Gold = wish.amount() == 0 ? GOLD : wish.amount()});
  AnswerWallet(request);
}

void GiveHardCurrency(Request& request, const dtos::inventory::DebugHardCurrencyGive&) {
  AddCurrency(request.Player(), {.Gems = GEMS});
  AnswerWallet(request);
}

// ---- Campaigns and events

/// What a new campaign or arena brings with it.
void AnswerNewPlaces(Request& request) {
  AnswerCatalogue(request);
  AnswerForges(request);
  AnswerBonusKeys(request);
}

/// Finishes the first difficulty of that many campaigns.
void OpenCampaigns(Request& request, int32_t count) {
  const core::CampaignLibrary& library = request.Server().Data().campaigns;
  // Goes by position in the list and not by id. A count of 3 finishes positions 0, 1 and 2, and a
  // count of 0 or less finishes none.
  for (int32_t i = 0; i < count; ++i) Finish(request.Player().mutable_progress(), Campaign(library.pvecampaigns(i)), 0);
  request.Answer(msgtypes::CampaignProgress, GetCampaignProgress(request.Player(), library));
  AnswerEventProgress(request);
  AnswerNewPlaces(request);
}

void OpenAllCampaigns(Request& request, const dtos::inventory::DebugCampaignsUnlock&) {
  // All but the last are finished, so with 5 campaigns it is the first 4, and the last is left to
  // be played.
  OpenCampaigns(request, request.Server().Data().campaigns.pvecampaigns_size() - 1);
}

void AdvanceToCampaign(Request& request, const dtos::inventory::DebugAdvanceToCampaign& wish) {
  const auto& campaigns = request.Server().Data().campaigns.pvecampaigns();
  const auto wanted = std::ranges::find(campaigns, wish.campaingid(), &core::Campaign::id);
  // Finishes what lies before the wanted campaign, but not the campaign itself. At position 3,
  // that is 0 to 2. An unknown id finishes nothing, and the answers are still sent.
  OpenCampaigns(request, wanted == campaigns.end() ? 0 : static_cast<int32_t>(wanted - campaigns.begin()));
}

void BypassProgress(Request& request, const dtos::inventory::DebugBypassProgress& wish) {
  request.Player().set_bypassesprogress(wish.enable());
}

// Builds the calendar from the game data first, then applies each moved run on top. The columns
// are read by position, so their order in the query matters.
EventCalendar ReadCalendar(GameServer& server) {
  EventCalendar calendar(server.Data().scheduledEvents, server.Data().campaigns);
  for (const Database::Row& row : server.Db().Query("SELECT run, event, starts, ends FROM moved_events")) {
    const auto toTime = [&](size_t column) {
      return std::chrono::sys_seconds(std::chrono::seconds(row.Int64(column)));
    };
    calendar.Move({row.Text(0), row.Int32(1), toTime(2), toTime(3)});
  }
  return calendar;
}

/// For all players.
void EndCurrentEvent(Request& request, const dtos::inventory::DebugEndCurrentEvent& wish) {
  GameServer& server = request.Server();
  const UtcTime now = server.Now();
  // Rounded up because the table holds whole seconds, and so that the time is never before now. At
  // 12:00:00.4 with a delay of 5 minutes, this gives 12:05:01.
  const auto time = std::chrono::ceil<std::chrono::seconds>(now) +
                    std::chrono::minutes(std::clamp(wish.delayminutes(), 0, MAX_DELAY / 60));
  std::vector<EventRun> moved;
  for (EventRun run : server.Events()->GetRunning(now)) {
    // The smaller of both, so a run can only end earlier than planned, never later. The same holds
    // for the start of the next one.
    run.End = std::min(run.End, time);
    moved.push_back(run);
  }
  if (std::optional<EventRun> next = server.Events()->GetNext(now); next && wish.startnext()) {
    next->Start = std::min(next->Start, time);
    moved.push_back(*next);
  }
  for (const EventRun& run : moved) {
    // The run is the primary key, so moving it again replaces its earlier row.
    request.Db().Execute("INSERT OR REPLACE INTO moved_events VALUES (?, ?, ?, ?)",
                         {run.Id, run.EventId, ToEpochSeconds(run.Start), ToEpochSeconds(run.End)});
  }
  // Read back from the table, so the calendar in use also has the runs that were moved before,
  // just as after a restart.
  server.SetEvents(ReadCalendar(server));
  AnswerEventProgress(request);
  server.TellEveryone(AnswerEventProgress);
}

// ---- Ranked play, the daily reward and the store

void ChangeRating(Request& request, const dtos::league::DebugEloGive& wish) {
  Account& account = request.Player();
  // The sum is made in 64 bits, so a huge change can't overflow before it is clamped. A rating of
  // 200 with a change of -500 gives 0, and the standings then get -200.
  const int64_t wanted = std::clamp<int64_t>(int64_t{account.rating()} + wish.elodelta(), 0, MAX_RATING);
  Standings standings(request.Db(), request.Server().Data(), request.Server().Now());
  standings.ChangeRating(account, static_cast<int32_t>(wanted) - account.rating());
  request.Answer(msgtypes::LeaguePlayerData, standings.GetPlayerData(account));
  AnswerNewPlaces(request);
}

/// The next login tells the client, which restarts after this.
void ForceLoginReward(Request& request, const dtos::inventory::DebugForceLoginReward& wish) {
  request.Player().set_loginrewardsclaimed(std::clamp(wish.counter(), 0, MAX_LOGIN_REWARDS));
  // Without a last day, the next login finds no reward claimed for today.
  request.Player().clear_lastloginrewardday();
}

/// Sends new offers when those that a tester has ended early are over.
class EarlyOffers {
 public:
  explicit EarlyOffers(GameServer& server) : server_(server) {}

  void Add(UtcTime end) { ends_.insert(end); }

  void Tick() {
    // The set is sorted, so its first element is the earliest end. One end is handled per tick,
    // and others that are due wait for the next tick. Equal ends are kept once.
    if (ends_.empty() || *ends_.begin() > server_.Now()) return;
    ends_.erase(ends_.begin());
    server_.TellEveryone(RenewUnitOffer);
  }

 private:
  GameServer& server_;
  std::set<UtcTime> ends_;
};

// ---- The list

template <class Body, class Cheat>
void Add(Features& features, msgtypes::MsgType type, Cheat cheat) {
  features.Handlers[type].Run = [cheat](Request& request, std::string body) {
    Require(HasTag(request.Player(), DEBUG_TAG), "The player is no tester");
    cheat(request, ParseUntrusted<Body>(body));
  };
}

// For plain functions, the body's type follows from the parameter. A lambda can't be matched this
// way and has to name it, as the last cheat does.
template <class Body>
void Add(Features& features, msgtypes::MsgType type, void (*cheat)(Request&, const Body&)) {
  Add<Body, decltype(cheat)>(features, type, cheat);
}

}  // namespace

void AddCheats(Features& features, GameServer& server) {
  // Must come before the calendar is read, which queries this table.
  server.Db().ExecuteScript(
      "CREATE TABLE IF NOT EXISTS moved_events (run TEXT PRIMARY KEY, event INTEGER, starts INTEGER, ends INTEGER)");
  server.SetEvents(ReadCalendar(server));

  Add(features, msgtypes::DebugUnitsGive, GiveUnits);
  Add(features, msgtypes::DebugUnitsLevelUp, LevelUpUnits);
  Add(features, msgtypes::DebugUnitsAddExp, AddCopiesOfUnits);
  Add(features, msgtypes::DebugSoftCurrencyGive, GiveSoftCurrency);
  Add(features, msgtypes::DebugHardCurrencyGive, GiveHardCurrency);
  Add(features, msgtypes::DebugCampaignsUnlock, OpenAllCampaigns);
  Add(features, msgtypes::DebugAdvanceToCampaign, AdvanceToCampaign);
  Add(features, msgtypes::DebugBypassProgress, BypassProgress);
  Add(features, msgtypes::DebugEndCurrentEvent, EndCurrentEvent);
  Add(features, msgtypes::DebugEloGive, ChangeRating);
  Add(features, msgtypes::DebugForceLoginRewardOnNextLogin, ForceLoginReward);

  // Shared by the tick and the handler below, so that ends added by one are seen by the other.
  const auto offers = std::make_shared<EarlyOffers>(server);
  features.OnTick.push_back([offers] { offers->Tick(); });
  Add<dtos::inventory::DebugRenewUnitOffer>(
      features, msgtypes::DebugRenewUnitOffer,
      [offers](Request& request, const dtos::inventory::DebugRenewUnitOffer& wish) {
        const std::chrono::seconds delay(std::clamp(wish.delayinseconds(), 0, MAX_DELAY));
        EndUnitOffer(request, delay);
        // Without a delay there is no later end to wait for.
        if (delay > delay.zero()) offers->Add(request.Server().Now() + delay);
      });
}

}  // namespace game::server
