#pragma once

#include "client/battle/runner/game_facade.h"
#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/matches.pb.h"
#include "schemas/protocol/match_relay.pb.h"

// The two steps between the login at the relay and the first frame of a ranked match. The match is built between them.

namespace game {

/// Collects the participants that the relay names under `PLAYERS`. All clients build the match from these same records,
/// their own included.
class PvPMatchSyncFlowBehavior final : public FlowBehaviourOf<::PvPMatchSyncFlowBehavior> {
 public:
  /// In every frame in which all are known.
  static constexpr const char* SYNCED_EVENT = "Synced";
  /// Somebody didn't come, or their record can't be read.
  static constexpr const char* TIMEOUT_EVENT = "Timeout";

  void Initialize() override;
  void Update(bool active) override;

 private:
  void OnReceivedPlayersConnectedMessage(const dtos::multiplayer::PlayersConnected& connected);
  void OnReceivedMultiplayerMatchStartTimeout();
  void Register(const core::ZozizPlayer& player);
  void GiveUp();

  PlayerControllerList players_;
  int32_t expectedPlayerCount_ = 1;
};

/// Tells the relay when the match under `GAME` is built, and sends "Ready" when the relay starts it. Without a relay it
/// sends "Ready" at once.
///
///     PvPWaitingForPlayersBehavior: {minimumSeconds: 3}    # not ready before, so that the player sees who they face
class PvPWaitingForPlayersBehavior final : public FlowBehaviourOf<::PvPWaitingForPlayersBehavior> {
 public:
  static constexpr const char* READY_EVENT = "Ready";

  void Initialize() override;
  void Update(bool active) override;

 private:
  Ref<NetworkConnection> multiplayerConnection_;
  double readyTime_ = 0;
  bool isReady_ = false;
};

}  // namespace game
