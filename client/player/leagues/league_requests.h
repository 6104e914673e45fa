// The requests that `LeagueService` starts. Others see them as `LoadRequest`s.
#pragma once

#include <optional>
#include <set>
#include <string>

#include "client/player/leagues/league_service.h"
#include "schemas/reward_keys.pb.h"

namespace game {

/// It is an `Object` so that it can subscribe. The service has subscribed earlier, and so sees each message first.
template <class T>
class LeagueRequest : public LoadRequest<Shared<T>>, public Object {
 public:
  LeagueRequest(LeagueService& service, NetworkConnection& connection)
      : LoadRequest<Shared<T>>("league"), leagueService_(&service), connection_(&connection) {}

  void CompleteRequest(Shared<T> result);

 protected:
  bool HasTableOf(const std::string& leagueId) const {
    return leagueService_->CurrentLeague() && leagueService_->CurrentLeague()->Message.id() == leagueId;
  }
  void Query(const std::string& leagueId);

  Ref<LeagueService> leagueService_;
  Ref<NetworkConnection> connection_;
};

/// Asks for a league's table. The service completes it when that arrives.
class UpdateLeagueRequest final : public LeagueRequest<League> {
 public:
  using LeagueRequest::LeagueRequest;

  /// Asks for this league, unless it has done so already. Those who wait for an earlier one then get this one.
  void SetLeagueId(const std::string& leagueId);

 private:
  void DoLoad() override {}

  std::string leagueId_;
};

/// Asks for a place in a league, and finishes when the service has that league's table.
class AssignLeagueRequest final : public LeagueRequest<League> {
 public:
  using LeagueRequest::LeagueRequest;

 private:
  void DoLoad() override;
  void OnPlayerDataReceived(const dtos::league::Player& player);
  void WaitForLeague();

  std::string leagueId_;
};

/// Fetches an ended league's table and claims its reward. It finishes when the confirmation, every key that it promises
/// and the table of the player's next league have arrived, in any order.
class ClaimRewardsRequest final : public LeagueRequest<LeagueResult> {
 public:
  ClaimRewardsRequest(LeagueService& service, NetworkConnection& connection, std::string leagueId)
      : LeagueRequest(service, connection), leagueId_(std::move(leagueId)) {}

 private:
  void DoLoad() override;
  void OnEndedLeagueInfoLoaded(const Received<dtos::league::Leagues>& leagues);
  void OnKeyConfigLoaded(Shared<core::KeysConfig> keyConfig);
  void OnClaimValidated(const dtos::league::LeagueRewardClaimValidated& claim);
  void OnRewardReceived(const dtos::inventory::GachaReward& reward);
  void OnUpdatedPlayerDataReceived(const dtos::league::Player& player);
  bool HasAllKeys() const;
  void CheckReceivedData();

  std::string leagueId_;
  LeagueResult temporaryResult_;
  Shared<core::KeysConfig> keyConfig_;
  std::optional<std::multiset<core::KeyType>> promisedKeyTypes_;  // none until the claim is confirmed
  std::optional<std::string> newLeagueId_;                        // empty if the player is in no league now
};

}  // namespace game
