#include "client/player/leagues/league_requests.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "base/log.h"
#include "client/connection/network_connection.h"
#include "client/content/resource_manager_service.h"
#include "master_data/reward_keys.h"

namespace game {

template <class T>
void LeagueRequest<T>::CompleteRequest(Shared<T> result) {
  const auto keepAlive = this->shared_from_this();  // the service lets go of it meanwhile
  connection_->UnsubscribeAll(this);
  leagueService_->CurrentLeagueChanged.UnsubscribeAll(this);
  this->SetResult(std::move(result));
}

template <class T>
void LeagueRequest<T>::Query(const std::string& leagueId) {
  dtos::league::QueryLeague query;
  query.set_leagueid(leagueId);
  connection_->SendMsg(msgtypes::LeagueQuery, std::move(query));
}

template class LeagueRequest<League>;
template class LeagueRequest<LeagueResult>;

void UpdateLeagueRequest::SetLeagueId(const std::string& leagueId) {
  if (std::exchange(leagueId_, leagueId) != leagueId) Query(leagueId);
}

void AssignLeagueRequest::DoLoad() {
  leagueService_->CurrentLeagueChanged.Subscribe<&AssignLeagueRequest::WaitForLeague>(this);
  connection_->Subscribe<&AssignLeagueRequest::OnPlayerDataReceived>(msgtypes::LeaguePlayerData, this);
  connection_->SendMsg(msgtypes::LeagueAssign, dtos::league::AssignLeague());
}

void AssignLeagueRequest::OnPlayerDataReceived(const dtos::league::Player& player) {
  if (player.league().empty()) {
    // Only a warning, because the server also sends this after a reconnect, before it has seen the request.
    return Log::Warning("[AssignLeagueRequest] AssignLeague message finished, but player is not part of a leauge.");
  }
  leagueId_ = player.league();
  WaitForLeague();
}

void AssignLeagueRequest::WaitForLeague() {
  if (!leagueId_.empty() && HasTableOf(leagueId_)) CompleteRequest(leagueService_->CurrentLeague());
}

void ClaimRewardsRequest::DoLoad() {
  connection_->Subscribe<&ClaimRewardsRequest::OnEndedLeagueInfoLoaded>(msgtypes::Leagues, this);
  Query(leagueId_);
}

void ClaimRewardsRequest::OnEndedLeagueInfoLoaded(const Received<dtos::league::Leagues>& leagues) {
  if (leagues.Message.list().empty() || leagues.Message.list(0).id() != leagueId_) return;
  connection_->UnsubscribeAll(this);
  temporaryResult_.EndedLeague = std::make_shared<League>(League{leagues.Message.list(0), leagues.At});
  Services::Get<ResourceManagerService>().LoadConfiguration<core::KeysConfig>()->Finished(
      this, [this](const auto& keyConfig) { OnKeyConfigLoaded(keyConfig); });
}

void ClaimRewardsRequest::OnKeyConfigLoaded(Shared<core::KeysConfig> keyConfig) {
  keyConfig_ = std::move(keyConfig);
  constexpr bool IGNORE_QUEUE = true;  // what came before the claim can't be its answer
  leagueService_->CurrentLeagueChanged.Subscribe<&ClaimRewardsRequest::CheckReceivedData>(this);
  connection_->Subscribe<&ClaimRewardsRequest::OnUpdatedPlayerDataReceived>(msgtypes::LeaguePlayerData, this);
  connection_->Subscribe<&ClaimRewardsRequest::OnClaimValidated>(msgtypes::LeagueRewardClaimValidated, this,
                                                                 IGNORE_QUEUE);
  connection_->Subscribe<&ClaimRewardsRequest::OnRewardReceived>(msgtypes::GachaReward, this, IGNORE_QUEUE);
  dtos::league::ClaimLeagueReward claim;
  claim.set_leagueid(leagueId_);
  connection_->SendMsg(msgtypes::LeagueClaimReward, std::move(claim));
}

void ClaimRewardsRequest::OnClaimValidated(const dtos::league::LeagueRewardClaimValidated& claim) {
  // A second confirmation means that the server is repeating its answers after a reconnect, the keys included.
  if (promisedKeyTypes_) temporaryResult_.EarnedKeyContents.clear();
  temporaryResult_.EarnedSoftCurrency = claim.sc();
  temporaryResult_.EarnedHardCurrency = claim.hc();
  promisedKeyTypes_.emplace();
  for (const std::string& name : claim.rewardkeytypeids()) {
    if (core::KeyType type; core::KeyType_Parse(name, &type)) {
      promisedKeyTypes_->insert(type);
    } else {
      Log::Error("[CLAIM REWARDS] Unable to parse awareded key types.\nThere is no type '{}'.", name);
      promisedKeyTypes_->clear();
    }
  }
  CheckReceivedData();
}

void ClaimRewardsRequest::OnRewardReceived(const dtos::inventory::GachaReward& reward) {
  temporaryResult_.EarnedKeyContents.push_back(reward);
  CheckReceivedData();
}

void ClaimRewardsRequest::OnUpdatedPlayerDataReceived(const dtos::league::Player& player) {
  // After a reconnect, the server sends the standing from before the claim first.
  if (std::ranges::count(player.claimableleagues(), leagueId_) > 0) return;
  newLeagueId_ = player.league();
  CheckReceivedData();
}

bool ClaimRewardsRequest::HasAllKeys() const {
  std::multiset<core::KeyType> missing = *promisedKeyTypes_;
  size_t unknownKeys = 0;  // each may be of any type
  for (const dtos::inventory::GachaReward& reward : temporaryResult_.EarnedKeyContents) {
    const core::GachaKey* key = GetKey(*keyConfig_, reward.keyid());
    if (key) missing.extract(key->type());
    if (!key) ++unknownKeys;
  }
  return missing.size() <= unknownKeys;
}

void ClaimRewardsRequest::CheckReceivedData() {
  if (!promisedKeyTypes_ || !newLeagueId_ || !HasAllKeys()) return;
  if (newLeagueId_->empty() || HasTableOf(*newLeagueId_)) {
    CompleteRequest(std::make_shared<LeagueResult>(temporaryResult_));
  }
}

}  // namespace game
