// Further small components that let the battle's scene and its HUD react to the match, or hold it up.
#pragma once

#include "client/battle/hud/selection_blockers.h"
#include "client/battle/scene/match_helpers.h"

namespace game {

class GameFlowBehaviour;

///     ActiveInZoziz: {activeInZoziz: true, sieges: [start_1], onActive: [Hint.Show], onInactive: []}
class ActiveInZoziz final : public BaseActiveInZoziz {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> Active;
  WiredEvent<> Inactive;

 private:
  void Apply(bool isActive) override { (isActive ? Active : Inactive).Raise(); }
};

/// Pauses the match while it is enabled.
///
///     GamePauser: {}
class GamePauser final : public SceneComponent, public IDataInteractor {
 private:
  void OnEnabled() override { RequestPause(); }
  void OnFrame() override { RequestPause(); }  // the match can begin later
  void OnDisabled() override;
  void RequestPause();

  Ref<GameFlowBehaviour> flow_;  // was asked to pause
};

/// Beside a button: sends "Pause" while the match is running.
///
///     PauseGameButton: {}
class PauseGameButton final : public SceneComponent, public IEventSender, public IDataInteractor {
 public:
  static constexpr const char* PAUSE_GAME_EVENT = "Pause";

 private:
  void OnCreated() override;
  void OnClick();
};

/// Keeps the player from selecting a unit.
///
///     SelectBlocker: {}
class SelectBlocker final : public BaseSelectionBlocker {
  void Register(GameView& view) override;
  void Unregister(GameView& view) override;
};

}  // namespace game
