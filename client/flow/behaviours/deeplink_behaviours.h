// A notification that the player opens can name a place in the game, such as "Deeplink-Arena".
#pragma once

#include <string>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

inline constexpr DataKey<std::string> DEEPLINK_PARAMETER{"deeplink"};

/// Sends "Deeplink-Reroute" when a deep link arrives that isn't blocked. That event should lead to the router.
class DeeplinkFlowBehaviour final : public FlowBehaviourOf<::DeeplinkFlowBehaviour> {
 public:
  static constexpr char DeeplinkReroute[] = "Deeplink-Reroute";

  void Initialize() override;

 private:
  void OnDeeplinkNotificationReceived(const std::string& deeplink);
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

/// Deep links are ignored while its node is active.
class DeeplinkBlockFlowBehaviour final : public FlowBehaviourOf<::DeeplinkBlockFlowBehaviour> {
 public:
  static bool IsDeeplinkingBlocked();

  void Initialize() override;
  void Dispose() override;

 private:
  bool isBlocking_ = false;
};

}  // namespace game
