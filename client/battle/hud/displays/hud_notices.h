// Parts of the HUD that react to what happens around the battle.
#pragma once

#include "client/battle/hud/hud_component.h"

namespace game {

class Animator;
class NetworkMessage;

/// Tells the player when the relay's frames are late, and when the opponent loses or regains the connection. In a match
/// without a relay it deactivates its object.
///
///     HudMultiplayerNotifications:
///       connetionProblemIndicator: Lag             # an Animator with the parameter "ConnectionIssue"
///       opponentDisconnectedIndicator: Gone        # these two have the trigger "Show" and the state "Hidden"
///       opponentReconnectedIndicator: Back
class HudMultiplayerNotifications final : public HudComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnMultiplayerStatusChange(const NetworkMessage& message);
  /// The two notices about the opponent have the same place.
  static void Replace(Animator& shown, Animator& by);

  Ref<Animator> connetionProblemIndicator_;
  Ref<Animator> opponentDisconnectedIndicator_;
  Ref<Animator> opponentReconnectedIndicator_;

  bool canShowReconnectedMessage_ = false;
};

/// Hides the first canvas on or below its object while a popup lies over the screen.
///
///     HudHider: {}
class HudHider final : public SceneComponent, public IInteractivityObserver {
 public:
  void BecameInteractive() override { Show(true); }
  void BecameNonInteractive() override { Show(false); }

 private:
  void Show(bool show);
};

}  // namespace game
