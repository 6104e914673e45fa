#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/content/load_request.h"
#include "client/toolkit/object_display.h"
#include "engine/app/services.h"
#include "protocol/received.h"
#include "protocol/wealth.h"
#include "schemas/campaigns.pb.h"
#include "schemas/protocol/league.pb.h"
#include "schemas/protocol/rewards.pb.h"

namespace dtos::validation {
class GameValidated;
}

namespace game {

class AssignLeagueRequest;
class ClaimRewardsRequest;
class EngineCallbackService;
class MainConnection;
class PlayerDataService;
class ResourceManagerService;
class UpdateLeagueRequest;

/// A league's table. Its end counts from the time of receipt: see protocol/countdowns.h.
using League = Received<dtos::league::League>;

/// What the player got for a league that has ended.
struct LeagueResult {
  Shared<League> EndedLeague;
  bool IsGranted = false;  // not if the player has claimed it on another device
  Wealth EarnedWealth;
  std::vector<dtos::inventory::GachaReward> EarnedKeyContents;
};

/// The player's standing in ranked matches: rating, arena and league.
///
/// While a request is pending, asking again gives the same one. Requests have no time-out: the connection repeats them
/// after a reconnect, and a refusal is a server error, after which the client starts over.
class LeagueService final : public Object, public IInitializationService, public IDisposable {
 public:
  template <class T>
  using Request = std::shared_ptr<LoadRequest<Shared<T>>>;

  /// A table that isn't older than this isn't fetched again.
  static constexpr std::chrono::seconds LEAGUE_CACHE_DURATION{30};

  LeagueService(MainConnection& connection, PlayerDataService& player, ResourceManagerService& resources,
                EngineCallbackService& callbacks);

  bool IsInitialized() const override { return campaignLibrary_ && playerDataInitialized_; }

  int32_t PlayerRating() const { return playerRating_; }
  /// The change by the last match. It is stored after `PlayerRatingUpdated` was raised.
  int32_t LastPlayerRatingDelta() const { return lastPlayerRatingDelta_; }
  /// Whether the server has rated that match, and none after it.
  bool WasRated(int32_t matchId) const { return ratedMatchId_ == matchId; }
  int32_t CurrentArenaId() const { return currentArenaId_; }
  /// The first arena if the id is unknown. Null until the game data is loaded.
  const Shared<core::Arena>& CurrentArena() const { return currentArena_; }
  /// Null until a table has arrived.
  const Shared<League>& CurrentLeague() const { return currentLeague_; }
  bool IsAssignedToLeague() const { return !currentLeagueId_.empty(); }
  /// False until the table of a new league has arrived.
  bool HasTableOfCurrentLeague() const { return currentLeague_ && currentLeague_->Message.id() == currentLeagueId_; }
  /// Ranked matches don't change the table of a league that has ended, so the server sends none after them.
  bool HasCurrentLeagueEnded() const;
  bool HasClaimableLeagues() const { return !claimableLeagueIds_.empty(); }

  Signal<> PlayerRatingUpdated;  // also if the rating is the same
  Signal<> CurrentArenaChanged;
  Signal<> CurrentLeagueChanged;  // to another league
  Signal<> CurrentLeagueUpdated;  // a newer table of the same league

  /// Asks the server for a place in a league. Null if the player has one.
  Request<League> RegisterToLeague();
  /// Gives a fresh table. A player without a league is registered first.
  Request<League> UpdateCurrentLeague();
  /// Claims the reward of one ended league. Null, with an error in the log, if there is none.
  Request<LeagueResult> ClaimRewardsForEndedLeague();
  /// Until then, the result of a claim is kept on the device. The next run of the game gives it again.
  void MarkResultSeen();
  /// Lets a result be claimed again whose screen was closed before the player had seen it.
  void OfferUnseenResult();

  void Dispose() override;

 private:
  void OnLeagueInfoReceived(const Received<dtos::league::Leagues>& leagues);
  void OnPlayerDataReceived(const dtos::league::Player& player);
  void OnPlayerRatingReceived(const dtos::league::PlayerEloChanged& change);
  void OnGameValidated(const dtos::validation::GameValidated& validated);
  void OnRewardsClaimed(const LeagueResult& result);
  void CheckLeagueEnd();

  void SetRating(int32_t rating, int32_t arenaId);
  void OnMatchRated(int32_t delta);
  void UpdateCurrentArena();

  Ref<MainConnection> connection_;
  Ref<PlayerDataService> player_;
  Shared<core::CampaignLibrary> campaignLibrary_;
  int32_t playerRating_ = 0;
  int32_t lastPlayerRatingDelta_ = 0;
  std::optional<int32_t> validatedMatchId_;  // a rating belongs to the verdict before it
  std::optional<int32_t> ratedMatchId_;
  int32_t currentArenaId_ = 0;
  Shared<core::Arena> currentArena_;
  std::string currentLeagueId_;
  Shared<League> currentLeague_;
  std::set<std::string> claimableLeagueIds_;
  std::set<std::string> claimedLeagueIds_;  // in this run of the client
  bool playerDataInitialized_ = false;

  std::shared_ptr<AssignLeagueRequest> assignLeagueRequest_;
  std::shared_ptr<UpdateLeagueRequest> updateLeagueRequest_;
  std::shared_ptr<ClaimRewardsRequest> claimRewardsRequest_;
};

}  // namespace game
