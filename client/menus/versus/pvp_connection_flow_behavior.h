#pragma once

#include "client/flow/flow_behaviour.h"
#include "client/menus/versus/pvp_matchmake.h"
#include "schemas/client/flow/matches.pb.h"

namespace game {

/// How many people the match has: 1 against a bot, and otherwise 2.
inline constexpr DataKey<int32_t> PVP_PLAYERCOUNT_PARAMETER{"pvpPlayerCount"};

/// Finds a ranked match, and keeps the connection to its relay. Its node must stay active until the match has
/// ended. It sets `PVP_CONNECTION` at once, and `MATCH_ID`, `ZOZIZ_DATA_ID` and the number of players with the login.
class PvPConnectionFlowBehavior final : public FlowBehaviourOf<::PvPConnectionFlowBehavior> {
 public:
  static constexpr const char* CANCEL_INPUT = "Cancel";
  /// The search was withdrawn, or the relay was lost before the match began.
  static constexpr const char* CANCELLED_OUTPUT = "Cancelled";
  static constexpr const char* CONNECTED_EVENT = "PvP-Connected";
  /// With the terms for a popup.
  static constexpr const char* CONNECTION_FAILED_EVENT = "PvP-ConnectionFailed";
  /// How long a running match waits for the relay to come back, in real seconds.
  static constexpr double ABORT_TIMEOUT = 120;

  void Initialize() override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void Connected(bool success);
  void Disconnected();
  void Fail(const char* title = "pvp_error_title", const char* message = "pvp_error_message");

  Owned<PvPMatchmake> matchmake_;
  bool connected_ = false;
  bool firstConnectionMade_ = false;
  bool matchOnGoing_ = false;
  double abortTime_ = 0;
};

}  // namespace game
