// A notification that the player opens can name a place in the game, such as "Deeplink-Arena".
#pragma once

#include <optional>
#include <string>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

inline constexpr DataKey<std::string> DEEPLINK_PARAMETER{"deeplink"};

/// Sends "Deeplink-Reroute" when a deep link arrives, also that of the notification which launched the game. That event
/// should lead to the router. A link that is blocked waits for a while, and is then forgotten.
class DeeplinkFlowBehaviour final : public FlowBehaviourOf<::DeeplinkFlowBehaviour> {
 public:
  static constexpr char DeeplinkReroute[] = "Deeplink-Reroute";
  /// In seconds. The game may have to load or to reconnect first, but nobody wants to be led away after a battle.
  static constexpr double PATIENCE = 20;

  void Initialize() override;
  void Update(bool active) override;

 private:
  void OnDeeplinkNotificationReceived(const std::string& deeplink);

  std::optional<std::string> waitingLink_;
  double waitsUntil_ = 0;  // in real time
};

/// Sends the deep link in its input's data as an event, and "Default" if there is none.
class DeeplinkRoutingFlowBehaviour final : public FlowBehaviourOf<::DeeplinkRoutingFlowBehaviour> {
 public:
  static constexpr char DEEPLINK_DEFAULT[] = "Default";
  static constexpr char DEEPLINK_KEYMAKER[] = "Deeplink-Keymaker";
  static constexpr char DEEPLINK_EVENT[] = "Deeplink-Event";
  static constexpr char DEEPLINK_VERSUS[] = "Deeplink-Arena";
  static constexpr char DEEPLINK_MAIN[] = "Deeplink-Main";

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  /// An unknown one counts as "Default".
  void GoToDeeplink(std::string deeplink);
};

/// Holds deep links back while its node is active.
class DeeplinkBlockFlowBehaviour final : public FlowBehaviourOf<::DeeplinkBlockFlowBehaviour> {
 public:
  static bool IsDeeplinkingBlocked();

  void Initialize() override;
  void Dispose() override;

 private:
  bool isBlocking_ = false;
};

}  // namespace game
