#pragma once

#include "client/flow/screen_parts.h"
#include "client/menus/versus/player_labels.h"

// The parts of the screen on which the players of a ranked match wait for each other.

namespace game {

class Animator;

/// Lets a timer's animation of one second last for the layer's "TIMEOUTSECONDS", through the parameter "Speed".
///
///     WaitingForPlayersPopup: {timerAnimationController: Timer}
class WaitingForPlayersPopup final : public SceneComponent, public IDataInteractor {
 public:
  static constexpr DataKey<float> TIMEOUT_SECONDS{"TIMEOUTSECONDS"};

  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  Ref<Animator> timerAnimationController_;
};

/// Shows the two sides of the match under `GAME`, once it is there.
///
///     PvpPlayerInfo: {friendlyPlayers: Own, opponentPlayers: Rivals, defaultOpponent: {PlayerElo: 100}}
class PvpPlayerInfo final : public SceneComponent, public IDataInteractor {
 public:
  /// Who is shown in a match without an opponent.
  struct ZozizPlayerData {
    void Describe(Fields& fields);
    core::ZozizPlayer GetZozizPlayer() const;

    std::string PlayerName = "Rival Commander";
    int32_t PlayerElo = 0;
  };

  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(ShowPlayers()); }
  Routine ShowPlayers();

  ZozizPlayerData defaultOpponent_;
  Ref<ZozizPlayerCollectionDisplay> friendlyPlayers_;
  Ref<ZozizPlayerCollectionDisplay> opponentPlayers_;
};

}  // namespace game
