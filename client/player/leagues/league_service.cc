#include "client/player/leagues/league_service.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/connection/main_connection.h"
#include "client/content/resource_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_requests.h"
#include "engine/app/engine_callback_service.h"
#include "protocol/countdowns.h"
#include "schemas/match_validation.pb.h"

namespace game {

LeagueService::LeagueService(MainConnection& connection, PlayerDataService& player, ResourceManagerService& resources,
                             EngineCallbackService& callbacks)
    : connection_(&connection), player_(&player) {
  resources.LoadConfiguration<core::CampaignLibrary>()->Finished(this, [this](const auto& library) {
    campaignLibrary_ = library;
    UpdateCurrentArena();
  });
  callbacks.UpdateEvent.Subscribe<&LeagueService::CheckLeagueEnd>(this);
  connection.Subscribe<&LeagueService::OnLeagueInfoReceived>(msgtypes::Leagues, this);
  connection.Subscribe<&LeagueService::OnPlayerDataReceived>(msgtypes::LeaguePlayerData, this);
  connection.Subscribe<&LeagueService::OnPlayerRatingReceived>(msgtypes::LeaguePlayerEloChanged, this);
  connection.Subscribe<&LeagueService::OnGameValidated>(msgtypes::GameValidated, this);
}

void LeagueService::Dispose() {
  // A request keeps itself alive for as long as it waits, and these would wait for ever.
  if (const auto request = std::exchange(assignLeagueRequest_, nullptr)) request->Unload();
  if (const auto request = std::exchange(claimRewardsRequest_, nullptr)) request->Unload();
  updateLeagueRequest_.reset();
  if (connection_) connection_->UnsubscribeAll(this);
}

LeagueService::Request<League> LeagueService::RegisterToLeague() {
  if (IsAssignedToLeague()) return nullptr;
  if (!assignLeagueRequest_) {
    assignLeagueRequest_ = std::make_shared<AssignLeagueRequest>(*this, *connection_);
    assignLeagueRequest_->Finished(this, [this](const auto&) { assignLeagueRequest_.reset(); });
  }
  const Request<League> request = assignLeagueRequest_;
  request->Load();
  return request;
}

LeagueService::Request<League> LeagueService::UpdateCurrentLeague() {
  if (!IsAssignedToLeague()) return RegisterToLeague();
  if (!updateLeagueRequest_) {
    const auto request = std::make_shared<UpdateLeagueRequest>(*this, *connection_);
    if (HasTableOfCurrentLeague() && TimeSinceCreation(*currentLeague_, Time().UtcNow()) <= LEAGUE_CACHE_DURATION) {
      request->CompleteRequest(currentLeague_);
      return request;
    }
    updateLeagueRequest_ = request;
    request->Load();
  }
  updateLeagueRequest_->SetLeagueId(currentLeagueId_);
  return updateLeagueRequest_;
}

LeagueService::Request<LeagueResult> LeagueService::ClaimRewardsForEndedLeague() {
  if (claimRewardsRequest_) return claimRewardsRequest_;
  if (!HasClaimableLeagues()) {
    Log::Error("[LEAGUES] Unable to claim rewards when there are no rewards available.");
    return nullptr;
  }
  claimRewardsRequest_ =
      std::make_shared<ClaimRewardsRequest>(*this, *connection_, *player_, *claimableLeagueIds_.begin());
  claimRewardsRequest_->Finished(this, [this](const auto& result) { OnRewardsClaimed(*result); });
  claimRewardsRequest_->Load();
  return claimRewardsRequest_;
}

void LeagueService::OnRewardsClaimed(const LeagueResult& result) {
  claimRewardsRequest_.reset();
  claimableLeagueIds_.erase(result.EndedLeague->Message.id());
  claimedLeagueIds_.insert(result.EndedLeague->Message.id());
}

void LeagueService::MarkResultSeen() {
  claimableLeagueIds_.erase(player_->Data().Stored().unseenprize().leagueid());
  player_->Data().Stored().clear_unseenprize();
  player_->SaveLocalPlayerData();
}

void LeagueService::OfferUnseenResult() {
  const std::string& unseen = player_->Data().Stored().unseenprize().leagueid();
  if (!unseen.empty()) claimableLeagueIds_.insert(unseen);
}

void LeagueService::OnLeagueInfoReceived(const Received<dtos::league::Leagues>& leagues) {
  if (leagues.Message.list().empty() || leagues.Message.list(0).id() != currentLeagueId_) return;
  const bool isSameLeague = HasTableOfCurrentLeague();
  currentLeague_ = std::make_shared<League>(League{leagues.Message.list(0), leagues.At});
  // Cleared before the signal, so that a handler that asks for the league gets this table at once.
  const auto request = std::exchange(updateLeagueRequest_, nullptr);
  (isSameLeague ? CurrentLeagueUpdated : CurrentLeagueChanged).RaiseGuarded("the league's update");
  if (request) request->CompleteRequest(currentLeague_);
}

void LeagueService::OnPlayerDataReceived(const dtos::league::Player& player) {
  SetRating(player.elo(), player.arena());
  currentLeagueId_ = player.league();
  claimableLeagueIds_.insert(player.claimableleagues().begin(), player.claimableleagues().end());
  const std::string& unseen = player_->Data().Stored().unseenprize().leagueid();
  if (!unseen.empty() && !claimedLeagueIds_.contains(unseen)) claimableLeagueIds_.insert(unseen);
  if (IsAssignedToLeague() && !HasTableOfCurrentLeague()) UpdateCurrentLeague();
  playerDataInitialized_ = true;
}

void LeagueService::OnPlayerRatingReceived(const dtos::league::PlayerEloChanged& change) {
  SetRating(change.elo(), change.arena());
  OnMatchRated(change.delta());
}

// A draw changes no rating, so the result screens needn't wait for one.
void LeagueService::OnGameValidated(const dtos::validation::GameValidated& validated) {
  validatedMatchId_ = validated.id();
  if (!validated.isdraw()) return;
  if (IsAssignedToLeague()) UpdateCurrentLeague();
  SetRating(playerRating_, currentArenaId_);
  OnMatchRated(0);
}

void LeagueService::OnMatchRated(int32_t delta) {
  lastPlayerRatingDelta_ = delta;
  ratedMatchId_ = validatedMatchId_;
}

void LeagueService::SetRating(int32_t rating, int32_t arenaId) {
  playerRating_ = rating;
  PlayerRatingUpdated.Raise();
  currentArenaId_ = arenaId;
  UpdateCurrentArena();
}

void LeagueService::UpdateCurrentArena() {
  if (!campaignLibrary_ || campaignLibrary_->pvparenas().empty()) return;
  const auto& arenas = campaignLibrary_->pvparenas();
  const auto found = std::ranges::find(arenas, currentArenaId_, &core::Arena::id);
  const core::Arena* arena = found != arenas.end() ? &*found : &arenas[0];
  if (arena == currentArena_.get()) return;
  currentArena_ = Shared<core::Arena>(campaignLibrary_, arena);
  CurrentArenaChanged.Raise();
}

bool LeagueService::HasCurrentLeagueEnded() const {
  return currentLeague_ && HasEnded(*currentLeague_, Time().UtcNow());
}

// A claimed league stays the current one until the player is in another.
void LeagueService::CheckLeagueEnd() {
  if (!HasCurrentLeagueEnded()) return;
  const std::string& id = currentLeague_->Message.id();
  if (!claimedLeagueIds_.contains(id)) claimableLeagueIds_.insert(id);
}

}  // namespace game
