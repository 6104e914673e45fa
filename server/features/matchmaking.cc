// Pairs waiting players of similar rating, and gives a bot to those who find nobody.
#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "master_data/campaigns.h"
#include "schemas/protocol/matchmaking.pb.h"
#include "server/crypto.h"
#include "server/game_server.h"
#include "server/greedy_address.h"
#include "server/referee.h"
#include "server/standings.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

/// After a broken connection, two searches of one player can arrive at once. If the first has found a match, the client
/// takes back the second, and the match mustn't be called off before.
constexpr std::chrono::seconds TIME_TO_TAKE_BACK(2);

class Matchmaker {
 public:
  explicit Matchmaker(GameServer& server) : server_(server) {}

  void Enter(Request& request, const dtos::matchmake::PvPMatchmake&) {
    const Account& account = request.Player();
    const core::CampaignLibrary& library = server_.Data().campaigns;
    Waiting player{MakeSeat(account, true),
                   &GetArena(account, library),
                   {account.tags().begin(), account.tags().end()},
                   server_.GetSessionNumber(account.id()),
                   server_.SteadyNow(),
                   server_.SteadyNow()};
    player.Place.set_address(request.From().Address);
    Leave(account.id());
    const bool isAccepted = HasUnlockedRankedPlay(account, library) && !player.Place.armies().empty() &&
                            !server_.IsMaintenanceNear() && HasRoom() && !HasUsedUpShare(request.From().Address) &&
                            server_.Matches().CountFor(account.id()) < server_.Settings().MaxMatchesPerPlayer;
    if (isAccepted) queue_.insert(std::ranges::upper_bound(queue_, player.Rating(), {}, &Waiting::Rating), player);

    dtos::matchmake::PvPMatchmakeResult result;
    result.set_success(isAccepted);
    result.set_wait(isAccepted);
    request.Answer(msgtypes::PvPMatchmakeResult, result);
  }

  void Cancel(Request& request, const dtos::matchmake::PvPCancelMatchmake&) {
    dtos::matchmake::PvPCancelMatchmakeResult result;
    result.set_success(Leave(request.From().PlayerId));
    request.Answer(msgtypes::PvPCancelMatchmakeResult, result);
  }

  void Tick() {
    // A client that loses its connection takes matchmaking as cancelled.
    std::erase_if(queue_, [&](const Waiting& each) { return server_.GetSessionNumber(each.Id()) != each.Session; });
    const UtcTime now = server_.SteadyNow();
    // Those who are held back begin their search when that is over.
    const std::unordered_set<std::string> heldBack = server_.Matches().GetHeldBack();
    std::vector<Waiting> players;
    for (Waiting& each : std::exchange(queue_, {})) {
      if (heldBack.contains(each.Id())) {
        each.Since = now;
        if (now - each.AskedAt >= TIME_TO_TAKE_BACK) server_.Matches().LeaveUnstarted(each.Id());
        queue_.push_back(std::move(each));
      } else if (HasRoom() && server_.Matches().TakeLetDowns(each.Id())) {
        // The next opponent may be another one who never comes, so there is a bot at once.
        StartMatch({&each});
      } else {
        players.push_back(std::move(each));
      }
    }
    for (size_t i = 0; i < players.size(); ++i) {
      if (HasRoom() && i + 1 < players.size() && AreClose(players[i], players[i + 1], now)) {
        StartMatch({&players[i], &players[i + 1]});
        ++i;
      } else if (HasRoom() && now - players[i].Since >= server_.Settings().BotDelay) {
        StartMatch({&players[i]});
      } else {
        queue_.push_back(std::move(players[i]));
      }
    }
    std::ranges::stable_sort(queue_, {}, &Waiting::Rating);
  }

 private:
  struct Waiting {
    Seat Place;
    const core::Arena* Arena;
    std::vector<std::string> Tags;
    uint64_t Session;
    UtcTime AskedAt;
    UtcTime Since;  // the same, or when the player was no longer held back

    const std::string& Id() const { return Place.player().playerid(); }
    int32_t Rating() const { return Place.player().playerelo(); }
  };

  bool Leave(const std::string& playerId) {
    return std::erase_if(queue_, [&](const Waiting& each) { return each.Id() == playerId; }) > 0;
  }

  bool HasRoom() const { return server_.Matches().Count() < server_.Settings().MaxMatches; }

  /// Whether the address must leave the remaining matches to others.
  bool HasUsedUpShare(const std::string& address) const {
    const size_t max = server_.Settings().MaxMatches;
    if (server_.Matches().Count() + queue_.size() < max / 2) return false;  // there are enough for all
    const auto isFromThere = [&](const Waiting& each) { return each.Place.address() == address; };
    const auto waiting = static_cast<size_t>(std::ranges::count_if(queue_, isFromThere));
    return server_.Matches().CountFrom(address) + waiting >= max / SHARE_OF_ONE_ADDRESS;
  }

  bool AreClose(const Waiting& lower, const Waiting& higher, UtcTime now) const {
    const ServerSettings& settings = server_.Settings();
    const auto waited = std::chrono::floor<std::chrono::seconds>(now - std::min(lower.Since, higher.Since));
    return higher.Rating() - lower.Rating() <= settings.RatingWindow + settings.RatingWindowPerSecond * waited.count();
  }

  /// The match is played in the arena of the first player, who has the lower rating.
  void StartMatch(const std::vector<const Waiting*>& players) {
    Random& dice = server_.Dice();
    const core::Arena& arena = *players[0]->Arena;
    const core::ZozizData& battle = arena.sieges(dice.Between(0, arena.sieges_size() - 1));
    MatchTicket ticket;
    ticket.set_id(dice.Text(24, "0123456789abcdef"));
    ticket.set_battleid(battle.uid());
    ticket.set_variation(GetMatchingZozizVariation(battle, players[0]->Tags));
    std::vector<std::string> sessionIds;
    for (const Waiting* player : players) {
      *ticket.add_seats() = player->Place;
      ticket.mutable_seats()->rbegin()->set_sessiondigest(Digest(sessionIds.emplace_back(dice.Token())));
    }
    const std::shared_ptr<const RankedMatch> match = server_.Matches().Open(std::move(ticket));

    dtos::matchmake::PvPMatchData data;
    data.set_serverhost(server_.Settings().Host);
    data.set_serverport(server_.Settings().RelayPort);
    data.set_matchid(match->Ticket().id());
    data.set_arenaid(battle.uid());
    data.set_bots(players.size() == 1);
    for (size_t i = 0; i < players.size(); ++i) {
      data.set_sessionid(sessionIds[i]);
      server_.Push(players[i]->Id(), msgtypes::PvPMatchData, data);
    }
  }

  GameServer& server_;
  std::vector<Waiting> queue_;  // by rating
};

}  // namespace

void AddMatchmaking(Features& features, GameServer& server) {
  const auto& arenas = server.Data().campaigns.pvparenas();
  if (arenas.empty() || std::ranges::count(arenas, 0, &core::Arena::sieges_size) > 0) {
    throw std::runtime_error("[GameServer] campaigns: there must be pvpArenas, each with a siege");
  }
  const auto matchmaker = std::make_shared<Matchmaker>(server);
  features.Handle(msgtypes::PvPMatchmake, matchmaker, &Matchmaker::Enter);
  features.Handle(msgtypes::PvPCancelMatchmake, matchmaker, &Matchmaker::Cancel);
  features.OnTick.push_back([matchmaker] { matchmaker->Tick(); });
}

}  // namespace game::server
