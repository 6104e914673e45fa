#include "client/battle/hud/displays/hud_notices.h"

#include "base/log.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/connection/network_connection.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "schemas/protocol/match_relay.pb.h"

namespace game {

void HudMultiplayerNotifications::Describe(Fields& fields) {
  fields.Add("connetionProblemIndicator", connetionProblemIndicator_);
  fields.Add("opponentDisconnectedIndicator", opponentDisconnectedIndicator_);
  fields.Add("opponentReconnectedIndicator", opponentReconnectedIndicator_);
}

void HudMultiplayerNotifications::OnStart() {
  const Ref<NetworkConnection> connection = FindData(PVP_CONNECTION);
  if (!connection) return Owner().SetActive(false);
  connection->Subscribe<&HudMultiplayerNotifications::OnMultiplayerStatusChange>(msgtypes::MultiplayerStatusChange,
                                                                                 this);
}

void HudMultiplayerNotifications::OnFrame() {
  if (game_) connetionProblemIndicator_->SetBool("ConnectionIssue", game_->GameSimulationData().ConnectionIssue);
}

void HudMultiplayerNotifications::OnMultiplayerStatusChange(const NetworkMessage& message) {
  Log::Info("[HudMultiplayerNotifications] MultiplayerStatusChange");
  if (message.As<dtos::multiplayer::MultiplayerStatusChange>().online()) {
    Log::Info("[HudMultiplayerNotifications] Opponent Reconnected");
    if (std::exchange(canShowReconnectedMessage_, false)) {
      Replace(*opponentDisconnectedIndicator_, *opponentReconnectedIndicator_);
    }
  } else {
    Log::Info("[HudMultiplayerNotifications] Opponent Disconnected");
    canShowReconnectedMessage_ = true;
    Replace(*opponentReconnectedIndicator_, *opponentDisconnectedIndicator_);
  }
}

void HudMultiplayerNotifications::Replace(Animator& shown, Animator& by) {
  shown.Play("Hidden");
  by.SetTrigger("Show");
}

void HudHider::Show(bool show) {
  if (const Ref<Canvas> canvas = GetComponentInChildren<Canvas>()) canvas->SetEnabled(show);
}

}  // namespace game
