#pragma once

#include "client/battle/runner/game_facade.h"
#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

namespace game {

/// Builds the match that the keys of battle_data_keys.h describe, and publishes it under `GAME`. It updates the match
/// in every frame, and disposes it with its node. `GameFlowBehaviour` starts it.
///
///     Siege: {additive: true, do: [ZozizFlowBehaviour], on: {Game-Failed: FailurePopup}}
class ZozizFlowBehaviour final : public FlowBehaviourOf<::ZozizFlowBehaviour> {
 public:
  /// The match couldn't be built, or its simulation threw. It is gone, and the event has two terms for the player.
  static constexpr const char* GAME_FAILED = "Game-Failed";
  static constexpr DataKey<std::string> FAILURE_TITLE{"TITLE"};
  static constexpr DataKey<std::string> FAILURE_MESSAGE{"MESSAGE"};

  void Initialize() override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void CreateZoziz();
  void Fail();

  Owned<GameFacade> game_;
};

}  // namespace game
